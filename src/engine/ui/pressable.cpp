/*
 * Turns pointer events into a sinking movement and a press. Down and up only drive depth_ through
 * a tween; the click alone leads to Press, which runs the class's own OnPress, then the operations
 * named in the layout, then the handlers bound at run time. CallAround reads those operations and
 * looks for each on the object and upwards through its parents.
 */
#include "engine/ui/pressable.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/paint/theme.h"
#include "engine/world/tween.h"

DESCRIBE(Pressable) {
  type.Base<Rect>();
  FIELDS(press);
}

Pressable::Pressable() { touch = Touch::Solid; }

// Grows evenly above and below: where the theme asks for 48, a control 32 high gains 8 on either
// side. Width is left alone.
Area Pressable::TouchArea(const Area& area) const {
  float lacking = std::max(Theme::Get().sizes.touch - area.h, 0.0f);
  return {area.x, area.y - lacking / 2, area.w, area.h + lacking};
}

void Pressable::Sink(bool down) {
  // Without this a second call with the same state would start the movement again. The tween reads
  // depth_ as it stands, so letting go halfway rises from there.
  if (down == isDown_) return;
  isDown_ = down;
  const auto& motion = Theme::Get().motion;
  Tweens::To(
      *this, [this] { return depth_; }, [this](float v) { depth_ = v; }, down ? 1 : 0,
      down ? motion.press : motion.release)
      .Easing(down ? Ease::Linear : Ease::OutCubic);
}

void Pressable::OnPointerDown(const PointerEvent&) {
  if (IsInteractable()) Sink(true);
}
void Pressable::OnPointerUp(const PointerEvent&) { Sink(false); }
void Pressable::OnPointerClick(const PointerEvent&) { Press(); }
void Pressable::OnPointerHover(bool over) { isHovered_ = over; }

void Pressable::OnDisable() {
  // The tween has to go first, or it would write depth_ again after the reset.
  Tweens::Kill(*this);
  depth_ = 0;
  isDown_ = isHovered_ = false;
}

void Pressable::Press() {
  if (!IsInteractable() || !IsActiveAndEnabled()) return;
  // OnPress and the operations may destroy this very control, as closing a window can, so each
  // later step asks again before it touches a member.
  Ref<Pressable> alive = *this;
  OnPress();
  if (alive && !press.empty()) CallAround(*object, press);
  if (alive) onPress.Raise(*this);
}

namespace {
Component* FindAround(Object& from, std::string_view operation) {
  // On one object the last component answers: a window's own class is added after its widget.
  for (Object* o = &from; o; o = o->Parent())
    for (size_t i = o->Components().size(); i-- > 0;)
      if (Component& c = *o->Components()[i]; c.IsAlive() && c.GetType().FindOperation(operation)) return &c;
  return nullptr;
}
}  // namespace

void CallAround(Object& object, std::string_view operations) {
  Ref<Object> alive = object;
  while (!operations.empty() && alive) {
    // Without a semicolon the rest is one call. "ShowTab 2; Ring" gives ShowTab with the text "2"
    // and the number 2, then Ring with an empty argument.
    size_t end = std::min(operations.find(';'), operations.size());
    std::string_view call = Trim(operations.substr(0, end));
    operations.remove_prefix(std::min(end + 1, operations.size()));
    size_t blank = std::min(call.find(' '), call.size());
    std::string argument(Trim(call.substr(blank)));
    float number = 0;
    ReadNumber(argument, number);
    if (Component* c = FindAround(object, call.substr(0, blank)))
      c->GetType().FindOperation(call.substr(0, blank))->call(*c, number, argument);
    else if (!call.empty())
      Log::Error("[ERROR] Nothing around {0} has the operation {1}", object.name, call.substr(0, blank));
  }
}
