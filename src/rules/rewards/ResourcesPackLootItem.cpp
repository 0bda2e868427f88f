/*
 * Picks the position in quantities from the level, by a weighted draw when no rarity is asked for
 * and by plain addition when one is, then sets amount and rarity on a copy of the line.
 */
#include "rules/rewards/ResourcesPackLootItem.h"

#include "rules/items/loot/GenericLootTable.h"

DESCRIBE(ResourcesPackLootItem) {
  type.Base<RewardCollectionMonobehavior>();
  FIELDS(quantities, lowerClamp, upperClamp, rarity1, rarity2, rarityCurve);
}

RewardCollectionMonobehavior::Drawn ResourcesPackLootItem::InitRandomReward(int lootMetaLevel, Rarity rarity) const {
  if (quantities.empty()) return nullptr;
  Amount amount = rarity == Rarity::NONE ? ComputeRarityAndQuantity(lootMetaLevel)
                                         : Amount{int(rarity) + std::max(0, lootMetaLevel - lowerClamp), rarity};
  Drawn drawn = RewardCollectionMonobehavior::InitRandomReward(lootMetaLevel, rarity);
  // The position can lie past the end when a rarity is asked for, so it is clamped to the last
  // amount.
  drawn->reward.quantity = quantities[size_t(std::clamp(amount.position, 0, int(quantities.size()) - 1))];
  drawn->reward.rarity = amount.rarity;
  return drawn;
}

ResourcesPackLootItem::Amount ResourcesPackLootItem::ComputeRarityAndQuantity(int lootMetaLevel) const {
  // Whoever is beyond the highest amount gets that.
  int last = int(quantities.size()) - 1, level = std::clamp(lootMetaLevel, 0, last + lowerClamp);
  int start = std::max(0, level - lowerClamp), end = std::min(level + upperClamp, last);
  std::vector<float> weights;
  // With ten quantities, lowerClamp 2, upperClamp 4 and level 5, positions 3 to 9 are weighed, on
  // the curve from -1 to 1.
  for (int position = start; position <= end; ++position) {
    int offset = position - level, clamp = offset < 0 ? lowerClamp : upperClamp;
    weights.push_back(rarityCurve.At(clamp > 0 ? float(offset) / float(clamp) : 0));
  }
  int position = start + std::max(0, GenericLootTable::GetChanceIndex(weights)), offset = position - level;
  // With upperClamp 4, offsets 2 and 3 count as rarity1 and 4 as rarity2.
  bool isHigh = offset > 0 && offset * 2 >= upperClamp;
  return {position, !isHigh ? Rarity::R1 : offset == upperClamp ? rarity2 : rarity1};
}
