/*
 * Pairs a table of scrap with weighted quantities; InitRandomReward draws from both.
 */
#pragma once
#include "rules/items/loot/AutoEquipableLootTables.h"
#include "rules/rewards/RewardCollectionMonobehavior.h"

// Several pieces of one kind of scrap.
class ScrapPackLootItem : public RewardCollectionMonobehavior {
 public:
  // One possible size of the pack and its weight in the draw.
  struct ScarpPackChancesQuantity {
    int quantity = 1;
    float weight = 1;
    DESCRIBED(ScarpPackChancesQuantity)
  };
  AssetRef<AutoScrapLootTable> lootTable;
  std::vector<ScarpPackChancesQuantity> chanesAndQuantity;
  // Replaces the rarity of what the table drew.
  Rarity fixedRarity = Rarity::R1;
  Drawn InitRandomReward(int lootMetaLevel, Rarity rarity) const override;
  DESCRIBED_CLASS(ScrapPackLootItem)
};
