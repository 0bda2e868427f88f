/*
 * Runs a text's rise and fade on one timeline, which closes the widget at its end.
 */
#include "windows/common/floats/FloatingText.h"

#include "engine/ui/fight.h"
#include "engine/ui/motion.h"

DESCRIBE(FloatingText) {
  type.Base<QevUIFloat>();
  FIELDS(lifeTime, fadeTime, displacement2D);
}

void FloatingText::Setup(const std::string& text, Colour colour) {
  DamageText& shown = *Get<DamageText>();
  shown.text = text;
  shown.colour = colour;
}

void FloatingText::Open(Object* over) {
  // What is left of an earlier showing must not move, fade or close the new one.
  Tweens::Kill(*this);
  shift = vec2(0);
  Get<Rect>()->alpha = 1;
  QevUIFloat::Open(over);
  if (!object->IsActive()) return;
  Tween rise = Tweens::To(
      *this, [this] { return shift; }, [this](vec2 to) { shift = to; }, displacement2D, lifeTime + fadeTime);
  Timeline life(*this);
  // With the default times the rise takes 1.2 seconds, and the fade fills the last 0.2 of them.
  life.Append(rise.Easing(Ease::Linear)).Insert(lifeTime, Motion::Fade(*Get<Rect>(), 0, fadeTime));
  life.OnComplete([this] { Close(); });
}

void FloatingText::Close() {
  Tweens::Kill(*this);
  QevUIFloat::Close();
}
