#pragma once
#include "rules/items/AbstractLootItem.h"

// One entry of a loot table: an item, a reward, another table, or a mere name that the one who draws understands.
struct GenericLootInfo {
  std::string ID;
  std::string lootInfoPath;  // under which its draws are counted; its name or its item's path where there is none
  std::string tableTag;
  AssetRef<DataAsset> item;

  const std::string& CountedAs() const;
  bool IsFinal() const;  // no table
  Rarity GetRarity() const;
  // Untagged entries fit every tag, unless only the tag's own are wanted.
  bool CompatibleWithTag(const std::string& tag, bool tagOnly) const;
  DESCRIBED(GenericLootInfo)
};
