/*
 * Ties a fighter's saved data to its object in the city and lets training fade with time. The data
 * holds a loss date: starting a training task puts it off, completing one may reset it, and
 * OnFrame compares it with the server time at intervals. Once it has passed, CheckTrainingLost
 * takes off the points due and sets the next date. Initialize must come first, since much of the
 * rest reads Data without a check.
 */
#include "rules/city/gladiators/CityFighter.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/GladiatorName.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/levels/TrainingLossTimes.h"
#include "rules/items/consumables/BoosterManager.h"

DESCRIBE(CityFighter) { type.Base<AbstractEntity>(); }

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

namespace {
constexpr float NO_HEALTH_KNOWN = 0.2f;  // where a damaged save holds no number
constexpr double HOUR = 3600, DAY = 24 * HOUR;
}  // namespace

void CityFighter::Initialize(std::shared_ptr<FighterData> fighter) {
  Data = std::move(fighter);
  if (CurrentGame::isSpectator) return;
  // Training without a loss date gets one now; otherwise OnFrame would pass it over and it would
  // not fade.
  if (Data->training > 0 && !Data->HasTrainingLost()) ResetTrainingLossTask();
  if (TaskManager* tasks = TaskManager::Instance) {
    tasks->OnTaskAdded.Add(this, &CityFighter::HandleOnTaskAdded);
    tasks->OnTaskComplete.Add(this, &CityFighter::HandleOnTaskComplete);
  }
}

std::string CityFighter::GetGladiatorName() const { return ReadableName(*Data); }

FighterStats* CityFighter::GladiatorStats() const {
  auto* wrapper = object->Get<FighterStatsMonobehaviourWrapper>();
  return wrapper ? wrapper->fighterStats.get() : nullptr;
}
// The global bonus is worked out first because the set-up takes it, and power is read last, from
// finished stats. Without a stats wrapper the old power stays.
void CityFighter::RefreshStats() {
  FighterStats* stats = GladiatorStats();
  if (!stats) return;
  FighterStatsSetUp::StatBonus bonus = FighterStatsSetUp::GetGlobalBonus(*stats);
  FighterStatsSetUp::InitializeFighterStats(*stats, *Data, &bonus);
  Data->power = stats->GetPower(false);
}

// NaN is caught here, as GetCurrentHealth turns the product into an int, which is undefined for
// NaN.
float CityFighter::GetHealthProgress() const {
  return std::isnan(Data->normalizedHealth) ? NO_HEALTH_KNOWN : Data->normalizedHealth;
}
int CityFighter::GetMaxHealth() const {
  FighterStats* stats = GladiatorStats();
  return stats ? stats->GetStat(StatType::HEALTH)->GetTotalIntValue() : 0;
}
// Rounded up, so that 0.001 of 200 shows as 1 and not as 0 while some health is left.
int CityFighter::GetCurrentHealth() const { return int(std::ceil(GetHealthProgress() * float(GetMaxHealth()))); }
void CityFighter::InstantHeal() { FighterManager::Instance().levels.ModifyHealth(*Data, 1); }

// Several tasks may be active; the first stands for all, and without a TaskManager the gladiator
// counts as idle.
std::shared_ptr<CityFighter::Task> CityFighter::GetCurrentTask() const {
  if (!TaskManager::Instance) return nullptr;
  auto tasks = TaskManager::Instance->GetActiveTasks(this);
  return tasks.empty() ? nullptr : tasks.front();
}
TaskTypes CityFighter::GetCurrentAction() const {
  auto task = GetCurrentTask();
  return task ? task->type : TaskTypes::NONE;
}
bool CityFighter::CanAscension() const {
  return Data->type == FighterTypes::HERO && Data->IsMaxLevelReached() && !Data->IsMaxHeroAscensionReached();
}

double CityFighter::GetTrainingLostReaiminngSeconds() const {
  return (Data->GetTrainingLostDate() - CurrentGame::ServerTime()).TotalSeconds();
}
// Also true once the date has passed, as the seconds left are then negative.
bool CityFighter::IsTrainingLossNear() const {
  return Data->HasTrainingLost() && GetTrainingLostReaiminngSeconds() <= MIN_HOURS_TO_NEAR_TRAINING_LOST * HOUR;
}
void CityFighter::ResetTrainingLossTask() { FighterLevels::ResetTrainingLost(*Data); }

// Nobody forgets while he trains.
void CityFighter::HandleOnTaskAdded(Task& task) {
  if (task.targetId == GetId() && task.type == TaskTypes::TRAINING && Data->HasTrainingLost())
    FighterLevels::SetTrainingLost(*Data, Data->GetTrainingLostDate().AddSeconds(task.lengthInSeconds));
}
void CityFighter::HandleOnTaskComplete(Task& task) {
  if (task.targetId != GetId()) return;
  // A quick completion skips the wait for which the date was put off, so the date is set anew, as
  // it is when training stands at 1.
  if (task.type == TaskTypes::TRAINING && (Data->training == 1 || task.status == Status::QUICK_COMPLETED))
    ResetTrainingLossTask();
  if (task.type == TaskTypes::TRAINING || task.type == TaskTypes::LEVELING_UP) RefreshStats();
}

void CityFighter::OnFrame() {
  if (!Data || CurrentGame::isStartingUp || CurrentGame::isSpectator) return;
  if (Data->type == FighterTypes::HERO || !Data->HasTrainingLost()) return;
  checkTrainingCounter += Step();
  if (checkTrainingCounter < 1) return;
  checkTrainingCounter = 0;
  if (!BoosterManager::CheckIfBoosterTypeIsActive(BoosterType::TRAINING)) CheckTrainingLost();
}
void CityFighter::CheckTrainingLost() {
  double overflow = -GetTrainingLostReaiminngSeconds();
  if (overflow <= 0) return;
  // An overdue time of a year or more is taken for a bad date: no training is lost, and the next
  // loss is a day away.
  if (overflow < SECONDS_IN_A_YEAR) {
    DecreaseTraining(overflow);
    return RefreshStats();
  }
  // No date of ours lies so far back.
  Log::Error("Excesive overflow detected for training lost: {0}", overflow);
  Data->DisableTrainingBoosterIfAny();
  FighterLevels::SetTrainingLost(*Data, CurrentGame::ServerTime().AddSeconds(DAY));
}

// Overdue seconds are used up point by point. With 5 points, 5000 seconds and 3600 for each loss,
// dropping to 4 leaves 1400 over; then 3 is reached and the next loss lies 2200 ahead. At 0 the
// date goes, which also ends the checks in OnFrame.
void CityFighter::DecreaseTraining(double secondsOverflow) {
  while (Data->training > 0) {
    if (--Data->training == 0) return RemoveTrainingLostDate();
    double next = TrainingLossTimes::GetLossTime(Data->GetMetaLevel(false), Data->training);
    if (next <= 0 || secondsOverflow <= next)
      return FighterLevels::SetTrainingLost(*Data, float(next - secondsOverflow));
    secondsOverflow -= next;
  }
}
