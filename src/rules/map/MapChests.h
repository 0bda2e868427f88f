#pragma once
#include "rules/map/MissionPath.h"
#include "rules/rewards/RewardsRegistry.h"

struct GameData;
class Object;

// The chests beside the roads: some belong to a mission and open once it is won, others come back after hours.
class MapChests {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;

  // Those that come back, "path-place" in the saved game: at most as many as the open paths ask for.
  static void Renew(GameData& game, DateTime now);
  struct Place {
    std::string pathId, place;
  };
  static Place PlaceOf(const std::string& chestId);
  // Takes it off the map and gives what was in it, in one save; false when it has been opened before.
  static bool ApplyRewardForRanomMapChests(GameData& game, const std::string& chestId, Object* chest);

  static bool CanInstantiateChest(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest);
  static bool CanOpen(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest);
  // What is in it waits among the pending rewards from then on, in the save that knows it as claimed.
  static Bundle Claim(GameData& game, const MissionPath& path, const MissionPath::MissionChest& chest);
};
