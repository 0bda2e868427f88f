/*
 * Carries out the healing, training and experience consumables. CanBeUsed gives an error key, or
 * an empty string where nothing stands in the way; UseConsumable does not ask it again, so callers
 * ask first. Each use changes the gladiator and then raises the used event, so that listeners find
 * the new values.
 */
#include "rules/gladiators/GladiatorConsumables.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"

DESCRIBE(ConsumableHealingPrefab) {
  type.Base<ConsumableItemPrefab>();
  FIELDS(consumableDef);
}
DESCRIBE(ConsumableTrainingPrefab) {
  type.Base<ConsumableItemPrefab>();
  FIELDS(consumableDef);
}
DESCRIBE(ConsumableXPPrefab) {
  type.Base<ConsumableItemPrefab>();
  FIELDS(consumableDef);
}

std::string ConsumableHealingPrefab::CanBeUsed(FighterData& fighter) const {
  if (fighter.normalizedHealth >= 1) return ERROR_MAX_HEALTH;
  return FighterLevels::GetFighterCurrentTask(fighter) == TaskTypes::HEALING ? ERROR_HEALING : "";
}

void ConsumableHealingPrefab::UseConsumable(FighterData* fighter) const {
  // ModifyHealth is given the new share, not the difference: 0.4 with an item of 0.25 makes 0.65.
  FighterManager::Instance().levels.ModifyHealth(*fighter, fighter->normalizedHealth + consumableDef.value);
  TriggerUsedEvent(*fighter);
}

std::string ConsumableTrainingPrefab::CanBeUsed(FighterData& fighter) const {
  return fighter.training < FighterSettings::Get().maxTraining ? "" : ERROR_MAX_TRAINING;
}

void ConsumableTrainingPrefab::UseConsumable(FighterData* fighter) const {
  using Veltrin::TaskManaging::Status;
  ++fighter->training;
  if (fighter->training >= FighterSettings::Get().maxTraining && CurrentGame::gameData) {
    // Nothing is left to learn. Tasks may end while one is ended, so they are looked at one by one.
    auto tasks = CurrentGame::Roster().taskSaveGame.activeTasks;
    // The loop runs over a copy of the task list, so ending a task may change the roster's own
    // list without breaking the iteration.
    for (auto& [id, task] : tasks)
      if (task->targetId == fighter->id && task->type == TaskTypes::TRAINING)
        task->ChangeStatus(Status::CANCELLED, true);
  }
  FighterLevels::ResetTrainingLost(*fighter);
  TriggerUsedEvent(*fighter);
}

namespace {
// What a gladiator one level below the highest may still gain.
int MissingExperience(FighterData& fighter) {
  return FighterLevels::GetRelativeExpToNextLevel(fighter) - FighterLevels::GetNeededExpToNextLevel(fighter);
}
}  // namespace

std::string ConsumableXPPrefab::CanBeUsed(FighterData& fighter) const {
  // At the highest level nothing more can be gained; one level below, the item is refused only
  // once no experience is missing.
  bool isFull = fighter.IsMaxLevelReached() || (fighter.IsFinalLevelReached() && MissingExperience(fighter) <= 0);
  return isFull ? ERROR_XP : "";
}

void ConsumableXPPrefab::UseConsumable(FighterData* fighter) const {
  int amount = int(consumableDef.value);
  // The surplus is lost: with 120 missing, an item of 500 gives 120. Below that level the whole
  // amount counts.
  if (fighter->IsFinalLevelReached()) amount = std::min(amount, MissingExperience(*fighter));
  FighterManager::Instance().levels.AddExp(*fighter, amount, true);
  TriggerUsedEvent(*fighter);
}
