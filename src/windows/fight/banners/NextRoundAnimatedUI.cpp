/*
 * Announces a round with a banner that shrinks into place, stays and fades, then switches itself
 * off. The whole run lasts ANIM_LENGTH.
 */
#include "windows/fight/banners/NextRoundAnimatedUI.h"

#include "engine/ui/motion.h"

DESCRIBE(NextRoundAnimatedUI) {
  type.Base<Component>();
  FIELDS(roundTitle, roundValue);
}

void NextRoundAnimatedUI::NextRoundAnimation(int round) {
  constexpr float IN = 0.35f, OUT = 0.3f;
  Toggle(true);
  roundTitle->text = Words::Key(NEXT_ROUND_KEY);
  roundValue->text = std::to_string(round + 1);
  Rect& banner = *Get<Rect>();
  banner.alpha = 0;
  object->SetLocalScale(vec3(1.6f));
  Timeline t(*this);
  t.Insert(0, Motion::Fade(banner, 1, IN));
  t.Insert(0, Tweens::Scale(*object, vec3(1), IN).Easing(Ease::OutBack));
  // Fading starts at 1.95 s and ends at 2.25; the banner is fully opaque from 0.35 until then.
  t.Insert(ANIM_LENGTH - OUT, Motion::Fade(banner, 0, OUT));
  t.OnComplete([this] { Toggle(false); });
}
