#include "windows/fight/placing/DifficultyBar.h"

#include "engine/base/figures.h"
#include "engine/world/tween.h"

DESCRIBE(DifficultyBar) {
  type.Base<Component>();
  FIELDS(playerPower, enemyPower, bar, powers, noXPObject);
}

void DifficultyBar::OnCreate() { noXPObject->SetActive(false); }

void DifficultyBar::ToggleOff() {
  powers->SetActive(false);
  noXPObject->SetActive(false);
}

void DifficultyBar::Show(int player, int enemy, int xp) {
  powers->SetActive(true);
  playerPower->text = Words::Key("YOUR_POWER", {Grouped(player)});
  enemyPower->text = Words::Key("ENEMY_POWER", {Grouped(enemy)});
  bar->value = float(player) / float(std::max(player + enemy, 1));
  bar->text = player > 0 ? Words::Key("AMOUNT_OF_XP", {Signed(xp)}) : Words();
}

void DifficultyBar::UpdateBar(float combatXPMultiplier) {
  bool teachesNothing = combatXPMultiplier <= 0;
  if (noXPObject->IsActiveSelf() == teachesNothing) return;
  Tweens::Kill(*noXPObject);
  noXPObject->SetActive(teachesNothing);
  noXPObject->SetLocalScale(vec3(1));
  if (teachesNothing) Tweens::Scale(*noXPObject, vec3(1.2f), 0.75f).Easing(Ease::Linear).Loops(-1, true);
}
