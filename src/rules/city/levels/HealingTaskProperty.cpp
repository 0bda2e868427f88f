/*
 * Changes a gladiator's health when his healing task acts. The base action runs for a task of
 * whatever type; the rest needs a healing task and a fighter found in the shown game.
 */
#include "rules/city/levels/HealingTaskProperty.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/gladiators/FighterManager.h"

Event<> HealingTaskProperty::OnHealed;

DESCRIBE(HealingTaskProperty) { type.Base<QevTaskProperty>(); }

void HealingTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  const auto& game = CurrentGame::ShownGame();  // a visitor sees whom the host has healed since
  auto fighter = game && task.type == TaskTypes::HEALING ? game->GetFighter(task.targetId) : nullptr;
  if (!fighter) return;
  FighterManager::Instance().levels.ModifyHealth(*fighter, 1);
  // Raised after the change, and not for spectators.
  if (!CurrentGame::isSpectator) OnHealed.Raise();
}
