/*
 * Decides which group of fighters a statue unlocks: a plain one looks for what the player has just
 * reached or bought, the others have a fixed group or choose one.
 */
#include "items/StatueSO.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

DESCRIBE(StatueSO) {
  type.Base<DataAsset>();
  FIELDS(id, minRarity, maxRarity, rewardRarity, availableTypes, equipedStatue, equipmentOptions);
}
DESCRIBE(GroupUnlockStatueSO) {
  type.Base<StatueSO>();
  FIELDS(m_unlockGroup);
}
DESCRIBE(AutoGroupUnlockStatueSO) {
  type.Base<StatueSO>();
  FIELDS(m_unlockMode);
}

const FighterTypeUnlockSO::Group* StatueSO::GetUnlockGroupContent(int hqLevel) const {
  const GameData* game = CurrentGame::gameData.get();
  if (!game) return nullptr;
  // As long as a bought group waits, only bought ones are considered; those reached by level have
  // their turn afterwards.
  bool boughtOnesWait = game->ThereIsNewFighterTypeUnlockByInApp();
  for (auto* group : FighterTypeUnlockSO::Get().GetUnlocksGroups(hqLevel)) {
    int number = int(group->unlockGroup);
    bool isNext = boughtOnesWait ? game->IsThisFigtherUnlockByInApp(number)
                                 : group->giveToUrserWhenAvailable && !game->IsFighterUnlocked(number);
    // The first that fits wins, in the table's order; groups still to come are passed over.
    if (isNext && !group->comingSoon) return group;
  }
  return nullptr;
}

const FighterTypeUnlockSO::Group* GroupUnlockStatueSO::GetUnlockGroupContent(int) const {
  return FighterTypeUnlockSO::Get().SearchUnlockGroup(m_unlockGroup);
}

const FighterTypeUnlockSO::Group* AutoGroupUnlockStatueSO::GetUnlockGroupContent(int hqLevel) const {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  // Any mode but AUTO draws. The day by the server's clock goes into the draw, so the device's own
  // clock has no say in it.
  return m_unlockMode == UnlockMode::AUTO
             ? table.SearchNextGroupToBeUnlockeByInApp(hqLevel)
             : table.RandomGroupToBeUnlockeByInApp(hqLevel, CurrentGame::ServerTime().DayOfYear());
}
