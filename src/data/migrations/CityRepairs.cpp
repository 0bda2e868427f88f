#include "data/migrations/CityRepairs.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "engine/base/log.h"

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

void CityRepairs::ChangeFameAfterClansUpdate() {
  auto league = rules_.NewLeague();
  if (league.empty()) return;
  int top = int(league.size()) - 1, before = user_.fame;
  if (user_.division == top) {
    int clamp = CurrentGame::gameVars ? CurrentGame::gameVars->fameClampLeagueEvent : GameVars().fameClampLeagueEvent;
    user_.OverrideFame(std::min(before, clamp));
  } else {
    int index = std::clamp(user_.division, 0, top);
    auto [fall, ascend] = league[size_t(index)];
    int least = index > 0 ? fall + 1 : 0;  // on the limit itself he would fall
    user_.OverrideFame(std::clamp(before, least, std::max(least, ascend - 1)));
  }
  Log::Info("Changing user fame. Current division: {0} Fame from: {1} to {2}", user_.division, before, user_.fame);
}

void CityRepairs::DeleteOldSculptures() {
  std::vector<std::string> done;
  for (auto& [taskId, task] : game_.taskSaveGame.activeTasks) {
    if (task->type != TaskTypes::UPGRADE) continue;
    auto statue = game_.GetBuilding(task->targetId);
    if (!statue || statue->originalPrefab.find("SculptorStatue") == std::string::npos) continue;
    if (!rules_.GiveBackOrbCost(*statue)) continue;
    game_.RemoveBuilding(task->targetId);
    done.push_back(taskId);
  }
  for (const std::string& taskId : done) game_.taskSaveGame.RemoveActiveTask(taskId);
  if (!done.empty()) FixBonuses();
}
