#include "windows/gladiators/hiring/ClassOffer.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

ClassOffer ClassOffer::Of(const FighterTypeUnlockSO::Group& group) {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  int hqLevel = CurrentGame::gameData ? CurrentGame::gameData->GetHqLevel() : 0;
  bool isOpen = std::max(1, hqLevel) >= group.hqLevel || table.IsUnlockByInApp(group.unlockGroup);
  return {group.comingSoon ? State::ComingSoon : isOpen ? State::Unlocked : State::Locked, group.hqLevel};
}
