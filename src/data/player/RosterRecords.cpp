/*
 * Manages the player's fighters: adding and finding them, their tasks, their averages, the skills
 * they have yet to choose and the groups that are unlocked. The averages come in two kinds, over
 * the whole roster and over the best few, which GetBest3Fighters picks by power. Levels are taken
 * from GetMetaLevel and summed in one place for both.
 */
#include "data/player/RosterRecords.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"

void RosterRecords::AddFighter(Fighter fighter) {
  // Compares the pointers, not the ids: it is the same object that can't be added twice.
  if (std::find(fighters.begin(), fighters.end(), fighter) != fighters.end())
    return Log::Error("[ERROR] We can't have duplicate entries of fighters added: {0} {1}", fighter->id, fighter->name);
  fighters.push_back(std::move(fighter));
}

RosterRecords::Fighter RosterRecords::GetFighter(const std::string& id) const {
  for (const Fighter& fighter : fighters)
    if (fighter->id == id) return fighter;
  return nullptr;
}

void RosterRecords::RemoveFighter(const Fighter& fighter) {
  auto found = std::find(fighters.begin(), fighters.end(), fighter);
  if (found != fighters.end()) fighters.erase(found);
}

// The index is a place in the list, which OrderPlayerFightersByPower may change, so don't keep it
// across a sort. One out of range throws.
void RosterRecords::AddFighterNewSkill(int index, const std::string& skill, bool isPassive) {
  fighters.at(index)->AddNewSkill(skill, isPassive, 0);
}

void RosterRecords::RemoveFighterSkill(int index, const std::string& skill, bool isPassive) {
  fighters.at(index)->RemoveSkill(skill, isPassive);
}

namespace {
// FighterDataPowerComparer decides which end is the strong one. GetBest3Fighters keeps the front,
// so turning the order round would change each figure built on it.
void SortByPower(RosterRecords::Fighters& fighters) {
  std::stable_sort(fighters.begin(), fighters.end(),
                   [](const auto& a, const auto& b) { return FighterData::FighterDataPowerComparer(*a, *b); });
}

int SumOfLevels(const RosterRecords::Fighters& fighters) {
  int sum = 0;
  for (const auto& fighter : fighters) sum += fighter->GetMetaLevel(false);
  return sum;
}
}  // namespace

void RosterRecords::OrderPlayerFightersByPower() { SortByPower(fighters); }

// A task that isn't paused wins at once. Only if there is none does a paused one count, and of
// several paused ones the last in the list.
TaskTypes RosterRecords::GetFighterCurrentTask(const FighterData& fighter) const {
  TaskTypes brokenOff = TaskTypes::NONE;
  for (auto& [id, task] : taskSaveGame.activeTasks) {
    if (task->targetId != fighter.id) continue;
    if (task->status != Veltrin::TaskManaging::Status::PAUSED) return task->type;
    brokenOff = task->type;
  }
  return brokenOff;
}

// Only a task in progress holds a fighter back; with a paused one he may fight, though
// GetFighterCurrentTask still names it.
bool RosterRecords::IsFreeToFight(const FighterData& fighter) const {
  auto& tasks = taskSaveGame.activeTasks;
  return std::none_of(tasks.begin(), tasks.end(), [&](auto& entry) {
    return entry.second->targetId == fighter.id && entry.second->status == Veltrin::TaskManaging::Status::PROGRESS;
  });
}

// Builds the names anew, joined by commas, as in "Ana,Bo". Adding or removing a fighter doesn't
// refresh them, so this has to be called afterwards.
void RosterRecords::SetFightersName() {
  fightersName.clear();
  for (const Fighter& fighter : fighters) {
    if (!fightersName.empty()) fightersName += ',';
    fightersName += fighter->name;
  }
}

int RosterRecords::GetFightersAverageMetalevel() const {
  // The check for an empty roster keeps the division from being by zero.
  return fighters.empty() ? 0 : std::max(0, RoundToEven(float(SumOfLevels(fighters)) / fighters.size()));
}

RosterRecords::Fighters RosterRecords::GetBest3Fighters(bool includeHeroes) const {
  Fighters best;
  for (const Fighter& fighter : fighters)
    if (includeHeroes || fighter->type != FighterTypes::HERO) best.push_back(fighter);
  SortByPower(best);
  // A small roster gives fewer, and an empty one none.
  best.resize(std::min<size_t>(best.size(), NUM_FIGHTERS_FOR_AVERAGE));
  return best;
}

int RosterRecords::GetBestFightersAverageMetalevel() const {
  // Divides by the full number even when there are fewer fighters, so each empty place counts as
  // level 0 and pulls the average down.
  return RoundToEven(SumOfLevels(GetBest3Fighters(true)) / double(NUM_FIGHTERS_FOR_AVERAGE));
}

int RosterRecords::GetBestFighterMetalevel() const {
  int best = 0;
  // The strongest fighter needn't have the highest level, so all the chosen ones are compared.
  // Heroes are left out here, unlike in the averages.
  for (const Fighter& fighter : GetBest3Fighters(false)) best = std::max(best, fighter->GetMetaLevel(false));
  return best;
}

int RosterRecords::GetBestFightersPower(bool mean) const {
  float sum = 0;
  for (const Fighter& fighter : GetBest3Fighters(true)) sum += fighter->power;
  // As with the levels, the mean counts empty places as 0.
  return RoundToEven(mean ? double(sum) / NUM_FIGHTERS_FOR_AVERAGE : sum);
}

int RosterRecords::GetFightersPowerAverage() const {
  if (fighters.empty()) return 0;
  double sum = 0;
  for (const Fighter& fighter : fighters) sum += fighter->power;
  return RoundToEven(sum / fighters.size());
}

// Halfway between the best and the whole roster: 10 and 6 give 8. Both were rounded before, so
// this rounds a second time.
int RosterRecords::GetFightersTweakedMetalevel() const {
  return RoundToEven((GetBestFightersAverageMetalevel() + GetFightersAverageMetalevel()) * 0.5);
}

void RosterRecords::AddPendingSkill(const std::string& id, std::vector<std::string> skills, int skillsLevel) {
  // A choice still open is kept as it is, and the level isn't touched either.
  if (FighterHasPendingSkills(id))
    return Log::Warning("[WARNING] Duplicate fighter id: {0} in pending skills to select", id);
  pendingSkillsToSelect[id] = std::move(skills);
  // One level for all open choices: the latest one added sets it.
  pendingSkillsLevel = skillsLevel;
}

// Points into the map, so use it before the pending skills change. Null means there is no entry,
// which is not the same as an empty list.
const std::vector<std::string>* RosterRecords::GetPendingSkills(const std::string& id) const {
  auto found = pendingSkillsToSelect.find(id);
  return found == pendingSkillsToSelect.end() ? nullptr : &found->second;
}

namespace {
bool Has(const std::vector<int>& groups, int group) {
  return std::find(groups.begin(), groups.end(), group) != groups.end();
}
}  // namespace

bool RosterRecords::IsFighterUnlocked(int unlockGroup) const {
  return Has(unlockedFighters, unlockGroup) || Has(unlockedGladiatorsByInApp, unlockGroup);
}

void RosterRecords::RegisterNewFighterUnlocked(int unlockGroup) {
  if (!Has(unlockedFighters, unlockGroup)) unlockedFighters.push_back(unlockGroup);
}

// Enters the group in both lists: the first records the purchase, the second is the one that
// IsFighterUnlocked reads.
void RosterRecords::RegisterNewFighterUnlockedByInApp(int unlockGroup) {
  if (IsThisFigtherUnlockByInApp(unlockGroup)) return;
  unlockedFightersByInApp.push_back(unlockGroup);
  unlockedGladiatorsByInApp.push_back(unlockGroup);
}

// Opens the group without recording a purchase: IsFighterUnlocked says yes, while
// IsThisFigtherUnlockByInApp goes on as before.
void RosterRecords::AddToUnlockGroup(int unlockGroup) {
  if (!Has(unlockedGladiatorsByInApp, unlockGroup)) unlockedGladiatorsByInApp.push_back(unlockGroup);
}

bool RosterRecords::IsThisFigtherUnlockByInApp(int unlockGroup) const {
  return Has(unlockedFightersByInApp, unlockGroup);
}
