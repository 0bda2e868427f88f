#pragma once
#include "data/items/ChestReward.h"
#include "engine/files/assets.h"

ENUM(ChestSize, int, LOW, MID, HIGH)

// What the merchant asks for his chests and what is in them, by the level of the player's gladiators and the size of
// the chest.
class MerchantChestRewardsSO : public DataAsset {
 public:
  using ChestSize = ::ChestSize;
  struct MerchantInfoByLevel {
    ChestSize kindOfChest = ChestSize::LOW;
    float cost = 0;
    ChestReward::ChestRewardInfo chestContent;
  };
  struct MerchantChestKindOfChest {
    std::vector<MerchantInfoByLevel> infoByChestKind;  // by size
  };
  std::string table;  // its rows: "Balance/MerchantTokens"
  std::vector<MerchantChestKindOfChest> merchantInfoByLevel;

  const MerchantInfoByLevel* GetMerchantInfo(int level, ChestSize size) const;  // beyond the last level, that one
  DESCRIBED_CLASS(MerchantChestRewardsSO)

 protected:
  void OnLoaded() override;
};
