/*
 * Credits orbs of one colour and size through OrbManager and reports the whole quantity as given,
 * or nothing without a game.
 */
#include "rules/rewards/OrbReward.h"

#include "core/trade/OrbManager.h"
#include "core/trade/OrbsDefinition.h"
#include "data/player/CurrentGame.h"

DESCRIBE(OrbReward) {
  type.Base<RewardSO>();
  FIELDS(orbColor, orbSize);
}

int OrbReward::ApplyReward(const RewardCollection& reward, bool, Object*) {
  if (!CurrentGame::gameData) return 0;
  OrbManager::Add(OrbManager::GetKey(orbColor, orbSize), reward.quantity);
  return reward.quantity;
}

std::string OrbReward::GetSprite() const { return OrbManager::GetSprite(orbColor, orbSize); }
std::string OrbReward::GetAudioClip() const { return OrbManager::orbSound; }
// One step above the size's own number: size value 1 becomes rarity value 2.
Rarity OrbReward::GetRarity() const { return Rarity(int(orbSize) + 1); }
std::string OrbReward::GetLocalizedName() const { return OrbsDefinition::GetLocalizedName(orbColor, orbSize); }
