/*
 * Shows the experience multiplier of a fight as a bar and pulses a warning while it is zero or
 * less; the warning's active flag also serves as the answer of TeachesNothing.
 */
#include "windows/fight/placing/DifficultyBar.h"

#include "engine/base/figures.h"
#include "engine/world/tween.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(DifficultyBar) {
  type.Base<Component>();
  FIELDS(bar, noXPObject);
}

void DifficultyBar::OnCreate() { noXPObject->SetActive(false); }

void DifficultyBar::SetXp(int xp) { bar->text = Words::Key("AMOUNT_OF_XP", {Signed(xp)}); }

void DifficultyBar::Toggle(bool isSeen) {
  Tweens::Kill(*bar->object);
  if (!isSeen) {
    Tweens::Scale(*bar->object, vec3(0), 0.15f);
    return;
  }
  bool stood = bar->object->LocalScale().x == 1;
  bar->object->SetLocalScale(vec3(0.8f));
  Tweens::Scale(*bar->object, vec3(1), stood ? 1 : 0.2f).Easing(Ease::OutBack);
}

void DifficultyBar::UpdateBar(float combatXPMultiplier) {
  constexpr float FAR = std::numeric_limits<float>::max();
  const Curve& xp = MatchsFactorySettings::Get().xpModiferByCombatDifficulty;
  // The curve's far ends mark the empty and the full bar. With ends of 0.5 and 1.5, a multiplier
  // of 1 fills half.
  float least = xp.At(FAR), most = xp.At(-FAR);
  bar->value = std::clamp((combatXPMultiplier - least) / (most - least), 0.0f, 1.0f);
  bool teachesNothing = combatXPMultiplier <= 0;
  // Leaves a running pulse undisturbed when the answer hasn't changed.
  if (noXPObject->IsActiveSelf() == teachesNothing) return;
  Tweens::Kill(*noXPObject);
  noXPObject->SetActive(teachesNothing);
  noXPObject->SetLocalScale(vec3(1));
  if (teachesNothing) Tweens::Scale(*noXPObject, vec3(1.2f), 0.75f).Easing(Ease::Linear).Loops(-1, true);
}
