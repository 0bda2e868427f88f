#pragma once
#include "rules/matches/definitions/ChallengeMatch.h"

// What a designer sets for the whole map: "Map/Settings". Lists by open paths start with none.
class MapSettings : public DataAsset {
 public:
  std::string scenery = "world";          // the land, with the places of all paths
  int hoursToGenerateRandomMissions = 3;  // between two lots of normal challenges
  int normalChallengesToUnlockHard = 3;
  int hardChallengesToUnlockEpic = 4;
  int secondsToOutdateHardChallenges = 86400;
  int secondsToOutdateEpicChallenges = 172800;
  std::vector<int> randomMissionCount;  // normal challenges that are wanted on the map, by open paths
  std::vector<RandomMatchesCollection> possibleMatchesCollection;  // the challenges
  int hoursToRespawnChests = 8;
  std::vector<int> chestCount;  // chests with hard coins, by open paths
  DESCRIBED_CLASS(MapSettings)

  static const MapSettings& Get();
  // The last entry counts for all after it.
  static int ByPaths(const std::vector<int>& list, size_t openPaths);
};
