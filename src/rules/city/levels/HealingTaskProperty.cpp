#include "rules/city/levels/HealingTaskProperty.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/gladiators/FighterManager.h"

Event<> HealingTaskProperty::OnHealed;

DESCRIBE(HealingTaskProperty) { type.Base<QevTaskProperty>(); }

void HealingTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  if (task.type != TaskTypes::HEALING || !CurrentGame::gameData) return;
  auto fighter = CurrentGame::gameData->GetFighter(task.targetId);
  if (!fighter) return;
  FighterManager::Instance().levels.ModifyHealth(*fighter, 1);
  OnHealed.Raise();
}
