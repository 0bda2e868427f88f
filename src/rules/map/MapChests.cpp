/*
 * Keeps the two kinds of map chests in the saved campaign. Those with hard coins are a list of ids
 * that Renew fills up after some hours and an opening shortens. A mission's chest has no entry
 * while it stands: it is there until the progress of its path knows it as claimed. Either way an
 * opening first marks the chest as taken, then hands out the reward and asks for one save.
 */
#include "rules/map/MapChests.h"

#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/random.h"
#include "rules/map/MapPlan.h"
#include "rules/map/MapSettings.h"
#include "rules/rewards/RewardsManager.h"

using MapProgressRules::CampaignOf;

namespace {
constexpr const char* HARD_COIN_CHESTS = "LootTables/Fixed/FixedLootTable_Chests";

std::vector<std::string> AllPlaces(const GameData& game) {
  std::vector<std::string> all;
  for (const MissionPath* path : MapPlan::Of(game.progress).open)
    for (const std::string& place : path->Places("chest")) all.push_back(path->Id() + "-" + place);
  return all;
}
}  // namespace

MapChests::Place MapChests::PlaceOf(const std::string& chestId) {
  size_t dash = chestId.find('-');
  // The first dash divides, so a place may have dashes but a path's id may not: "a-b-c" is path
  // "a" and place "b-c". Without a dash both parts are empty.
  return dash == std::string::npos ? Place{} : Place{chestId.substr(0, dash), chestId.substr(dash + 1)};
}

void MapChests::Renew(GameData& game, DateTime now) {
  auto& campaign = CampaignOf(game.progress);
  std::vector<std::string>& standing = campaign.chestsPositions;
  std::vector<std::string> free = AllPlaces(game);
  // What is kept though its place is gone takes nobody's chest away.
  size_t seen = std::erase_if(
      free, [&](auto& place) { return std::find(standing.begin(), standing.end(), place) != standing.end(); });
  const MapSettings& settings = MapSettings::Get();
  if (free.empty() || (now - campaign.lastPicked).TotalHours() <= settings.hoursToRespawnChests) return;
  size_t wanted = size_t(MapSettings::ByPaths(settings.chestCount, campaign.pathProgress.size()));
  for (; seen < wanted && !free.empty(); ++seen) {
    size_t drawn = size_t(Random::General().Range(0, int(free.size())));
    standing.push_back(free[drawn]);
    // A drawn place leaves the list, or it could get two chests in one round.
    free.erase(free.begin() + long(drawn));
  }
  campaign.chestsToPick = int(seen);
  // The hours count from here, even if no chest had to be added, and not from the opening of a
  // chest.
  campaign.lastPicked = now;
}

bool MapChests::ApplyRewardForRanomMapChests(GameData& game, const std::string& chestId, Object* chest) {
  auto& campaign = CampaignOf(game.progress);
  // An id that is no longer in the list gives nothing, so a repeated opening is not paid twice.
  if (std::erase(campaign.chestsPositions, chestId) == 0) return false;
  campaign.chestsToPick = std::max(0, campaign.chestsToPick - 1);
  RandomReward table;
  table.table = AssetRef<DataAsset>(std::string(HARD_COIN_CHESTS));
  RewardsRegistry found;
  if (auto drawn = table.GetReward(0)) found.RegisterReward(drawn->reward);
  RewardsManager::Give(found, "WorldMap", true, chest);
  SaveSoon("Map Chest Opened");
  return true;
}

bool MapChests::CanInstantiateChest(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest) {
  auto& paths = CampaignOf(game.progress).pathProgress;
  auto found = paths.find(path.Id());
  // A path without any progress yet has no claimed chests.
  return found == paths.end() || !found->second.IsChestClaimed(chest.mission);
}

bool MapChests::CanOpen(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest) {
  auto* result = game.progress.GetCampaignResult(MapPlan::DEFAULT_CAMPAIGN_ID, path.Id(), chest.mission);
  return result && result->stars > 0 && CanInstantiateChest(game, path, chest);
}

MapChests::Bundle MapChests::Claim(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest) {
  if (!CanOpen(game, path, chest)) return nullptr;
  CampaignOf(game.progress).ClaimChest(path.Id(), chest.mission);
  auto rewards = std::make_shared<RewardsRegistry>();
  rewards->RegisterFixedRewardsHelper(chest.fixedRewards.array);
  rewards->RegisterRandomRewardsHelper(chest.randomRewards, 0);
  // The rewards are pending before the save is asked for; the bundle returned is the same one, for
  // showing.
  rewards->StoreInPendingRewards(true);
  SaveSoon("Mission Chest Opened");
  return rewards;
}
