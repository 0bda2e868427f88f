/*
 * Chooses the missions that fill a season's slots. A draw picks a category by weight, then a
 * mission and difficulty among the candidates, and loosens its conditions when none is left. The
 * chosen one is recorded in the slot and counted in the season, and that count makes it rarer in
 * later draws. The system changes only the season it is handed, which lets the probability test
 * run on one of its own.
 */
#include "rules/season/SeasonPassMissionSystem.h"

#include <numeric>

#include "engine/base/log.h"
#include "engine/base/random.h"

namespace {
using System = SeasonPassMissionSystem;
using Category = SeasonPassMissionCategory;

// One mission in one difficulty; a mission with three usable difficulties enters the draw three
// times.
struct Candidate {
  System::Draw draw;
  float weight;
};

// The first at which the sum reaches the draw; -1 when nothing has any weight.
int GetChanceIndex(const std::vector<float>& weights) {
  float total = std::accumulate(weights.begin(), weights.end(), 0.0f);
  if (total <= 0) return -1;
  // With weights 1, 0 and 3 the total is 4: a draw of 0.5 gives index 0, one of 2.5 gives index 2.
  float drawn = Random::General().Value() * total, sum = 0;
  // Remembers the last entry with weight, so that there is still a result if rounding keeps the
  // sum just below the draw.
  int last = -1;
  for (int i = 0; i < int(weights.size()); ++i) {
    // Without this, a draw of exactly 0 would pick a leading entry that has no weight.
    if (weights[size_t(i)] <= 0) continue;
    last = i;
    if ((sum += weights[size_t(i)]) >= drawn) break;
  }
  return last;
}

bool IsOpen(const SeasonPassData& season, const SeasonPassMission& mission) {
  return std::any_of(season.m_selectedMissions.begin(), season.m_selectedMissions.end(),
                     [&](auto& slot) { return slot && slot->m_id == mission.m_uniqueId; });
}

int TimesAssigned(const SeasonPassData& season, const SeasonPassMission& mission) {
  auto found = season.m_missionSelectionCounters.find(mission.m_uniqueId);
  return found == season.m_missionSelectionCounters.end() ? 0 : found->second;
}

// The more often a mission was open, compared with the others, the less it weighs.
std::vector<Candidate> Candidates(const SeasonPassData& season, Category category, std::optional<int> userLevel) {
  // Category None stands for all categories, and no user level means that level bounds are
  // ignored.
  std::vector<Candidate> found;
  int assigned = 0;
  for (auto& mission : SeasonPassMission::GetAll()) {
    if ((category != Category::None && mission->m_category != category) || IsOpen(season, *mission)) continue;
    // Counted once per mission, not per difficulty.
    assigned += TimesAssigned(season, *mission);
    for (int d = 0; d < mission->GetDifficultyCount(); ++d)
      if (mission->IsDifficultyEnabled(d) && (!userLevel || mission->CanBeUsed(*userLevel, d)))
        found.push_back({{mission.get(), d}, mission->m_weights[size_t(d)]});
  }
  // Needs the finished sum, hence a second loop. If one mission was assigned 3 times and another
  // never, the sum is 3 and the factors are 1 and 4. The added 1 keeps a lone candidate from
  // dropping to zero.
  for (Candidate& one : found) one.weight *= float(assigned + 1 - TimesAssigned(season, *one.draw.mission));
  return found;
}

System::Draw DrawFrom(const std::vector<Candidate>& candidates) {
  std::vector<float> weights;
  for (const Candidate& one : candidates) weights.push_back(one.weight);
  int index = GetChanceIndex(weights);
  return index < 0 ? System::Draw() : candidates[size_t(index)].draw;
}
}  // namespace

// When no category has any weight the answer is None, which Candidates takes as no filter.
Category System::GetRandomCategory() const {
  std::vector<Category> categories;
  std::vector<float> weights;
  for (auto [category, weight] : weights_) categories.push_back(category), weights.push_back(weight);
  int index = GetChanceIndex(weights);
  return index < 0 ? Category::None : categories[size_t(index)];
}

// Tries the drawn category first, then all categories within the level bounds, and at last any
// mission of the table. Only an empty table gives a draw without a mission.
System::Draw System::GetRandomMission(const SeasonPassData& season, int userLevel) const {
  Category category = GetRandomCategory();
  if (Draw draw = DrawFrom(Candidates(season, category, userLevel)); draw.mission) return draw;
  Log::Warning("[WARNING] No missions found with user level: {0} and category: {1}. Try again without category.",
               userLevel, EnumName(category));
  if (Draw draw = DrawFrom(Candidates(season, Category::None, userLevel)); draw.mission) return draw;
  Log::Error("[ERROR] No missions found with user level: {0} and category: {1}. A random one will be selected",
             userLevel, EnumName(Category::None));
  const auto& all = SeasonPassMission::GetAll();  // one that is open already may come, too
  if (all.empty()) return {};
  Random& chance = Random::General();
  const SeasonPassMission& any = *all[size_t(chance.Range(0, int(all.size())))];
  return {&any, chance.Range(0, any.GetDifficultyCount())};
}

void System::Initialize(SeasonPassData& season, int userLevel) const {
  for (int slot = 0; slot < ACTIVE_MISSIONS; ++slot) {
    auto& slots = season.m_selectedMissions;
    // A slot is kept, with its progress, as long as its mission is still in the table. One that is
    // absent, empty or holds an unknown id gets a new mission. The size is read anew each time,
    // since an assignment may change the list.
    bool isKnown =
        slot < int(slots.size()) && slots[size_t(slot)] && SeasonPassMission::Find(slots[size_t(slot)]->m_id);
    if (!isKnown) AssignNewRandomMissionToSlot(season, slot, userLevel);
  }
}

void System::AssignNewRandomMissionToSlot(SeasonPassData& season, int slot, int userLevel) const {
  // The old mission is still in its slot during the draw, so Candidates leaves it out. Without a
  // drawn mission the slot stays as it is.
  if (Draw draw = GetRandomMission(season, userLevel); draw.mission)
    AssignMissionToSlot(season, slot, *draw.mission, draw.difficulty);
}

bool System::AssignMissionToSlot(SeasonPassData& season, int slot, const SeasonPassMission& mission, int difficulty) {
  // Tested before anything is written, so a refusal leaves both slot and counter unchanged.
  if (!mission.IsDifficultyEnabled(difficulty)) {
    Log::Error("[ERROR] Can't assign mission: {0} to slot: {1} because the difficulty: {2} isn't enabled",
               mission.m_uniqueId, slot, difficulty);
    return false;
  }
  SeasonPassMissionData record;
  record.m_id = mission.m_uniqueId;
  record.m_difficulty = difficulty;
  // A mission not counted before starts from 0, so its first assignment is number 1. Candidates
  // weighs by this same counter.
  record.m_timesAssigned = ++season.m_missionSelectionCounters[mission.m_uniqueId];
  season.AssignMission(record, slot);
  return true;
}

std::vector<std::string> System::TestMissionProbabilities(int rolls, bool useRestrictions, int playerLevel) const {
  // The draws raise this season's counters but fill no slots, so repeats get rarer while no
  // mission is ever excluded as open.
  SeasonPassData season;  // in which nothing is open
  std::map<Category, int> categories;
  std::map<std::pair<std::string, int>, int> missions;
  for (int i = 0; i < rolls; ++i) {
    Draw draw = useRestrictions ? GetRandomMission(season, playerLevel)
                                : DrawFrom(Candidates(season, Category::None, std::nullopt));
    if (!draw.mission) break;
    ++season.m_missionSelectionCounters[draw.mission->m_uniqueId];
    ++categories[draw.mission->m_category];
    ++missions[{draw.mission->m_uniqueId, draw.difficulty}];
  }
  // Rounded to whole percents of the rolls asked for: 25 of 200 gives 13. The lower bound of 1
  // avoids dividing by zero.
  auto share = [rolls](int count) { return std::to_string(std::lround(100.0 * count / std::max(1, rolls))); };
  std::vector<std::string> lines;
  for (auto [category, count] : categories) {
    auto weight = weights_.find(category);
    lines.push_back(Log::Fill("Category: {0}:{1} Count: {2} {3}%",
                              {EnumName(category), Log::ToText(weight == weights_.end() ? 0 : weight->second),
                               std::to_string(count), share(count)}));
  }
  for (auto& [key, count] : missions) {
    // The ids come from missions just drawn from the table, so Find is used without a test.
    float weight = SeasonPassMission::Find(key.first)->m_weights[size_t(key.second)];
    lines.push_back(
        Log::Fill("Mission: {0} Difficulty: {1} W:{2} Count: {3} {4}%",
                  {key.first, std::to_string(key.second), Log::ToText(weight), std::to_string(count), share(count)}));
  }
  // The line goes in as a value, not as the pattern, so nothing in it is read as a placeholder.
  for (const std::string& line : lines) Log::Info("{0}", line);
  return lines;
}
