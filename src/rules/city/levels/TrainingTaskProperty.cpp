/*
 * Works out the time and price of a training point and adds the point when the task acts. Each row
 * of the table holds the values for the first and the last point; those between lie on a straight
 * line, placed by ShareOf. Rows are picked by level through LevelRow, so a level outside the table
 * gets the nearest row.
 */
#include "rules/city/levels/TrainingTaskProperty.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/city/levels/LevelRow.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/items/consumables/BoosterManager.h"

Event<> TrainingTaskProperty::OnTrained;

DESCRIBE(TrainingTaskProperty::TaskBaseRequirements) { FIELDS(minCost, maxCost, minTime, maxTime); }
DESCRIBE(TrainingTaskProperty) {
  type.Base<QevTaskProperty>();
  FIELDS(requirements);
}

namespace {
// The last point is the dearest.
float ShareOf(int trainingLevel) {
  // With maxTraining 11 there are 10 steps, so level 5 gives 0.5 and level 10 gives 1. With a
  // maximum of 1 or less there is no line to divide, and the full price holds.
  int steps = FighterSettings::Get().maxTraining - 1;
  return steps > 0 ? std::clamp(float(trainingLevel) / float(steps), 0.0f, 1.0f) : 1;
}
}  // namespace

float TrainingTaskProperty::TaskBaseRequirements::GetTaskTime(int trainingLevel, float buildingTimeFactor) const {
  return std::lerp(minTime, maxTime, ShareOf(trainingLevel)) * buildingTimeFactor;
}
QevResourcesCollection TrainingTaskProperty::TaskBaseRequirements::GetTaskCost(int trainingLevel,
                                                                               float costReduction) const {
  float full = std::lerp(float(minCost.quantity), float(maxCost.quantity), ShareOf(trainingLevel));
  // costReduction is the part that remains: between 100 and 200 at a share of 0.5 the full price
  // is 150, and a factor of 0.5 makes it 75. Fractions are dropped.
  return {minCost.type, int(std::floor(full * costReduction))};
}

const TrainingTaskProperty::TaskBaseRequirements& TrainingTaskProperty::GetRequirements(int metaLevel) const {
  return LevelRow(requirements, metaLevel, name);
}
void TrainingTaskProperty::OnLoaded() {
  if (requirements.empty()) requirements = Assets::LoadTable<TaskBaseRequirements>("Balance/Training");
}

void TrainingTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  if (task.type != TaskTypes::TRAINING || !CurrentGame::gameData) return;
  auto fighter = CurrentGame::Roster().GetFighter(task.targetId);
  if (!fighter) return Log::Error("Nobody with the id {0} has trained", task.targetId);
  // At the maximum no point is added and no event raised, though the game is still saved.
  if (fighter->training < FighterSettings::Get().maxTraining) {
    ++fighter->training;
    if (BoosterManager::CheckIfBoosterTypeIsActive(BoosterType::TRAINING)) fighter->isTrainingBoosterActive = true;
    OnTrained.Raise();
  }
  SaveSoon("Training");
}
