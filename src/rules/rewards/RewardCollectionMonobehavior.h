#pragma once
#include "data/items/RewardCollection.h"
#include "rules/items/AbstractLootItem.h"

// A reward line as an entry of a loot table, and as what a draw comes up with.
class RewardCollectionMonobehavior : public AbstractLootItem {
 public:
  using Drawn = std::shared_ptr<RewardCollectionMonobehavior>;
  using Counts = OrderedMap<std::string, OrderedMap<std::string, int>>;
  RewardCollection reward;
  // The picks that this draw added to those that tables remember; whoever puts the reward back takes them off again.
  Counts reductionRegistry;

  Rarity GetRarity() const override { return reward.rarity; }
  // What a draw for that level and rarity (NONE: any) gives: a line of its own, or none.
  virtual Drawn InitRandomReward(int lootMetaLevel, Rarity rarity) const;
  DESCRIBED_CLASS(RewardCollectionMonobehavior)
};
