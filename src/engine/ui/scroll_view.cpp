/*
 * Scrolls its first child by an offset along one axis. Drags, the wheel, gliding and tweens all
 * change the offset through Shift, which raises onScroll; HasChanged then makes the next layout
 * place the content by the new offset. While a drag lasts, OnFrame turns the distance moved into a
 * speed; afterwards it lets that speed fade and brings the content back from past an end.
 * SetOffset, GlideTo and CatchesPress end a running tween and clear the speed.
 */
#include "engine/ui/scroll_view.h"

#include "engine/ui/words.h"
#include "engine/world/tween.h"

DESCRIBE(ScrollView) {
  type.Base<Rect>();
  FIELDS(sideways, glides, givesWay, slowing);
}

namespace {
constexpr float WHEEL_STEP = 90;
constexpr float SLOWEST = 8;        // units a second, below which it stands still
constexpr float FAST = 60;          // above which a press means to stop it
constexpr float GIVE = 0.45f;       // of the way that a finger moves it past an end
constexpr float COMES_BACK = 12;    // the larger, the faster
constexpr float SMOOTHING = 0.25f;  // of the speed at which a finger lets go
}  // namespace

ScrollView::ScrollView() {
  touch = Touch::Solid;
  clips = true;
}

Rect* ScrollView::Content() { return Children().empty() ? nullptr : Children().front(); }

float ScrollView::Along(vec2 v) const {
  if (!sideways) return v.y;
  // Content runs to the left here, so the sign turns to keep larger offsets towards the end.
  return Language::IsRightToLeft() ? -v.x : v.x;
}

float ScrollView::Longest() {
  Rect* content = Content();
  if (!content) return 0;
  vec2 lacking = content->Size() - Size();
  return std::max(sideways ? lacking.x : lacking.y, 0.0f);
}

float ScrollView::Share() {
  float longest = Longest();
  return longest > 0 ? offset_ / longest : 0;
}

void ScrollView::Shift(float to) {
  if (to == offset_) return;
  offset_ = to;
  onScroll.Raise(to);
}

void ScrollView::SetOffset(float offset) {
  LayOut();  // the content may have just been filled
  Tweens::Kill(*this);
  speed_ = 0;
  Shift(Within(offset));
}

void ScrollView::Show(Rect& inside, float seconds) {
  constexpr float AROUND = 20;  // its frame and its shadow are seen, too
  LayOut();
  Area view = OnCanvas(), wanted = inside.OnCanvas();
  float before = Along({wanted.x - view.x, wanted.y - view.y}),
        after = Along({wanted.Right() - view.Right(), wanted.Bottom() - view.Bottom()});
  if (sideways && Language::IsRightToLeft()) std::swap(before, after);
  // In a view 300 high, something from 320 to 360 lies 60 past the end and scrolls by 80;
  // something 30 before the start scrolls by -50. What is already inside with its margin adds 0.
  float to = offset_ + (before < AROUND ? before - AROUND : std::max(after + AROUND, 0.0f));
  GlideTo(to, seconds);
}

void ScrollView::GlideTo(float to, float seconds) {
  to = Within(to);
  speed_ = 0;
  Tweens::Kill(*this);
  Tweens::To(
      *this, [this] { return offset_; }, [this](float v) { Shift(v); }, to, seconds)
      .Easing(Ease::OutCubic);
}

bool ScrollView::CatchesPress(const PointerEvent&) {
  bool moves = std::abs(speed_) > FAST || Tweens::IsTweening(*this);
  speed_ = 0;
  Tweens::Kill(*this);
  return moves;
}

bool ScrollView::TakesDrag(const PointerEvent& e) {
  vec2 way = glm::abs(e.at - e.pressedAt);
  return IsInteractable() && Longest() > 0 && (sideways ? way.x > way.y : way.y >= way.x);
}

void ScrollView::OnDragBegin(const PointerEvent&) {
  isDragged_ = true;
  drift_ = 0;
}

void ScrollView::OnDrag(const PointerEvent& e) {
  float way = -Along(e.moved), to = offset_ + way;
  // Past an end a finger's 20 moves the content 9; without givesWay it stops there.
  if (to != Within(to)) to = givesWay ? offset_ + way * GIVE : Within(to);
  drift_ += to - offset_;
  Shift(to);
}

void ScrollView::OnDragEnd(const PointerEvent&) {
  isDragged_ = false;
  if (!glides) speed_ = 0;
}

bool ScrollView::OnWheel(const PointerEvent&, float turns) {
  if (Longest() <= 0 || !IsInteractable()) return false;
  SetOffset(offset_ - turns * WHEEL_STEP);
  return true;
}

void ScrollView::OnFrame() {
  float step = Step();
  if (step <= 0) return;
  if (isDragged_) {
    // The power makes smoothing independent of the frame rate: a sixtieth of a second takes in 25
    // % of the difference, a thirtieth about 44 %.
    speed_ += (drift_ / step - speed_) * (1 - std::pow(1 - SMOOTHING, step * 60));
    drift_ = 0;
    return;
  }
  if (speed_ != 0) {
    speed_ *= std::pow(slowing, step);
    if (std::abs(speed_) < SLOWEST) speed_ = 0;
    float to = offset_ + speed_ * step;
    Shift(givesWay ? to : Within(to));
  }
  float end = Within(offset_);
  if (offset_ == end || Tweens::IsTweening(*this)) return;
  speed_ = 0;
  // At 60 frames a second about 82 % of the distance is left after each; below half a unit it
  // snaps to the end.
  float left = (offset_ - end) * std::exp(-COMES_BACK * step);
  Shift(std::abs(left) < 0.5f ? end : end + left);
}

void ScrollView::OnDisable() {
  isDragged_ = false;
  speed_ = 0;
  Shift(Within(offset_));
}

bool ScrollView::HasChanged() { return offset_ != placed_; }

// Least is 0 along the way, so a parent may make the view shorter than its content.
Rect::Wish ScrollView::MeasureWidth() { return sideways ? Wish{0, Rect::MeasureWidth().wanted} : Rect::MeasureWidth(); }
Rect::Wish ScrollView::MeasureHeight(float width) { return {0, Rect::MeasureHeight(width).wanted}; }

void ScrollView::PlaceChildren() {
  MarkPlaced();
  Area in = Inside(Size());
  for (Rect* child : Children()) {
    if (child != Content()) {
      Hang(*child, in);
      continue;
    }
    // The 0 asks for the content's full length along the way, which is then stretched to at least
    // the room.
    vec2 whole = MeasureChild(*child, sideways ? vec2(0, in.h) : vec2(in.w, 0));
    if (sideways)
      PlaceChild(*child, {in.x - offset_, in.y, std::max(whole.x, in.w), in.h});
    else
      PlaceChild(*child, {in.x, in.y - offset_, in.w, std::max(whole.y, in.h)});
  }
}
