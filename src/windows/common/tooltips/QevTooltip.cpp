/*
 * Opens, places and closes the small boxes that explain a control. ShowToolTip takes the box from
 * a pool by name, wakes it, lets it fill itself from the target and then calls Show, which closes
 * the box opened before and puts this one beside its target. From then on OnFrame watches for
 * touches and for the loss of the target, and OnLateFrame places the box anew when the screen
 * changes. lastOpenedTooltip is the state shared by all boxes and keeps them to one at a time.
 */
#include "windows/common/tooltips/QevTooltip.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "engine/paint/theme.h"
#include "engine/ui/motion.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"
#include "windows/common/tooltips/WordsTooltip.h"

DESCRIBE(QevTooltip) { type.Base<Component>(); }

// The corner of the box that points at what it tells of.
class TooltipPointer : public Rect {
 public:
  vec2 to{0};  // on the canvas
  DESCRIBED_CLASS(TooltipPointer)

 protected:
  void OnCreate() override {
    Rect::OnCreate();
    floats = true;  // over the whole box
    touch = Touch::None;
    anchor = {{0, 0}, {1, 1}, {0.5f, 0.5f}};
  }
  void Draw(DrawContext& on) override;
};
DESCRIBE(TooltipPointer) { type.Base<Rect>(); }

void TooltipPointer::Draw(DrawContext& on) {
  constexpr float SIDE = 20, HALF = 15;  // of a square on its corner, half of which juts out
  const Area& box = on.area;
  // A target whose middle lies under the box has no side to point to, so no corner is drawn.
  if (box.Contains(to)) return;
  const Theme& theme = Theme::Get();
  float edge = theme.sizes.border, room = theme.sizes.cardRadius + HALF;
  bool isUpright = to.y < box.y || to.y >= box.Bottom();
  // The corner sits on the nearest edge, level with the target but clear of the rounded corners.
  // The inner max keeps the clamp's bounds in order when the box is too small to leave that room.
  vec2 at = isUpright ? vec2(std::clamp(to.x, box.x + room, std::max(box.x + room, box.Right() - room)),
                             to.y < box.y ? box.y : box.Bottom())
                      : vec2(to.x < box.x ? box.x : box.Right(),
                             std::clamp(to.y, box.y + room, std::max(box.y + room, box.Bottom() - room)));
  Colour field = theme.fills.cream.top;
  on.painter.PushPose(at, vec2(1), 45, vec2(0));
  on.painter.Box(Area::Around(at, SIDE, SIDE),
                 {.top = field, .bottom = field, .border = edge, .borderColour = theme.colours.ink});
  on.painter.PopPose();
  // This patch has no border and stays inside that of the box. It paints over the inner half of
  // the square, whose outline would otherwise run across the box.
  Area within = Area::Around(at, 2 * HALF, 2 * HALF).Cut(box.Inset(edge));
  on.painter.Box(within, {.top = field, .bottom = field});
}

namespace {
constexpr float GAP = 12;       // from the target
constexpr int OVER_ALL = 1000;  // over all windows
Ref<QevTooltip> lastOpenedTooltip;

// Along one way: before the target, over its middle or after it; then the other side, then wherever it fits.
float Beside(int side, float from, float to, float length, float offset, float least, float most) {
  auto at = [&](int s) {
    return s < 0 ? from - length - GAP + offset : s > 0 ? to + GAP + offset : (from + to - length) / 2 + offset;
  };
  auto fits = [&](float p) { return p >= least && p + length <= most; };
  float wanted = at(side);
  // For a target from 100 to 150, a length of 80 and room from 0 to 200, side 1 wants 162 and
  // would end at 242. The other side gives 100 - 80 - 12 = 8, which fits. The offset is not
  // mirrored when the side changes.
  if (side && !fits(wanted) && fits(at(-side))) wanted = at(-side);
  // If neither side fits, the box is pushed inside and may cover the target. One longer than the
  // room starts at least, because the upper bound never falls below it.
  return std::clamp(wanted, least, std::max(most - length, least));
}
}  // namespace

Area QevTooltip::Place(const Area& target, vec2 size, vec2 offset, TOOLTIP_POSITION position, const Area& within) {
  using enum TOOLTIP_POSITION;
  auto isOneOf = [position](std::initializer_list<TOOLTIP_POSITION> some) {
    return std::find(some.begin(), some.end(), position) != some.end();
  };
  // The names tell which point of the box touches the target, so the direction is the reverse: a
  // Left position gives 1, which puts the box to the right, and an Upper one gives 1, which puts
  // it below. Center and Middle give 0.
  int x = isOneOf({UpperLeft, MiddleLeft, BottomLeft}) - isOneOf({UpperRight, MiddleRight, BottomRight});
  int y = isOneOf({UpperLeft, UpperCenter, UpperRight}) - isOneOf({BottomLeft, BottomCenter, BottomRight});
  return {Beside(x, target.x, target.Right(), size.x, offset.x, within.x, within.Right()),
          Beside(y, target.y, target.Bottom(), size.y, offset.y, within.y, within.Bottom()), size.x, size.y};
}

void QevTooltip::OnCreate() { object->SetActive(false); }
QevTooltip* QevTooltip::Opened() {
  return lastOpenedTooltip && lastOpenedTooltip->isOpened_ ? lastOpenedTooltip.Get() : nullptr;
}

void QevTooltip::Show(Rect& target, vec2 offset, TOOLTIP_POSITION position) {
  if (lastOpenedTooltip && lastOpenedTooltip != this) lastOpenedTooltip->Hide(true);
  lastOpenedTooltip = this;
  isOpened_ = true;
  // OnFrame skips its checks once after this, or the press that opened the box could close it in
  // the same frame.
  isOld_ = false;
  target_ = target;
  offset_ = offset;
  position_ = position;
  Motion::Grow(*Get<Rect>(), 0, 0.3f);
  PlaceBeside();
  ScrollView* list = target.object->GetInParents<ScrollView>();
  if (!list) return;
  // The box is pooled and may open on the same list many times; without this each opening would
  // add another handler.
  list->onScroll.RemoveAll(this);
  // The wheel moves it without a touch, and in its place lies something else.
  list->onScroll.Add(this, [this, list](float) {
    // The handler stays on the list after the box has closed, and the box may since serve a target
    // elsewhere. Only scrolling the list that holds the present target closes it.
    if (target_ && target_->object->IsChildOf(*list->object)) Hide(true);
  });
}

void QevTooltip::PlaceBeside() {
  Rect& box = *Get<Rect>();
  box.anchor = {};
  // The new content must be laid out before Size is asked, as the place depends on it.
  box.LayOut();
  screen_ = Ui::Get().Screen();
  Area place = Place(target_->OnCanvas(), box.Size(), offset_, position_, screen_.safe);
  // On a screen 1000 wide, a box from 100 to 300 gets 1000 - 300 = 700.
  if (Language::IsRightToLeft()) place.x = screen_.size.x - place.Right();  // counted from the start side
  box.at = {place.x, place.y};
  if (!pointer_) pointer_ = World::Get().Create("pointer", object).Add<TooltipPointer>();
  pointer_->object->SetSiblingIndex(0);  // below the words
  pointer_->to = target_->OnCanvas().Middle();
}

void QevTooltip::Hide(bool withAnimation) {
  if (!isOpened_) return;
  // Cleared before OnHide is raised: a handler that calls Hide again returns at once, and Opened
  // no longer finds this box.
  isOpened_ = false;
  if (withAnimation)
    Motion::Shrink(*Get<Rect>(), 0.1f, 0.15f);
  else
    object->SetActive(false);
  OnHide.Raise();
}

void QevTooltip::OnFrame() {
  // The touch that opened it does not close it.
  bool isNew = !std::exchange(isOld_, true);
  if (!isOpened_ || isNew) return;
  if (!target_ || !target_->object->IsActive()) return Hide(true);
  for (int finger : {0, 1}) {
    if (!Input::Get().WasPressed(GetClock(), finger)) continue;
    Object* touched = Pointers::Get().TargetAt(Input::Get().Position(finger));
    if (!touched || !Keeps(*touched)) return Hide(true);
  }
}

// By then the target, too, stands where it belongs on another screen.
void QevTooltip::OnLateFrame() {
  if (isOpened_ && target_ && screen_ != Ui::Get().Screen()) PlaceBeside();
}

namespace {
QevTooltip* Make(const std::string& name, Object& canvas) {
  const TooltipContent* words = TooltipContent::Find(name);
  // Names with words of their own share one layout and differ by the content set below; other
  // names are layouts themselves.
  Object* original = Assets::Template("layouts/" + (words ? "WordsTooltip" : name));
  QevTooltip* made = original ? World::Get().Instantiate(*original, &canvas).Get<QevTooltip>() : nullptr;
  if (auto* box = dynamic_cast<WordsTooltip*>(made)) box->content = words;
  return made;
}
}  // namespace

QevTooltip* ToolTipManager::ShowToolTip(const std::string& name, Rect& target, vec2 offset, TOOLTIP_POSITION position) {
  static Ref<Canvas> canvas;
  static std::map<std::string, Ref<QevTooltip>, std::less<>> pool;
  if (!canvas) canvas = Canvas::Make("Tooltips", OVER_ALL);
  Ref<QevTooltip>& tooltip = pool[name];
  if (!tooltip) tooltip = Make(name, *canvas->object);
  if (!tooltip) return Log::Error("[ERROR] {0} is no tooltip", name), nullptr;
  // An open box is returned as it stands, neither filled nor placed again.
  if (tooltip->IsAlreadyOpened()) return tooltip;
  tooltip->object->SetActive(true);  // pictures are only taken for what is there
  // With nothing to tell, the box goes back to sleep. Show has not run, so another box that is
  // open stays open.
  if (!tooltip->Fill(*target.object)) return tooltip->object->SetActive(false), nullptr;
  tooltip->Show(target, offset, position);
  return tooltip;
}
