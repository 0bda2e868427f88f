/*
 * Looks up the weight of a rarity for a number of used keys; a rarity without an entry or without
 * weights counts as 1.
 */
#include "windows/matches/multi_chests/RewardsRarityWeightsSO.h"

DESCRIBE(RewardsRarityWeightsSO::RarityAndKeys) {
  type.Name("RewardsRarityWeightsSO.RarityAndKeys");
  FIELDS(rarity, usedKeys);
}
DESCRIBE(RewardsRarityWeightsSO) {
  type.Base<DataAsset>();
  FIELDS(rarityAndKeys);
}

const RewardsRarityWeightsSO::RarityAndKeys* RewardsRarityWeightsSO::GetRarityAndKeys(Rarity rarity) const {
  for (const RarityAndKeys& entry : rarityAndKeys)
    if (entry.rarity == rarity) return &entry;
  return nullptr;
}

float RewardsRarityWeightsSO::GetWeight(Rarity rarity, int keysUsed) const {
  const RarityAndKeys* entry = GetRarityAndKeys(rarity);
  if (!entry || entry->usedKeys.empty()) return 1;
  // Three weights and 5 used keys read index 2. The empty list was turned away above, as size() -
  // 1 would wrap round.
  return entry->usedKeys[std::min(size_t(keysUsed), entry->usedKeys.size() - 1)];
}
