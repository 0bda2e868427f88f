/*
 * Opens statues on the spot in the city, where a gladiator is presented, and decides which group
 * of fighters a statue stands for. CanApplyReward answers with an empty text or the reason against
 * it, and ApplyReward returns how many were given, zero outside the city. The group statue unlocks
 * its group first and leaves the rest to StatueOpenedInCity.
 */
#include "rules/rewards/GroupUnlockStatueSO.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/RosterRecords.h"

DESCRIBE(StatueOpenedInCity) { type.Base<StatueSO>(); }
DESCRIBE(GroupUnlockStatueSO) {
  type.Base<StatueOpenedInCity>();
  FIELDS(m_unlockGroup);
}
DESCRIBE(AutoGroupUnlockStatueSO) {
  type.Base<StatueOpenedInCity>();
  FIELDS(m_unlockMode);
}

std::string StatueOpenedInCity::CanApplyReward(const RewardCollection&, bool) const {
  return IsInCity() ? "" : VeltrinLocalization::Get(ERROR_CITY);
}

// Of a quantity of 3, two are stored as statues and one is presented, yet 3 is returned, since all
// have left the reward.
int StatueOpenedInCity::ApplyReward(const RewardCollection& reward, bool, Object*) {
  if (!IsInCity() || !presentNewGladiator || reward.quantity < 1) return 0;
  // One gladiator steps out at a time: the others wait in their statues.
  if (reward.quantity > 1) CurrentGame::gameData->AddStatue(id, uint32_t(reward.quantity - 1));
  presentNewGladiator(*this);
  return reward.quantity;
}

int GroupUnlockStatueSO::ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) {
  if (IsInCity() && CurrentGame::gameData) {
    CurrentGame::Roster().AddToUnlockGroup(int(m_unlockGroup));
    FighterTypeUnlockSO::OnUnlocked.Raise();
  }
  return StatueOpenedInCity::ApplyReward(reward, isPayment, source);
}

const FighterTypeUnlockSO::Group* GroupUnlockStatueSO::GetUnlockGroupContent(int) const {
  return FighterTypeUnlockSO::Get().SearchUnlockGroup(m_unlockGroup);
}

// The city comes first; with force, a missing group is no obstacle.
std::string AutoGroupUnlockStatueSO::CanApplyReward(const RewardCollection& reward, bool force) const {
  std::string error = StatueOpenedInCity::CanApplyReward(reward, force);
  if (!error.empty() || force || !CurrentGame::gameData) return error;
  return GetUnlockGroupContent(CurrentGame::City().GetHqLevel()) ? "" : VeltrinLocalization::Get(ERROR_KEY);
}

// Any mode other than AUTO, NONE included, draws at random, with the server's day of the year as
// input.
const FighterTypeUnlockSO::Group* AutoGroupUnlockStatueSO::GetUnlockGroupContent(int hqLevel) const {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  return m_unlockMode == UnlockMode::AUTO
             ? table.SearchNextGroupToBeUnlockeByInApp(hqLevel)
             : table.RandomGroupToBeUnlockeByInApp(hqLevel, CurrentGame::ServerTime().DayOfYear());
}
