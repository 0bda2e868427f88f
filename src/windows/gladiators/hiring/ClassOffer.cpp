/*
 * Opens a group once the city's HQ level reaches the group's own or an in-app unlock covers it,
 * though comingSoon outranks both.
 */
#include "windows/gladiators/hiring/ClassOffer.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"

ClassOffer ClassOffer::Of(const FighterTypeUnlockSO::Group& group) {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  int hqLevel = CurrentGame::gameData ? CurrentGame::City().GetHqLevel() : 0;
  // With no game loaded, level 0 is raised to 1, so a group asking for level 1 is open.
  bool isOpen = std::max(1, hqLevel) >= group.hqLevel || table.IsUnlockByInApp(group.unlockGroup);
  return {group.comingSoon ? State::ComingSoon : isOpen ? State::Unlocked : State::Locked, group.hqLevel};
}
