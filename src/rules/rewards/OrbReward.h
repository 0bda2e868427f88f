/*
 * Describes a reward of orbs by colour and size, which together choose the stock, the sprite and
 * the name, while the size alone sets the rarity.
 */
#pragma once
#include "data/items/OrbCollection.h"
#include "rules/rewards/RewardSO.h"

// Orbs, from which the sculptor makes statues.
class OrbReward : public RewardSO {
 public:
  OrbColor orbColor = OrbColor::NONE;
  OrbSize orbSize = OrbSize::NONE;

  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string GetSprite() const override;
  std::string GetAudioClip() const override;
  std::string GetLocalizedName() const override;
  Rarity GetRarity() const override;
  std::string GetResourcesPath() const override { return "Orbs/" + name; }
  DESCRIBED_CLASS(OrbReward)
};
