/*
 * Flips a value at a press and lets the thumb slide after it. Set changes on_ at once and tells
 * the listeners; HasChanged notices the difference from known_ and starts the tween on thumb_,
 * which Draw reads.
 */
#include "engine/ui/toggle.h"

#include "engine/paint/parts.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(Toggle) {
  type.Base<Pressable>();
  FIELDS(waiting, slides);
  type.FieldAs("on", &Toggle::on_);
}

Toggle::Toggle() { size = {104, 48}; }

void Toggle::Set(bool on) {
  if (on_ == on) return;
  on_ = on;
  onChange.Raise(on);
}

void Toggle::OnPress() {
  double now = World::Get().screen.time;
  // Presses within the slide are dropped: with slides at 0.2, one taken at 10.0 shuts out others
  // until 10.2. Set from code isn't held back.
  if (waiting || now < rests_) return;
  rests_ = now + double(slides);
  Set(!on_);
}

const std::string& Toggle::Word(bool isOn) {
  static const Words on = Words::Key("ON"), off = Words::Key("OFF");
  return isOn ? on.Get() : off.Get();
}

// A movement that is broken off isn't taken up again.
void Toggle::OnDisable() {
  Pressable::OnDisable();
  wasSeen_ = false;
}

// The thumb follows the value, whoever set it.
bool Toggle::HasChanged() {
  // At the first look, and the first after being disabled, the thumb jumps to the value without a
  // slide.
  if (!std::exchange(wasSeen_, true)) {
    thumb_ = on_;
  } else if (known_ != on_) {
    Tweens::To(
        *this, [this] { return thumb_; }, [this](float v) { thumb_ = v; }, on_,
        std::max(slides, Theme::Get().motion.release))
        .Easing(Ease::InOutQuad);
  }
  known_ = on_;
  return false;
}

void Toggle::Draw(DrawContext& on) {
  DrawToggle(on.painter, on.area, thumb_, Word(thumb_ > 0.5f), waiting || on.disabled);
}
