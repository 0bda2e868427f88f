/*
 * Loads the map's settings, with the defaults of the class where the asset is missing, and reads
 * its lists by the number of open paths.
 */
#include "rules/map/MapSettings.h"

DESCRIBE(MapSettings) {
  type.Base<DataAsset>();
  FIELDS(scenery, hoursToGenerateRandomMissions, normalChallengesToUnlockHard, hardChallengesToUnlockEpic,
         secondsToOutdateHardChallenges, secondsToOutdateEpicChallenges, randomMissionCount, possibleMatchesCollection,
         hoursToRespawnChests, chestCount);
}

const MapSettings& MapSettings::Get() {
  static const MapSettings plain;
  const MapSettings* settings = Assets::Load<MapSettings>("Map/Settings");
  return settings ? *settings : plain;
}

// With {0, 2, 3}, one open path gives 2 and seven give 3; an empty list gives 0.
int MapSettings::ByPaths(const std::vector<int>& list, size_t openPaths) {
  return list.empty() ? 0 : list[std::min(openPaths, list.size() - 1)];
}
