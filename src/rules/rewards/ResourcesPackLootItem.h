#pragma once
#include "engine/base/curve.h"
#include "rules/rewards/RewardCollectionMonobehavior.h"

// A resource in an amount that fits the level: mostly what the level is worth, now and then what a higher one is. The
// more it is, the rarer it counts.
class ResourcesPackLootItem : public RewardCollectionMonobehavior {
 public:
  std::vector<int> quantities;  // by level
  int lowerClamp = 0;           // so many levels below that of the draw,
  int upperClamp = 0;           // and above it, may come up
  Rarity rarity1 = Rarity::R2;  // from half of the upper ones on
  Rarity rarity2 = Rarity::R4;  // of the highest
  Curve rarityCurve;            // how likely: -1 at the lower clamp, 0 at the level, 1 at the upper clamp
  Drawn InitRandomReward(int lootMetaLevel, Rarity rarity) const override;
  DESCRIBED_CLASS(ResourcesPackLootItem)

 private:
  struct Amount {
    int position;
    Rarity rarity;
  };
  Amount ComputeRarityAndQuantity(int lootMetaLevel) const;
};
