/*
 * Gives a fighter his next level when the task for it acts, and holds the table of what each level
 * takes. The fighter is found in the player's roster by the task's target id; he is then promoted
 * or levelled up, the game is saved, listeners are told, and a training of his is set going again.
 */
#include "rules/city/levels/TrainingLevelUpTraskProperty.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/storage/SaveSoon.h"
#include "rules/city/levels/LevelRow.h"
#include "rules/gladiators/FighterManager.h"

Event<const std::shared_ptr<FighterData>&> TrainingLevelUpTraskProperty::OnLevelUpDone;

DESCRIBE(TrainingLevelUpTraskProperty::TaskRequeriments) { FIELDS(cost, time); }
DESCRIBE(TrainingLevelUpTraskProperty) {
  type.Base<QevTaskProperty>();
  FIELDS(requirements);
}

const TrainingLevelUpTraskProperty::TaskRequeriments& TrainingLevelUpTraskProperty::GetRequirements(
    int metaLevel) const {
  return LevelRow(requirements, metaLevel, name);
}
void TrainingLevelUpTraskProperty::OnLoaded() {
  // The shared table only fills in where the property's own file gave no rows.
  if (requirements.empty()) requirements = Assets::LoadTable<TaskRequeriments>("Balance/LevelUp");
}

void TrainingLevelUpTraskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  using namespace Veltrin::TaskManaging;
  QevTaskProperty::DoTaskAction(task);
  auto fighter = CurrentGame::gameData ? CurrentGame::Roster().GetFighter(task.targetId) : nullptr;
  if (!fighter) return;
  FighterManager& rules = FighterManager::Instance();
  // Promotion goes first: a fighter who can be promoted gets that in place of an ordinary level.
  FighterLevels::CanPromote(*fighter) ? rules.levels.ForcePromoteFighter(*fighter)
                                      : rules.levels.ForceLevelUp(*fighter);
  SaveSoon("LevelUp");
  // Without both target and source the level is still given and saved, but nobody is told.
  if (task.target && task.source) OnLevelUpDone.Raise(fighter);
  // Whoever broke off his training for it goes on where he stopped.
  if (auto training = TaskManager::Instance->GetFirstActiveTask(task.target, TaskTypes::TRAINING))
    training->ChangeStatus(Status::PROGRESS);
}
