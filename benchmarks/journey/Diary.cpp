/*
 * Collects what happens during a played month in running sums and prints them, one line a day and
 * a full report at the end. Fights arrive through Add, absences through GoAway, and EndSitting
 * checks the player's state against limits that must hold and takes the errors out of the log.
 * WriteDay prints differences from its previous call and counts days without a new mission, so it
 * has to be called exactly once a day. What breaks a rule goes through Complain into the list that
 * decides whether the diary is clean.
 */
#include "Diary.h"

#include <iostream>

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "rules/city/CityManager.h"
#include "rules/city/levels/BuildingTaskProperty.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/map/MapPlan.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/gladiators/GladiatorCity.h"

using Veltrin::TaskManaging::TaskManager;

namespace {
constexpr double HOUR = 3600;
constexpr int WALL = 5;  // losses in a row

// What the player lacks most of, or what else it is.
std::string WhyHeadquartersWait() {
  // Names one reason, asking in this order: works already under way, a refused task, then
  // resources. "builders" stays if everything needed is held, as only the builder can then be what
  // he waits for.
  const Building* headquarters = nullptr;
  for (const Building* one : CityManager::Instance->entities.GetBuildings())
    if (one->isHeadQuarter) headquarters = one;
  if (!headquarters || headquarters->IsUpgradeActive()) return "its works";
  int level = headquarters->GetLevel();
  std::string refusal;
  if (!headquarters->GetBuildTaskProperty()->CanCreateTask(*headquarters, level, refusal)) return "city level";
  std::string reason = "builders";
  float leastShare = 1;
  for (auto& cost : headquarters->GetBuildTaskProperty()->levels[size_t(level)].resources)
    if (float share = float(Held(cost.type)) / float(cost.quantity); share < leastShare)
      leastShare = share, reason = EnumName(cost.type);
  return reason;
}

std::string Rounded(double number) { return Log::ToText(std::round(number * 10) / 10); }
}  // namespace

// Enters one fight into several tallies at once: by kind, by mission or challenge, and by shown
// power.
void Diary::Add(const Fight& fight) {
  auto add = [&](Tally& tally) { ++tally.fought, tally.won += fight.won, tally.seconds += fight.seconds; };
  add(kinds_[fight.kind]);
  if (fight.kind.starts_with("campaign")) add(missions_[fight.name]);
  if (fight.kind.starts_with("challenge")) add(challenges_[fight.name]);
  const char* ratio = fight.ratio < 0.9f   ? "weaker"
                      : fight.ratio < 1.1f ? "even"
                      : fight.ratio < 1.3f ? "stronger"
                                           : "far stronger";
  // The kind is cut at its first blank or comma, so "campaign HARD, led" with a ratio of 1.2 is
  // counted under "campaign, stronger".
  add(byRatio_[fight.kind.substr(0, fight.kind.find_first_of(" ,")) + ", " + ratio]);
  int& lost = lostInARow_[fight.name];
  // A win ends the row. Fights asks for this number through LostInARow to decide when a mission
  // counts as beaten back.
  lost = fight.won ? 0 : lost + 1;
  if (fight.kind.starts_with("campaign")) mostLost_ = std::max(mostLost_, lost);
  // Rewritten with each further loss from the fifth on, so the day moves along with the row.
  if (lost >= WALL && fight.kind.starts_with("campaign")) walls_[fight.name] = {lost, int(Day())};
}
int Diary::LostInARow(const std::string& name) const {
  // Looked up with find, because the index operator would insert a name that was merely asked
  // about.
  auto found = lostInARow_.find(name);
  return found == lostInARow_.end() ? 0 : found->second;
}
int Diary::CountFights() const {
  int sum = 0;
  for (auto& [kind, tally] : kinds_) sum += tally.fought;
  return sum;
}

void Diary::Complain(const std::string& what) {
  impossible_.push_back("day " + std::to_string(int(Day())) + PlayedGame::Now().Format(" HH:mm") + ": " + what);
}

// Judges the whole absence by the state at the time of the call, so it has to be called before the
// clock moves on.
void Diary::GoAway(double seconds) {
  away_ += seconds;
  double works = 0;
  for (auto& task : TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE))
    works = std::max(works, double(task->GetRemainingTime()));
  // The longest upgrade counts: 8 hours away with 3 hours of work left make 5 idle hours. Works
  // that outlast the absence give 0, not less.
  builderIdle_ += std::max(0.0, seconds - works);
  auto note = [&](const std::string& name, bool isFull) {
    if (isFull) full_[name] += seconds;
    double& stretch = fullAtAStretch_[name];
    // A stretch grows over successive absences and falls back to 0 at the first one that begins
    // with room left.
    stretch = isFull ? stretch + seconds : 0;
    longestFull_[name] = std::max(longestFull_[name], stretch);
  };
  for (ResourceTypes type : BASIC_RESOURCES)
    if (RoomFor(type) > 0) note(EnumName(type), Held(type) >= RoomFor(type));
  // The key joins level and reason, such as "6 builders", so that each level gets its own sums.
  headquartersWait_[std::to_string(CityTotals::GetHqLevel()) + " " + WhyHeadquartersWait()] += seconds;
  note("beds, with a statue waiting", HasStatueToOpen() && !GladiatorCity::Get().CanHireFighter().empty());
}

void Diary::EndSitting() {
  for (auto& [name, amount] : Mine().resources)
    if (amount < 0) Complain(name + " is " + std::to_string(amount));
  for (ResourceTypes type : BASIC_RESOURCES)
    if (Held(type) > RoomFor(type)) Complain(EnumName(type) + " lies beside its full store");
  int sleepers = 0;
  for (auto& one : Mine().fighters) {
    // Heroes need no bed and are left out of the comparison with the places below.
    sleepers += one->type != FighterTypes::HERO;
    // Written as a negated range, so that a health that is not a number is reported as well.
    if (!(one->normalizedHealth >= 0 && one->normalizedHealth <= 1) || one->power <= 0 || one->training < 0 ||
        one->training > FighterSettings::Get().maxTraining)
      Complain(one->name + " has impossible values");
  }
  if (sleepers > CityManager::Instance->gladiators.GetMaxGladiatorsAllowed()) Complain("somebody has no bed");
  mostWaiting_ = std::max(mostWaiting_, Mine().pendingRewards.size());
  // Keeps the first day on which a level was seen, since try_emplace leaves an existing entry
  // alone.
  headquarters_.try_emplace(CityTotals::GetHqLevel(), int(Day()));
  ReadLog();
}

void Diary::ReadLog() {
  // Take hands over the lines gathered in the log. Errors are counted by their first 120
  // characters, so messages that differ only further on fall together.
  for (auto& line : log_.Take())
    if (line.level == LogLevel::Error) ++faults_[line.text.substr(0, 120)];
}

void Diary::WriteDay(int day) {
  int won = 0, fought = CountFights(), victories = 0;
  for (auto& mission : MapPlan::Of(Mine().progress).missions) won += mission.stars > 0;
  for (auto& [kind, tally] : kinds_) victories += tally.won;
  // Counts the days since the number of won missions last rose; the longest such stand is kept for
  // the report.
  roadStood_ = won > missionsWon_ ? 0 : roadStood_ + 1;
  longestStand_ = std::max(longestStand_, roadStood_);
  missionsWon_ = won;
  if (day == 1) std::cout << "day HQ missions stars  team gladiators    gold  coins  fame season fights  won\n";
  // Both totals run since the beginning, so the day's share is what was added since the last call.
  // A day without fights prints 0 % instead of dividing by zero.
  int today = fought - foughtBefore_;
  printf("%3d %2d %8d %5d %5d %10d %7d %6d %5d %6d %6d %3.0f%%\n", day, CityTotals::GetHqLevel(), won,
         Mine().GetProgressValue(), Mine().GetBestFightersPower(false), int(Mine().fighters.size()),
         Held(ResourceTypes::GOLD), Held(ResourceTypes::HARD_COIN), CurrentGame::User()->GetFame(),
         SeasonPassManager::GetCurrentStageIndex() + 1, today, today ? 100.0 * (victories - wonBefore_) / today : 0.0);
  fflush(stdout);
  foughtBefore_ = fought, wonBefore_ = victories;
}

void Diary::Write(const char* title, const Tallies& all) {
  printf("\n%s\n", title);
  for (auto& [name, tally] : all)
    printf("  %-30s %4d fought %4.0f%% won %5.0f s\n", name.c_str(), tally.fought, 100.0 * tally.won / tally.fought,
           tally.seconds / tally.fought);
}
// Divides hours by the given number, which therefore also sets the unit: 24 turns hours into days,
// the length of the run gives hours a day, and 1 leaves plain hours.
void Diary::Write(const char* title, const std::map<std::string, double>& hours, int days) const {
  printf("\n%s:", title);
  for (auto& [name, seconds] : hours) printf("  %s %s", name.c_str(), Rounded(seconds / HOUR / days).c_str());
}

void Diary::WriteAll(int days) {
  printf("\nHeadquarters by day:");
  for (auto [level, day] : headquarters_) printf("  %d on %d", level, day);
  Write("Days that they wait at a level for", headquartersWait_, 24);
  printf("\nLongest time without a new mission: %.0f days\n", longestStand_);
  Write("Fights", kinds_);
  Write("By the power that is shown", byRatio_);
  Write("Challenges", challenges_);
  Write("Missions", missions_);
  printf("\nMost losses in a row on the road: %d\nLost %d times in a row or more:", mostLost_, WALL);
  for (auto& [name, wall] : walls_) printf("  %s: %d, until day %d", name.c_str(), wall.first, wall.second);
  printf("\n\nHard coins:");
  for (auto& [name, sum] : coins_) printf("  %s %d", name.c_str(), sum);
  printf("\nRecruits by rank:");
  for (auto [rank, count] : recruits_) printf("  %d: %d", rank, count);
  printf("\nThe builder is idle %.0f %% of the time away; presents without room, at most: %zu",
         100 * builderIdle_ / away_, mostWaiting_);
  Write("Hours a day with full stores", full_, days);
  Write("Most of them at a stretch", longestFull_, 1);
  Write("Hours a day without a fight, because", waits_, days);
  printf("\n\nImpossible: %zu\n", impossible_.size());
  for (auto& what : impossible_) printf("  %s\n", what.c_str());
  printf("Errors in the log: %zu\n", faults_.size());
  for (auto& [text, times] : faults_) printf("  %d times: %s\n", times, text.c_str());
  fflush(stdout);
}
