/*
 * Keeps the campaign's unlocked paths, with the chests claimed on each, and the random matches
 * placed on the map. A path has to be unlocked before a chest can be claimed on it. Matches lie in
 * one list for all paths and are found by place and difficulty or by id.
 */
#include "data/world_map/GameProgress.h"
#include "engine/base/log.h"

using CampaignProgress = GameProgress::CampaignProgress;
using PathProgress = CampaignProgress::PathProgress;

DESCRIBE(PathProgress) {
  type.Name("GameProgress.CampaignProgress.PathProgress");
  FIELDS(missionsData, claimedMissionChests);
}

DESCRIBE(CampaignProgress) {
  type.Name("GameProgress.CampaignProgress");
  FIELDS(pathProgress, chestsToPick, chestsPositions, lastPicked, randonMatchs, generateRandomMatchsDate);
}

bool PathProgress::IsChestClaimed(const std::string& id) const {
  return std::find(claimedMissionChests.begin(), claimedMissionChests.end(), id) != claimedMissionChests.end();
}

// Leads into the stored map itself, so changes made through it belong to the record. Null for a
// locked path, which callers have to check.
PathProgress* CampaignProgress::GetPathProgress(const std::string& pathId) {
  auto found = pathProgress.find(pathId);
  if (found != pathProgress.end()) return &found->second;
  Log::Error("[ERROR] Path: {0} not available. Unlock path first before using it", pathId);
  return nullptr;
}

bool CampaignProgress::UnlockPathIfNeeded(const std::string& pathId) {
  if (pathProgress.contains(pathId)) return false;
  // Indexing alone adds an empty progress. The check before it lets true mean that the path is
  // new.
  pathProgress[pathId];
  return true;
}

void CampaignProgress::ClaimChest(const std::string& pathId, const std::string& chestId) {
  // On a locked path nothing is claimed; GetPathProgress has logged it.
  if (PathProgress* path = GetPathProgress(pathId)) path->ClaimChest(chestId);
}

int CampaignProgress::GetRandomMatchsCount(MatchDifficulties difficulty) const {
  return int(std::count_if(randonMatchs.begin(), randonMatchs.end(),
                           [&](const RandomMatch& match) { return match->difficulty == difficulty; }));
}

void CampaignProgress::SaveNewRandomMatch(RandomMatch match, const std::string& pathId, const std::string& placeName) {
  // The list has no key for the place, so the match itself has to carry it. Nothing looks for
  // duplicates: a match saved twice is counted twice.
  match->pathTransformId = pathId;
  match->cityTransformId = placeName;
  randonMatchs.push_back(std::move(match));
}

CampaignProgress::RandomMatch CampaignProgress::SearchExistingRandomMatch(const std::string& pathId,
                                                                          const std::string& placeName,
                                                                          MatchDifficulties difficulty) const {
  // The earliest saved match wins. Finding none is an ordinary answer here and isn't logged,
  // unlike in the search by id, where the caller expects the match to exist.
  for (const RandomMatch& match : randonMatchs)
    if (match->MatchWithPath(pathId, placeName, difficulty)) return match;
  return nullptr;
}

CampaignProgress::RandomMatch CampaignProgress::SearchExistingRandomMatch(const std::string& id) const {
  for (const RandomMatch& match : randonMatchs)
    if (match->id == id) return match;
  Log::Error("[ERROR] Random Match {0} not found.", id);
  return nullptr;
}

void CampaignProgress::RemoveRandomMatch(const std::string& id) {
  // Removes every match with this id; an unknown id changes nothing.
  std::erase_if(randonMatchs, [&](const RandomMatch& match) { return match->id == id; });
}
