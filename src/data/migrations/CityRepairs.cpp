/*
 * Repairs a player's save so that its totals and references fit its buildings again. The city
 * level is worked out anew from the buildings' experience, bonuses of buildings that are gone are
 * dropped, fame is carried over to the new league's bounds, and sculptor statues under upgrade are
 * given back. Everything is changed in place in the game and the user, with the numbers taken from
 * the rules. Removing statues runs the bonus repair by itself.
 */
#include "data/migrations/CityRepairs.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "engine/base/log.h"

// Adds up the gains of the levels reached. With gains of 10, 20 and 30, level 2 gives 30, and
// level 5 gives 60 after a warning. A building the rules do not know gives no value, which is not
// the same as 0.
std::optional<int> CityRepairs::XpOf(const BuildingData& building) {
  auto gains = rules_.GetXpGains(building);
  if (!gains) return std::nullopt;
  if (building.level > int(gains->size()))
    Log::Warning("{0} has more levels than it should. Current stored lvl {1}", building.ToString(), building.level);
  int xp = 0;
  for (int level = 0; level < std::min(building.level, int(gains->size())); ++level) xp += (*gains)[level];
  Log::Info("{0}  LVL: {1} XP: {2}", building.originalPrefab, building.level, xp);
  return xp;
}

void CityRepairs::UpdateCityLevelByCurrentBuildingXP() {
  Log::Info("[START] Fixing City level And XP. Current Level: {0} Current XP: {1}", user_.lvl, user_.xp);
  int xp = 0;
  // An empty city rightly comes to 0 experience. When there are buildings but the rules know none,
  // that 0 would say nothing about the city, so its level is kept. One known building is enough to
  // go on.
  bool isKnown = game_.buildings.empty();
  for (auto& [id, building] : game_.buildings)
    if (auto gained = XpOf(*building)) {
      xp += *gained;
      isKnown = true;
    }
  if (!isKnown) return Log::Warning("[WARNING] No building of the city is known: it keeps its level");
  user_.OverrideXp(xp);
  user_.OverrideLevel(rules_.GetCityLevel(xp));
  Log::Info("[END] City level And XP Fixed. Current Level: {0} Current XP: {1}", user_.lvl, user_.xp);
}

// Buildings are listed under their ids, but older saves may have another key.
bool CityRepairs::HasBuilding(const std::string& id) const {
  return game_.buildings.contains(id) || std::any_of(game_.buildings.begin(), game_.buildings.end(),
                                                     [&](const auto& entry) { return entry.second->id == id; });
}

// Builds a new map instead of erasing from the old one, so a bonus type that loses all its ids
// disappears as well. The warning names the type unless the caller passes something else to name.
void CityRepairs::FixGroup(BonusData::Group& group, const char* warning, const std::string& about) {
  OrderedMap<BonusTypes, std::vector<std::string>> kept;
  for (auto& [type, ids] : group.bonuses)
    for (const std::string& id : ids)
      if (HasBuilding(id))
        kept[type].push_back(id);
      else
        Log::Warning(warning, about.empty() ? EnumName(type) : about, id);
  group.bonuses = std::move(kept);
}

// Statues are referred to by building id in three places: the list of single bonuses, the global
// group and the group of each building. All three are gone through.
void CityRepairs::FixBonuses() {
  std::erase_if(game_.sculptorStatuesBonuses, [&](const auto& bonus) {
    bool isGone = !HasBuilding(bonus->buildingId);
    if (isGone)
      Log::Warning("[WARNING] Removing bonus: {0} because the building: {1} doesn't exist", bonus->ToString(),
                   bonus->buildingId);
    return isGone;
  });
  FixGroup(game_.globalStatueBonuses,
           "[WARNING] Removing GLOBAL bonus entry: {0} because the building: {1} doesn't exist", "");
  for (auto& [id, building] : game_.buildings)
    FixGroup(building->statuesBonuses, "[WARNING] Clearing statue id from bonus in building: {0}", id);
}

// Keeps the player's relative place within the division. If its bounds go from 100 and 200 to 300
// and 500, a fame of 150 is halfway and becomes 400.
void CityRepairs::ChangeFameAfterClansUpdate() {
  auto was = rules_.OldLeague(), is = rules_.NewLeague();
  if (is.empty()) return;
  int top = int(is.size()) - 1, before = user_.fame;
  // The last division is not scaled, its fame is only capped: with a clamp of 5000, 6200 becomes
  // 5000 and 4000 stays. The default clamp serves when the game variables are not loaded.
  if (user_.division == top) {
    int clamp = CurrentGame::gameVars ? CurrentGame::gameVars->fameClampLeagueEvent : GameVars().fameClampLeagueEvent;
    Log::Info("User Fame is at max. Clamp to max value. From: {0} To: {1}", before, clamp);
    return user_.OverrideFame(std::min(before, clamp));
  }
  auto in = [&](const std::vector<MigrationRules::Division>& league) {
    // A division number outside the league is moved to its nearest end, as the two leagues may
    // differ in length.
    return league[size_t(std::clamp(user_.division, 0, int(league.size()) - 1))];
  };
  // Stays 0 without an old league or when the old bounds leave no width to divide by; the player
  // then starts at the lower bound of the new division.
  float progress = 0;
  if (!was.empty())
    if (auto [fall, ascend] = in(was); ascend > fall)
      progress = std::clamp(float(before - fall) / float(ascend - fall), 0.0f, 1.0f);
  auto [fall, ascend] = in(is);
  user_.OverrideFame(std::max(0, int(float(fall) + float(ascend - fall) * progress)));
  Log::Info("Changing user fame. Current division: {0} Progress: {1} Fame from: {2} to {3}", user_.division, progress,
            before, user_.fame);
}

void CityRepairs::DeleteOldSculptures() {
  std::vector<std::string> done;
  for (auto& [taskId, task] : game_.taskSaveGame.activeTasks) {
    if (task->type != TaskTypes::UPGRADE) continue;
    auto statue = game_.GetBuilding(task->targetId);
    if (!statue || statue->originalPrefab.find("SculptorStatue") == std::string::npos) continue;
    // The cost comes back before anything is removed. If that fails, the statue and its task both
    // stay.
    if (!rules_.GiveBackOrbCost(*statue)) continue;
    game_.RemoveBuilding(task->targetId);
    done.push_back(taskId);
  }
  // Tasks are removed after the loop, since taking them out of the map while it is gone through
  // could break the iteration.
  for (const std::string& taskId : done) game_.taskSaveGame.RemoveActiveTask(taskId);
  // Bonuses may still name the statues just removed.
  if (!done.empty()) FixBonuses();
}
