#include "rewards/OrbReward.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

DESCRIBE(OrbReward) {
  type.Base<RewardSO>();
  FIELDS(orbColor, orbSize);
}

int OrbReward::ApplyReward(const RewardCollection& reward, bool, Object*) {
  if (!CurrentGame::gameData) return 0;
  CurrentGame::gameData->orbs[EnumName(orbColor) + "_" + EnumName(orbSize)] += reward.quantity;
  return reward.quantity;
}

std::string OrbReward::GetSprite() const { return sprite.empty() ? "orb" : sprite; }
Rarity OrbReward::GetRarity() const { return Rarity(int(orbSize) + 1); }
std::string OrbReward::GetLocalizedName() const {
  return VeltrinLocalization::Get(EnumName(orbColor) + "_" + EnumName(orbSize) + "_ORB");
}
