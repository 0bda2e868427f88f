/*
 * Adds orbs of one colour and size to the player's game, counted under a key made of both.
 */
#include "rewards/OrbReward.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

DESCRIBE(OrbReward) {
  type.Base<RewardSO>();
  FIELDS(orbColor, orbSize);
}

// Goes through the orb assets one by one and stops at the first match; null when there is none.
const OrbReward* OrbReward::Find(OrbColor color, OrbSize size) {
  for (const std::string& path : Assets::List("Orbs", "json"))
    if (auto* orb = Assets::Load<OrbReward>(path); orb && orb->orbColor == color && orb->orbSize == size) return orb;
  return nullptr;
}

int OrbReward::ApplyReward(const RewardCollection& reward, bool, Object*) {
  // Zero tells the caller that nothing was given.
  if (!CurrentGame::gameData) return 0;
  CurrentGame::gameData->orbs[OrbCollection{orbColor, orbSize}.GetKey()] += reward.quantity;
  return reward.quantity;
}

std::string OrbReward::GetSprite() const { return sprite.empty() ? "orb" : sprite; }
// One above the size's number: size 2 gives rarity 3.
Rarity OrbReward::GetRarity() const { return Rarity(int(orbSize) + 1); }
std::string OrbReward::GetLocalizedName() const {
  return VeltrinLocalization::Get(EnumName(orbColor) + "_" + EnumName(orbSize) + "_ORB");
}
