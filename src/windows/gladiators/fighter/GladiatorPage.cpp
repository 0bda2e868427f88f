/*
 * Gathers into plain values what a gladiator's main page shows and permits. GladiatorPage::Of
 * combines the fighter, its stats, the timed tasks of the shown game and the city's answer on
 * levelling up; texts come first, because the permissions and the reasons against them are built
 * on those results. The task lookup and its wording also serve the growth page, while the short
 * status for lists asks the game directly for the fighter's current task.
 */
#include "windows/gladiators/fighter/GladiatorPage.h"

#include "core/texts/GladiatorName.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/base/plain_text.h"
#include "rules/fight/stats/FighterStats.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "windows/gladiators/GladiatorCity.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;

// Goes through the active tasks and gives the first that matches fighter and type. Null means no
// such task or no shown game, and callers use that as a plain yes or no.
GladiatorTasks::TaskPtr GladiatorTasks::Find(const FighterData& fighter, TaskTypes type) {
  if (const auto& game = CurrentGame::ShownGame())
    for (auto& [id, task] : game->taskSaveGame.activeTasks)
      if (task->targetId == fighter.id && task->type == type && task->IsActive()) return task;
  return nullptr;
}

// A finished task that waits for the player gets a fixed text without a time. Otherwise the name
// of the activity comes first, if the settings have one for this type, and then the task's date
// text.
std::string GladiatorTasks::Describe(const FighterData& fighter, TaskTypes type) {
  TaskPtr task = Find(fighter, type);
  if (!task) return "";
  if (task->status == Status::WAITING_MANUAL_COMPLETE) return VeltrinLocalization::Get("WAITING_MANUAL_COMPLETE");
  const FighterStatus* status = FighterStatus::GetStatusClass(FighterSettings::Get().fightersStatus, type);
  return (status ? VeltrinLocalization::Get(status->key) + " " : "") + task->GetAutoFormatedDate();
}

GladiatorStatus GladiatorStatus::Of(const FighterData& fighter) {
  const auto& game = CurrentGame::ShownGame();
  TaskTypes task = game ? game->GetFighterCurrentTask(fighter) : TaskTypes::NONE;
  const FighterStatus* status =
      task == TaskTypes::NONE ? nullptr : FighterStatus::GetStatusClass(FighterSettings::Get().fightersStatus, task);
  // Three cases end up as resting: no game, no task, and a task for which the settings hold no
  // status.
  return status ? GladiatorStatus{status->icon, status->key} : GladiatorStatus{"check", "STATUS_RESTING"};
}

std::string GladiatorWords::GetGladiatorName(const FighterData& fighter) { return ReadableName(fighter); }
std::string GladiatorWords::RankAndLevel(int metaLevel) {
  // Rank and level count from 0 in the data and from 1 on screen: rank 1 with lvl 4 is told as 2
  // and 5.
  auto level = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
  return VeltrinLocalization::Get("RANK_AND_LEVEL", {std::to_string(level.rank + 1), std::to_string(level.lvl + 1)});
}
namespace {
std::string OutOf(int part, int whole) { return Grouped(part) + "/" + Grouped(whole); }

GladiatorPage::Progress GrowthOf(FighterData& fighter, bool isAscending) {
  // Must be asked first: an ascending hero has reached the last level too and would otherwise get
  // the full bar.
  if (isAscending)
    return {fighter.GetAscensionProgress(),
            OutOf(fighter.GetAscensionLevel(true), FighterData::GetMaxAscensionLevel(true))};
  if (fighter.IsMaxLevelReached()) return {1, "MAX."};
  return {FighterLevels::GetExpProgress(fighter),
          OutOf(FighterLevels::GetNeededExpToNextLevel(fighter), FighterLevels::GetRelativeExpToNextLevel(fighter))};
}

std::string TrainingLoss(const FighterData& fighter) {
  if (!fighter.HasTrainingLost()) return "";
  // The share that remains after losing one more point: training 8 with a maximum of 10 gives 7 /
  // 10, so 0.7.
  double next = double(fighter.training - 1) / FighterSettings::Get().maxTraining;
  return VeltrinLocalization::Get("GLADIATOR_TRAINING_LOSS_STATUS",
                                  {CurrentGame::TimeUntil(fighter.GetTrainingLostDate()), Percent(next)});
}
}  // namespace

GladiatorPage GladiatorPage::Of(FighterData& fighter, FighterStats& stats) {
  GladiatorPage page;
  page.isHero = fighter.type == FighterTypes::HERO;
  page.isAscending = page.isHero && fighter.IsMaxLevelReached();
  // A hero at its last ascension is both ascending and at the top, which is why canGrow tests
  // isAtTop before isAscending.
  page.isAtTop = fighter.IsMaxLevelReached() && (!page.isHero || fighter.IsMaxHeroAscensionReached());
  auto* life = stats.GetStat(StatType::HEALTH);
  int most = life ? life->GetTotalIntValue() : 0;
  // Rounded up, so that a badly wounded gladiator does not read as 0: 0.001 of 250 is 0.25 and
  // shows as 1. Without a health stat the text is 0/0.
  page.health = {fighter.normalizedHealth, OutOf(int(std::ceil(fighter.normalizedHealth * float(most))), most)};
  page.growth = GrowthOf(fighter, page.isAscending);

  page.healing = GladiatorTasks::Describe(fighter, TaskTypes::HEALING);
  const std::string trains = GladiatorTasks::Describe(fighter, TaskTypes::TRAINING);
  page.learning = GladiatorTasks::Describe(fighter, TaskTypes::LEVELING_UP);
  page.training = trains.empty() ? TrainingLoss(fighter) : trains;

  bool isPromotion = FighterLevels::CanPromote(fighter.lvlData.rank, fighter.lvlData.metaLvl);
  page.growthKey = page.isAscending ? "ASCENSION_KEY" : isPromotion ? "_PROMOTE" : "LEVEL_UP";
  bool isReady = FighterLevels::HasEnoughExperience(fighter);
  // Asked only when the experience suffices. An empty refusal therefore does not mean that it can
  // level up, and canGrow checks isReady as well.
  if (isReady) page.refusal = GladiatorCity::Get().GetLevelingUp(fighter).refusal.Text();
  // A spectator gets the texts above, but each permission stays false and the reasons stay empty.
  if (CurrentGame::isSpectator) return page;
  // An ascending hero needs neither experience nor a house here.
  page.canGrow = !page.isAtTop && (page.isAscending || (isReady && page.refusal.empty()));
  page.canHeal = fighter.normalizedHealth < 1 && !GladiatorTasks::Find(fighter, TaskTypes::HEALING);
  page.canTrain = !page.isHero && page.refusal.empty() && fighter.training < FighterSettings::Get().maxTraining &&
                  !GladiatorTasks::Find(fighter, TaskTypes::TRAINING);
  page.canSell = !page.isHero && !GladiatorCity::IsTheLast(fighter);
  const bool isTrained = fighter.training >= FighterSettings::Get().maxTraining;
  // The reasons are filled without regard to the permissions: noGrowth can say NEEDS_EXPERIENCE
  // while canGrow is true. They mean something only where the matching permission is false.
  page.noHealing = fighter.normalizedHealth >= 1 ? VeltrinLocalization::Get("FULLY_HEALED") : page.healing;
  page.noTraining = isTrained ? VeltrinLocalization::Get("FULLY_TRAINED") : trains.empty() ? page.refusal : trains;
  page.noGrowth = !page.learning.empty()  ? page.learning
                  : !page.refusal.empty() ? page.refusal
                                          : VeltrinLocalization::Get("NEEDS_EXPERIENCE");
  page.noSale = page.isHero ? "" : VeltrinLocalization::Get("LAST_GLADIATOR");
  return page;
}
