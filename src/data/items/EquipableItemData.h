#pragma once
#include "data/items/GenericItemData.h"

// An owned weapon, shield, helmet, utility, piece of scrap or wildcard, with what the forge has made of it.
struct EquipableItemData : GenericItemData {
  static constexpr int MAX_FORGE_LEVEL = 60;
  int level = 0;  // counted from 0
  int xp = 0;     // towards the next forge level
  bool locked = false;

  using GenericItemData::GenericItemData;
  // A human counts from 1. What is stored above the highest becomes the highest.
  int GetForgeLevel(bool human);
  void SetLevel(int value) { level = value; }
  void SetExp(int value) { xp = value; }
  int GetXpCurrentLevel() const { return xp; }
  void LockItem() { locked = true; }
  void UnlockItem() { locked = false; }
  bool IsSpecial() const { return false; }
  DESCRIBED(EquipableItemData)
};
