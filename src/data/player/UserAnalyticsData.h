#pragma once
#include "engine/base/date.h"

// Dates and marks with which the analytics tracker fills its events.
struct UserAnalyticsData {
  OrderedMap<std::string, DateTime> fightersLevelUpDate;  // hiring or last level-up, by gladiator
  DateTime levelUpTime = DeviceClock::UtcNow();
  OrderedMap<std::string, DateTime> tutorialStepDate;
  bool firstActionAfterTutorial = false;
  bool recentPurchase = false;
  int numCombats = 0;
  bool FirstPurchaseDate = false;
  std::string LatestBoughtProductId;

  void RegisterFighterLevelUpDate(const std::string& fighterId) {
    fightersLevelUpDate[fighterId] = DeviceClock::UtcNow();
  }
  bool ConsumeFirstActionAfterTutorial() { return std::exchange(firstActionAfterTutorial, false); }
  bool ConsumeRecentPurchase() { return std::exchange(recentPurchase, false); }
  DESCRIBED(UserAnalyticsData)
};
