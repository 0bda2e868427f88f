#pragma once
#include "data/enums/Rarity.h"
#include "engine/files/assets.h"

// How easily rewards of each rarity are found, by how many chests have been opened before.
class RewardsRarityWeightsSO : public DataAsset {
 public:
  struct RarityAndKeys {
    Rarity rarity = Rarity::R1;
    std::vector<float> usedKeys;
    DESCRIBED(RarityAndKeys)
  };
  std::vector<RarityAndKeys> rarityAndKeys;
  DESCRIBED_CLASS(RewardsRarityWeightsSO)

  const RarityAndKeys* GetRarityAndKeys(Rarity rarity) const;
  float GetWeight(Rarity rarity, int keysUsed) const;  // past the end of its list the last one holds
};
