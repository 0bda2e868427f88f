#pragma once
#include "data/items/RewardCollection.h"
#include "items/AbstractLootItem.h"

// A reward line as an entry of a loot table, and as what a draw comes up with.
class RewardCollectionMonobehavior : public AbstractLootItem {
 public:
  using Counts = OrderedMap<std::string, OrderedMap<std::string, int>>;
  RewardCollection reward;
  // The picks that this draw added to those that tables remember; whoever puts the reward back takes them off again.
  Counts reductionRegistry;

  Rarity GetRarity() const override { return reward.rarity; }
  DESCRIBED_CLASS(RewardCollectionMonobehavior)
};
