/*
 * Brings a scroll view to rest at one of a list of offsets and reports which is nearest. Each
 * frame OnFrame fetches the offsets from Points, tells movement by finger or wheel apart from its
 * own glide, and glides to a point once that movement has been over for SNAP_TIMER. ScrollWithSnap
 * derives the offsets from the content's active children and scales and fades them by distance.
 * ScrollAutoHideElement works apart from these and switches its object's other components as it
 * comes into view or leaves it.
 */
#include "windows/common/lists/UIScrollRectSnap.h"

#include "engine/ui/words.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(UIScrollRectSnap) {
  type.Base<Component>();
  FIELDS(snappingPoints);
}
DESCRIBE(ScrollWithSnap) {
  type.Base<UIScrollRectSnap>();
  FIELDS(startingIndexAtCenter, avoidPreviousItem, centralScale, borderScale, centerAlpha, borderAlpha);
}
DESCRIBE(ScrollAutoHideElement) {
  type.Base<Component>();
  FIELDS(distanceMargin);
}

namespace {
constexpr float SNAP = 0.3f;

// Gives -1 when no index counts. Of two equally near points the earlier wins, so 150 between 100
// and 200 goes to 100.
template <class Counts>
int Nearest(const std::vector<float>& points, float offset, Counts counts) {
  int nearest = -1;
  for (int i = 0; i < int(points.size()); ++i) {
    float away = std::abs(points[size_t(i)] - offset);
    if (counts(i) && (nearest < 0 || away < std::abs(points[size_t(nearest)] - offset))) nearest = i;
  }
  return nearest;
}
float AlongOf(const ScrollView& view, vec2 v) { return view.sideways ? v.x : v.y; }
}  // namespace

void UIScrollRectSnap::GoTo(int index, float seconds) {
  std::vector<float> points = Points();
  if (index < 0 || index >= int(points.size())) return;
  // Kept within the view's bounds: measured against a point beyond them, a view resting at its end
  // would seem to have left and would be snapped again and again.
  restsAt_ = std::clamp(points[size_t(index)], View().Earliest(), View().Longest());
  if (seconds > 0)
    View().GlideTo(points[size_t(index)], seconds);
  else
    View().SetOffset(points[size_t(index)]);
}
void UIScrollRectSnap::SnapToIndex(int index) { GoTo(index, 0); }

void UIScrollRectSnap::Report(int index) {
  if (auto* window = object->GetInParents<IScrollIndex>()) window->OnScrollChangeIndex(index);
}

void UIScrollRectSnap::OnFrame() {
  std::vector<float> points = Points();
  if (points.empty()) return;
  float offset = View().Offset(), moved = offset - std::exchange(lastOffset_, offset);
  int nearest = Nearest(points, offset, [](int) { return true; });
  if (std::exchange(lastIndex, nearest) != nearest) Report(nearest);
  double now = GetClock().time;
  // The wheel moves it without a finger, and a touch stops it on its way.
  bool hasLeft =
      (isSettled_ || (turned_ != 0 && moved != 0)) && !Tweens::IsTweening(View()) && std::abs(offset - restsAt_) > 1;
  if (View().IsDragged() || hasLeft) {
    lastScreenTouch = now;
    isSettled_ = false;
    turned_ = View().IsDragged() ? 0 : moved;
  } else if (!isSettled_ && now - lastScreenTouch > SNAP_TIMER) {
    // With points 0, 100 and 200 and the wheel turned from 100 to 110, turned_ is 10: 100 lies
    // behind and is passed over, so it goes on to 200. After a drag turned_ is 0 and both
    // directions count.
    isSettled_ = true;
    // However little the wheel was turned, it goes on to the next item.
    int rest = Nearest(points, offset,
                       [&](int index) { return MayRestAt(index) && (points[size_t(index)] - offset) * turned_ >= 0; });
    // Past the last point nothing lies ahead, so the nearest one is taken.
    previousIndex = rest < 0 ? nearest : rest;
    turned_ = 0;
    GoTo(previousIndex, SNAP);
  }
}

void ScrollWithSnap::OnStart() {
  // Points reads where the items are placed, so the layout has to come first.
  View().LayOut();
  if (startingIndexAtCenter >= 0) SnapToIndex(std::min(startingIndexAtCenter, int(Points().size()) - 1));
}
void ScrollWithSnap::Report(int index) {
  OnScrollIndexChange.Raise(index);
  UIScrollRectSnap::Report(index);
}
// Without hidden ones, such as the template of rows.
std::vector<Rect*> ScrollWithSnap::Items() const {
  std::vector<Rect*> items;
  if (Rect* content = View().Content()) items = content->Children();
  std::erase_if(items, [](Rect* item) { return !item->object->IsActiveSelf(); });
  return items;
}
std::vector<float> ScrollWithSnap::Points() const {
  std::vector<float> points;
  Rect* content = View().Content();
  for (Rect* item : Items()) {
    vec2 middle = item->Place().Middle();
    if (Language::IsRightToLeft()) middle.x = content->Size().x - middle.x;
    // The offset that brings the item to the middle: 250 in a view of 200 gives 150.
    points.push_back(AlongOf(View(), middle) - AlongOf(View(), View().Size()) / 2);
  }
  return points;
}
void ScrollWithSnap::OnLateFrame() {
  std::vector<Rect*> items = Items();
  float half = std::max(AlongOf(View(), View().Size()) / 2, 1.0f);
  std::vector<float> points = Points();
  for (size_t i = 0; i < points.size(); ++i) {
    Rect& item = *items[i];
    // 0 in the middle, 1 from half a view away; halfway between, the default scales give 0.85.
    float away = std::min(std::abs(points[i] - View().Offset()) / half, 1.0f);
    item.object->SetLocalScale(vec3(vec2(glm::mix(centralScale, borderScale, away)), 1));
    item.alpha = glm::mix(centerAlpha, borderAlpha, away);
  }
}

void ScrollAutoHideElement::Refresh(bool forced) {
  Rect* own = Get<Rect>();
  auto* view = object->GetInParents<ScrollView>();
  if (!own || !view) return;
  Area seen = view->OnCanvas(), place = own->OnCanvas();
  bool isSeen = place.Right() > seen.x - distanceMargin && place.x < seen.Right() + distanceMargin &&
                place.Bottom() > seen.y - distanceMargin && place.y < seen.Bottom() + distanceMargin;
  // Before the first check shown is empty, which differs from both answers.
  if (!forced && shown == isSeen) return;
  shown = isSeen;
  // This component stays on, or it could not notice the item coming back.
  for (auto& part : object->Components())
    if (part.get() != this && !dynamic_cast<Rect*>(part.get())) part->SetEnabled(isSeen);
  OnShown.Raise(isSeen);
}
