/*
 * Grows the card from nothing, narrows it to zero width, reveals its elements at that moment, when
 * the change can't be seen, and widens it again. The closing effects wait until the whole timeline
 * has ended.
 */
#include "windows/matches/multi_chests/MultiChestsRewardInfo.h"

#include "engine/world/tween.h"

DESCRIBE(MultiChestsRewardInfo) { type.Base<Component>(); }

void MultiChestsRewardInfo::FlipAnimation(ChestRewardInfo& card) {
  constexpr float GROWS = 0.15f, HALF_TURN = 0.2f;
  Object& object = *card.object;
  Timeline line(card);
  line.Append(Tweens::Scale(object, vec3(0, 0, 1), GROWS).From().Easing(Ease::OutCubic));
  line.Append(Tweens::Scale(object, vec3(0, 1, 1), HALF_TURN).Easing(Ease::InQuad).OnComplete([&card] {
    card.HideElements(false);
  }));
  line.Append(Tweens::Scale(object, vec3(1), HALF_TURN).Easing(Ease::OutQuad));
  line.OnComplete([&card] {
    if (card.HasAppearAnimation()) card.AppearEndsFxs(true, true, true);
  });
}
