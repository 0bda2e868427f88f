#include "rules/city/levels/HealingTaskProperty.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/gladiators/FighterManager.h"

Event<> HealingTaskProperty::OnHealed;

DESCRIBE(HealingTaskProperty) { type.Base<QevTaskProperty>(); }

void HealingTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  if (task.type != TaskTypes::HEALING || !CurrentGame::gameData) return;
  auto fighter = CurrentGame::Roster().GetFighter(task.targetId);
  if (!fighter) return;
  FighterManager::Instance().levels.ModifyHealth(*fighter, 1);
  OnHealed.Raise();
}
