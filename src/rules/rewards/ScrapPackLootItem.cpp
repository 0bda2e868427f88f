/*
 * Draws a quantity by weight first, then a piece of scrap from lootTable, and joins the two; when
 * either draw fails there is no reward.
 */
#include "rules/rewards/ScrapPackLootItem.h"

#include "core/chance/DependentRandom.h"
#include "rules/rewards/RandomReward.h"

DESCRIBE(ScrapPackLootItem::ScarpPackChancesQuantity) { FIELDS(quantity, weight); }
DESCRIBE(ScrapPackLootItem) {
  type.Base<RewardCollectionMonobehavior>();
  FIELDS(lootTable, chanesAndQuantity, fixedRarity);
}

RewardCollectionMonobehavior::Drawn ScrapPackLootItem::InitRandomReward(int lootMetaLevel, Rarity rarity) const {
  std::vector<float> weights;
  for (const ScarpPackChancesQuantity& chance : chanesAndQuantity) weights.push_back(chance.weight);
  // The weights stand in the order of chanesAndQuantity, so the place picked fits both lists.
  int picked = Zuv::DependentRandom::WhatProcked("ScrapTable", weights);
  if (picked < 0) return nullptr;
  Drawn drawn = RandomReward{AssetRef<DataAsset>(lootTable.Path()), 1}.GetReward(lootMetaLevel, {.rarity = rarity},
                                                                                 nullptr, false);
  if (!drawn) return nullptr;
  drawn->reward.quantity = chanesAndQuantity[size_t(picked)].quantity;
  // The rarity asked for only goes into the draw from the table; the pack itself carries
  // fixedRarity.
  drawn->reward.rarity = fixedRarity;
  return drawn;
}
