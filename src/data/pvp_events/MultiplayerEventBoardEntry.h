#pragma once
#include "engine/base/type.h"

// One entry of the server's board of events: a template, and what is other than there.
struct MultiplayerEventBoardEntry {
  std::string id;
  std::string previewDate, startDate, endDate;
  std::string eventType;  // the template
  std::string password;
  std::string gpsCoordinates;
  int gpsRadius = 0;
  std::string titleKey, descriptionKey;
  std::string startTableId, fixedRewardsTableId;
  std::string eventNameForMatchmaking, eventNameForScores, eventNameForLocalScores;
  float healthLostMultiplier = 1, fameMultiplier = 1, expMultiplier = 1;
  std::string posterUrl;
  int combatsLimit = 0;
  float shieldMultiplier = 1;
  float secondsToAttackSamePlayer = 0;
  bool ignoreOnlinePlayersForMatchmaking = true;
  DESCRIBED(MultiplayerEventBoardEntry)
};
