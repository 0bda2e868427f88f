/*
 * Scrolls through a list of any length with only as many row objects as the view and its buffer
 * need. Recycle frees the views that left the range and binds them to places that entered it;
 * PlaceChildren then measures the rows, corrects the stored lengths and lays them out. A place is
 * a position along the scroll that may run past either end of a looped list, while an entry is the
 * index within the list that it stands for. Nearly everything waits for Setup, which needs a view
 * of some size.
 */
#include "windows/common/lists/UIScrollRect.h"

#include "core/utils/TarskMaths.h"
#include "engine/base/log.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "windows/common/VeltrinButton.h"

DESCRIBE(UIScrollRect) {
  type.Base<ScrollView>();
  FIELDS(m_isLooped, m_numberOfItems, m_spacing, m_padding, m_scaleItemsToFit, m_itemBuffer, m_startingFocus,
         m_resetFocusOnEnable, m_selectedIndex, m_shortAlignment, m_allowMultipleExpaned, m_itemExpansionTime,
         m_autoscrollTeleportThresh, m_driftSpeed, m_driftDeadTime);
}

namespace {
// Stands in for the bounds of a looped list, which has no ends.
constexpr float ENDLESS = 1e9f;
constexpr float SMALLEST = 5;  // of a view or a row
constexpr float GLIDE = 0.4f;
}  // namespace

void UIScrollRect::OnCreate() {
  ScrollView::OnCreate();
  if (object->Children().empty()) return Log::Error("[ERROR] No valid template found!");
  m_itemTemplate = object->Children().front();
  m_itemTemplate->SetActive(false);
  SetItemCount(m_numberOfItems);
}

void UIScrollRect::OnEnable() {
  if (m_resetFocusOnEnable && itemLength_ > 0) ResetPosition();
}

// What follows needs the list's size, which the first layout gives.
bool UIScrollRect::Setup() {
  if (itemLength_ > 0) return true;
  if (!m_itemTemplate || ViewLength() < SMALLEST) return false;
  // A view of 600 for 3 items with a spacing of 10 gives rows of 190.
  if (m_scaleItemsToFit > 0) itemLength_ = ViewLength() / m_scaleItemsToFit - m_spacing;
  if (itemLength_ < SMALLEST) itemLength_ = std::max(Measure(*m_itemTemplate->Get<Rect>()), SMALLEST);
  // All rows start with this estimate; each gets its own length once it has been shown and
  // measured.
  for (float& length : lengths_) length = itemLength_;
  starts_.clear();
  if (m_startingFocus > 1) ResetPosition();
  return true;
}

float UIScrollRect::Measure(Rect& row) const {
  if (m_scaleItemsToFit > 0) return itemLength_;
  vec2 wanted = MeasureChild(row, sideways ? vec2(0, Size().y) : vec2(Size().x, 0));
  return sideways ? wanted.x : wanted.y;
}

void UIScrollRect::SetItemCount(int count) {
  size_t known = lengths_.size();
  lengths_.resize(size_t(std::max(count, 0)), itemLength_);
  // Starts of entries that no longer exist are dropped; missing ones are worked out when StartOf
  // needs them.
  starts_.resize(std::min(starts_.size(), std::min(known, lengths_.size())));
  if (m_selectedIndex >= ItemCount()) m_selectedIndex = -1;
  if (Setup() && !m_isLooped) SetOffset(Offset());
}

int UIScrollRect::EntryAt(int place) const { return TarskMaths::Mod(place, ItemCount()); }
// Starts are filled in up to the entry asked for, and stay valid only while the lengths before
// them do. With lengths 50 and 70 and a spacing of 10, the starts are 0 and 60 and a lap is 140,
// so place 3 is at 200 and place -1 at -80. The list must not be empty.
float UIScrollRect::StartOf(int place) {
  int entry = EntryAt(place);
  while (int(starts_.size()) <= entry) {
    size_t i = starts_.size();
    starts_.push_back(i ? starts_[i - 1] + lengths_[i - 1] + m_spacing : 0);
  }
  int lap = (place - entry) / ItemCount();
  // WholeLength calls back into this method, but for a place in lap 0, where it is not asked for
  // again.
  return starts_[size_t(entry)] + (lap ? float(lap) * WholeLength() : 0);
}
float UIScrollRect::WholeLength() {
  return lengths_.empty() ? 0 : StartOf(ItemCount() - 1) + lengths_.back() + m_spacing;
}

int UIScrollRect::PlaceAt(float offset) {
  // Asked for even without a loop, because it fills starts_ to the end, which the search below
  // relies on.
  float whole = WholeLength();
  // Rounded down, so that offsets before 0 fall into lap -1: with a lap of 140 and starts 0 and
  // 60, offset -20 is looked up as 120 and gives place -1.
  int lap = m_isLooped && whole > 0 ? int(std::floor(offset / whole)) : 0;
  auto after = std::upper_bound(starts_.begin(), starts_.end(), offset - float(lap) * whole);
  return lap * ItemCount() + std::max(int(after - starts_.begin()) - 1, 0);
}

float UIScrollRect::Earliest() { return m_isLooped ? -ENDLESS : TopBound; }
float UIScrollRect::Longest() {
  if (lengths_.empty()) return 0;
  // The spacing after the last row does not count, and a list shorter than its view cannot scroll.
  return m_isLooped ? ENDLESS : std::max(WholeLength() - m_spacing + 2 * m_padding - ViewLength(), 0.0f);
}

void UIScrollRect::Recycle() {
  if (!Setup()) return;
  float margin = float(m_itemBuffer) * (itemLength_ + m_spacing), from = Offset() - m_padding;
  // This empty range stays for an empty list, so that all views are freed and none is bound.
  int first = 0, last = -1;
  if (!lengths_.empty()) {
    first = PlaceAt(from - margin);
    last = PlaceAt(from + ViewLength() + margin);
  }
  // Freeing comes before binding, so that rows which just left are used again before new ones are
  // made.
  for (View& view : views_)
    if (!view.item || (view.place && (*view.place < first || *view.place > last))) view.place.reset();
  for (int place = first; place <= last; ++place) {
    // Compared by place and not by entry: a short looped list can show the same entry twice.
    auto shows = [place](const View& v) { return v.place == place; };
    if (std::none_of(views_.begin(), views_.end(), shows)) Bind(FreeView(), place);
  }
  for (View& view : views_)
    if (view.item) view.item->object->SetActive(view.place.has_value());
}

UIScrollRect::View& UIScrollRect::FreeView() {
  // This and the adding below can move the views in memory, so a reference from here holds only
  // until the next call.
  std::erase_if(views_, [](const View& v) { return !v.item; });
  for (View& view : views_)
    if (!view.place) return view;
  Object& row = World::Get().Instantiate(*m_itemTemplate, object);
  auto& item = row.GetOrAdd<UIScrollerItem>();
  item.onSelected.Add(this, &UIScrollRect::OnItemSelected);
  item.onExpanded.Add(this, &UIScrollRect::OnItemExpaned);
  return views_.emplace_back(View{{}, item});
}

void UIScrollRect::Bind(View& view, int place) {
  view.place = place;
  view.item->object->SetActive(true);
  view.item->SetIndex(EntryAt(place));
  view.item->Select(EntryAt(place) == m_selectedIndex, true);
}

// Binds the rows on show again, for when the data behind them has changed; places past the end are
// freed first, and Recycle fills what is missing.
void UIScrollRect::RefreshContent() {
  for (View& view : views_) {
    if (!view.place || !view.item) continue;
    if (*view.place >= ItemCount() && !m_isLooped)
      view.place.reset();
    else if (ItemCount() > 0)
      Bind(view, *view.place);
  }
  Recycle();
}

void UIScrollRect::PlaceChildren() {
  MarkPlaced();
  std::vector<View*> shown;
  for (View& view : views_)
    if (view.place && view.item && ItemCount() > 0) shown.push_back(&view);
  // All rows are measured before any is placed, since one new length shifts every row after it.
  for (View* view : shown) {
    size_t entry = size_t(EntryAt(*view->place));
    float length = Measure(*view->item->Get<Rect>()), more = length - lengths_[entry];
    if (more == 0) continue;
    // Judged by the old length, so it has to come before the new one is stored.
    bool isAbove = StartOf(*view->place) + m_padding + lengths_[entry] < Offset();
    lengths_[entry] = length;
    // The start of this entry still holds, but those after it included the old length.
    starts_.resize(std::min(starts_.size(), entry + 1));
    if (isAbove) Correct(more);  // what is read stays where it is
  }
  // With a view of 300, rows of 200 and a padding of 10, the first row begins at 10, 50 or 90,
  // depending on the alignment. Without room to spare it is the padding.
  float free = lengths_.empty() || m_isLooped ? 0 : ViewLength() - (WholeLength() - m_spacing);
  float aside = free <= 2 * m_padding || m_shortAlignment == ShortAlignment::LeftOrTop ? m_padding
                : m_shortAlignment == ShortAlignment::Middle                           ? free / 2
                                                                                       : free - m_padding;
  for (View* view : shown) {
    Rect& row = *view->item->Get<Rect>();
    float at = StartOf(*view->place) + aside - Offset(), length = lengths_[size_t(EntryAt(*view->place))];
    PlaceChild(row, sideways ? Area{at, 0, length, Size().y} : Area{0, at, Size().x, length});
  }
}
Rect::Wish UIScrollRect::MeasureHeight(float) { return {}; }

void UIScrollRect::OnFrame() {
  double now = World::Get().screen.time;
  // Each frame of a drag puts the drift off again, so it resumes only after the dead time has
  // passed since the last one.
  if (IsDragged()) m_nextDrift = now + m_driftDeadTime;
  if (m_driftSpeed != 0 && now > m_nextDrift) SetSpeed(m_driftSpeed);
  ScrollView::OnFrame();
  FollowTarget();
  // A row that is opening grows over several frames, so it is kept in view until its time is up or
  // the user drags.
  if (m_expandingItem && now < m_expansionTimer && !IsDragged()) Show(*m_expandingItem->Get<Rect>(), 0);
}

bool UIScrollRect::TakesDrag(const PointerEvent& e) { return GestureController::CanDrag() && ScrollView::TakesDrag(e); }

// The lowest place, turned into an entry. In a looped list of 10 with places 8 to 11 drawn, this
// gives 8 and MaxIndexDrawn 1, so the first may be the greater. Without rows both give -1.
int UIScrollRect::MinIndexDrawn() const {
  std::optional<int> first;
  for (const View& v : views_)
    if (v.place) first = std::min(first.value_or(*v.place), *v.place);
  return first ? EntryAt(*first) : -1;
}
int UIScrollRect::MaxIndexDrawn() const {
  std::optional<int> last;
  for (const View& v : views_)
    if (v.place) last = std::max(last.value_or(*v.place), *v.place);
  return last ? EntryAt(*last) : -1;
}
UIScrollerItem* UIScrollRect::FindItem(int index) const {
  for (const View& v : views_)
    if (v.place && EntryAt(*v.place) == index) return v.item;
  return nullptr;
}

void UIScrollRect::SetSelectedIndex(int index) {
  m_selectedIndex = index;
  for (View& v : views_)
    if (v.place && v.item) v.item->Select(EntryAt(*v.place) == index, true);
}
void UIScrollRect::OnItemSelected(UIScrollerItem& item, bool isSelected) {
  SetSelectedIndex(isSelected ? item.Index() : -1);
}
void UIScrollRect::OnItemExpaned(UIScrollerItem& item) {
  for (View& v : views_)
    if (!m_allowMultipleExpaned && v.item && v.item != &item) v.item->Expand(false);
  m_expandingItem = item;
  m_expansionTimer = World::Get().screen.time + m_itemExpansionTime;
}

// A whole number means the middle of that entry, and half more its end. With a start of 120, a
// length of 50, a view of 100 and no padding, the offset is 95. Callers make sure that there is an
// entry.
float UIScrollRect::FocusOffset(float focus) {
  focus = std::clamp(focus, 0.0f, std::max(float(ItemCount()) - 0.5f, 0.0f));
  int entry = std::min(int(focus), ItemCount() - 1);
  float length = lengths_[size_t(entry)];
  return StartOf(entry) + m_padding + (focus - float(entry) + 0.5f) * length - ViewLength() / 2;
}
void UIScrollRect::Snap(float focus) {
  if (!Setup() || lengths_.empty()) return;
  SetOffset(OffsetOf(focus));
  Recycle();
  // The target is kept after the jump, because the rows bound there may turn out longer or shorter
  // than estimated.
  m_autoScrollTarget = focus;
  m_isFocusMovement = true;
  settledFrames_ = 0;
}
void UIScrollRect::AutoScroll(float focus) {
  if (!Setup() || lengths_.empty()) return;
  int target = int(std::clamp(focus, 0.0f, float(ItemCount() - 1)));
  m_autoScrollTarget.reset();
  // Counted from the nearer end of what is drawn: with 0 to 8 drawn, entry 30 is 22 away and a
  // threshold of 10 makes it jump.
  int away = std::min(std::abs(target - MinIndexDrawn()), std::abs(target - MaxIndexDrawn()));
  if (m_autoscrollTeleportThresh > 0 && away > m_autoscrollTeleportThresh && !m_isLooped) return Snap(float(target));
  m_autoScrollTarget = float(target);
  m_isFocusMovement = false;
  settledFrames_ = 0;
  GlideTo(OffsetOf(float(target)), GLIDE);
}
float UIScrollRect::OffsetOf(float target) {
  float to = FocusOffset(target), whole = WholeLength();
  // With a lap of 1000, an offset of 950 and a target at 100, it goes on to 1100 instead of back
  // by 850.
  if (m_isLooped && whole > 0) to += whole * std::round((Offset() - to) / whole);  // the short way round
  return std::clamp(to, Earliest(), Longest());
}
// Rows that came into view on the way may have moved the target.
void UIScrollRect::FollowTarget() {
  if (!m_autoScrollTarget || Tweens::IsTweening(*this)) return;
  float target = *m_autoScrollTarget;
  bool hasMoved = target < float(ItemCount()) && std::abs(OffsetOf(target) - Offset()) > 1;
  // The target is given up after three frames in a row without a shift, or at once when the user
  // drags or the list moves by its own speed.
  settledFrames_ = hasMoved ? 0 : settledFrames_ + 1;
  if (settledFrames_ > 2 || IsDragged() || Speed() != 0)
    m_autoScrollTarget.reset();
  else if (!hasMoved)
    return;  // rows are measured after they have come into view
  else if (m_isFocusMovement)
    Snap(target);
  else
    GlideTo(OffsetOf(target), GLIDE / 4);
}
