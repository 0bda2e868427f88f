#pragma once
#include "data/enums/Rarity.h"
#include "engine/files/assets.h"

// Whatever a loot table can end in: an item, a reward.
class AbstractLootItem : public DataAsset {
 public:
  virtual Rarity GetRarity() const = 0;
  static const Type& StaticType();
  static void Describe(TypeBuilder<AbstractLootItem>& type);
};
