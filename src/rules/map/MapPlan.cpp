/*
 * Works out from the saved progress what stands on the map, and makes the changes that a visit
 * needs in that progress. MapPlan::Of only reads; the rules write into the save, so a plan made
 * before them may no longer fit and has to be built again. A path is open when it and all paths
 * before it have a record in the save, whatever the caravan's level is now. UnlockNewPath is what
 * turns the caravan's level into such records, so it belongs before the rules that build a plan.
 */
#include "rules/map/MapPlan.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/matches/definitions/CampaignMatch.h"

namespace {
using Progress = GameProgress::CampaignProgress;
using PathProgress = Progress::PathProgress;

const PathProgress* FindPath(const Progress* campaign, const MissionPath& path) {
  if (!campaign) return nullptr;
  auto found = campaign->pathProgress.find(path.Id());
  return found == campaign->pathProgress.end() ? nullptr : &found->second;
}

const Progress* FindCampaign(const GameProgress& progress) {
  auto found = progress.campaignProgress.find(MapPlan::DEFAULT_CAMPAIGN_ID);
  return found == progress.campaignProgress.end() ? nullptr : &found->second;
}
}  // namespace

// Missions of all open paths go into one list, so the next one may lie on another path than the
// last that was played. It follows the last played mission and is not the first gap: with 0 and 2
// of five played, next is 3 and mission 1 stays unavailable. When the end of the list is played,
// plan.next stays -1.
MapPlan MapPlan::Of(const GameProgress& progress) {
  MapPlan plan;
  size_t next = 0;  // after the last that was played
  const Progress* campaign = FindCampaign(progress);
  for (const MissionPath* path : MissionPath::All()) {
    const PathProgress* record = FindPath(campaign, *path);
    if (!record) {
      // The first path without a record ends the walk, even if a later path has one.
      plan.locked = path;
      break;
    }
    plan.open.push_back(path);
    const auto& matches = path->Missions();
    for (size_t i = 0; i < matches.size(); ++i) {
      Mission mission{matches[i], path, "mission " + std::to_string(i)};
      auto result = record->missionsData.find(mission.match->name);
      mission.isPlayed = result != record->missionsData.end();
      if (mission.isPlayed) mission.stars = result->second.stars;
      mission.isBoss = i + 1 == matches.size();
      mission.isAvailable = mission.isPlayed;
      plan.missions.push_back(std::move(mission));
      if (plan.missions.back().isPlayed) next = plan.missions.size();
    }
  }
  if (next < plan.missions.size()) {
    plan.next = int(next);
    plan.missions[next].isAvailable = true;
  }
  return plan;
}

const MapPlan::Mission* MapPlan::LastPlayed() const {
  auto found = std::find_if(missions.rbegin(), missions.rend(), [](auto& mission) { return mission.isPlayed; });
  return found == missions.rend() ? nullptr : &*found;
}

const MapPlan::Mission* MapPlan::Find(const std::string& mission) const {
  auto found = std::find_if(missions.begin(), missions.end(), [&](auto& m) { return m.match->name == mission; });
  return found == missions.end() ? nullptr : &*found;
}

const MapPlan::Mission* MapPlan::Boss() const {
  // A boss that was played without earning a star still counts as not won.
  auto found = std::find_if(missions.begin(), missions.end(), [](auto& m) { return m.isBoss && m.stars == 0; });
  return found == missions.end() ? nullptr : &*found;
}

Progress& MapProgressRules::CampaignOf(GameProgress& progress) {
  return progress.campaignProgress[MapPlan::DEFAULT_CAMPAIGN_ID];
}

int MapProgressRules::CaravanLevel(const GameData& game) {
  auto levels = game.GetBuildingLevels("Caravan");
  return levels.empty() ? 0 : std::max(0, levels.front());
}

std::vector<const MissionPath*> MapProgressRules::UnlockNewPath(GameData& game) {
  Progress& campaign = CampaignOf(game.progress);
  int caravan = CaravanLevel(game);
  std::vector<const MissionPath*> opened;
  for (const MissionPath* path : MissionPath::All()) {
    const bool isReached = path->availableAtCaravanDistance <= caravan;
    // The first path is compared last, so that it is still unlocked and merely left out of the
    // answer.
    if (isReached && campaign.UnlockPathIfNeeded(path->Id()) && path != MissionPath::All().front())
      opened.push_back(path);
  }
  return opened;
}

void MapProgressRules::RepairGaps(GameProgress& progress) {
  MapPlan plan = MapPlan::Of(progress);
  // No next mission means that the last one of the list is played, or that the list is empty. With
  // 0 and 2 of three played, mission 1 gets its result here; with only 0 played, nothing is
  // touched.
  if (plan.Next()) return;
  for (const MapPlan::Mission& mission : plan.missions) {
    if (mission.isPlayed) continue;
    Log::Info("FIXING MISSION: {0} in path : {1}", mission.match->name, mission.path->Id());
    progress.CreateOrGetCampaignResult(MapPlan::DEFAULT_CAMPAIGN_ID, mission.path->Id(), mission.match->name);
  }
}

// Where the open road has no next mission, the first one of the locked path is noted, although it
// can't be played yet.
void MapProgressRules::NoteNextMission(GameData& game) {
  MapPlan plan = MapPlan::Of(game.progress);
  if (const MapPlan::Mission* next = plan.Next())
    game.lastAvailableStoryMission = next->match->name;
  else if (plan.locked)
    game.lastAvailableStoryMission = plan.locked->Missions().empty() ? "" : plan.locked->Missions().front()->name;
  else {
    game.lastAvailableStoryMission.clear();
    Log::Warning("[WARNING] No more missions available");
  }
}

// Both indices count from 0 and are cut to what exists: path 1 with mission 2 wins all of path 0
// and missions 0 to 2 of path 1. The caravan's level and the stars are only ever raised, so better
// results stay.
bool MapProgressRules::UnlockPaths(GameData& game, size_t pathIndex, size_t missionIndex) {
  auto caravans = game.GetBuildingsByName("Caravan");
  if (caravans.empty()) {
    Log::Error("You need the caravan built in the city");
    return false;
  }
  const auto& paths = MissionPath::All();
  pathIndex = std::min(pathIndex, paths.size() - 1);
  int& caravan = caravans.front()->level;
  caravan = std::max(caravan, paths[pathIndex]->availableAtCaravanDistance);
  Progress& campaign = CampaignOf(game.progress);
  for (size_t i = 0; i <= pathIndex; ++i) {
    campaign.UnlockPathIfNeeded(paths[i]->Id());
    const auto& missions = paths[i]->Missions();
    size_t count = i < pathIndex ? missions.size() : std::min(missionIndex + 1, missions.size());
    for (size_t j = 0; j < count; ++j) {
      int& stars = campaign.pathProgress[paths[i]->Id()].missionsData[missions[j]->name].stars;
      stars = std::max(stars, 1);
    }
  }
  return true;
}
