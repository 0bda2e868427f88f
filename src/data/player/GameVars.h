#pragma once
#include "engine/base/type.h"

// Variables of the game that the backend may change. Never saved.
struct GameVars {
  bool showSubscription = true;
  bool freeChestForGlobalLaunchPromotion = false;
  int fameClampLeagueEvent = 31000;  // of the top division
  bool winterTheme = false;
  DESCRIBED(GameVars)
};
