#pragma once
#include "core/trade/Offer.h"
#include "data/items/EquipableItemData.h"
#include "rules/city/Building.h"

class ForgeWeaponSO;

// Where one item, the main one, becomes better by others that are melted down for it. Rows count from 0, which is the
// first level.
class Forge : public Building {
 public:
  using Item = std::shared_ptr<EquipableItemData>;
  using Items = std::vector<Item>;
  static constexpr int OPEN_TO_ALL = 50;  // from that level on every item may be forged

  // Before anything has changed.
  static Event<const Item&, const Items&> OnItemForged;
  static Event<int, const Costs&> OnLevelsForged;  // as many as the item gained, for that price
  bool isTutorial = false;                         // the other items stay then
  DESCRIBED_CLASS(Forge)

  int GetMaxWeaponLevel(int row) const;
  int GetMaxWeaponLevel() const { return GetMaxWeaponLevel(GetLevel() - 1); }
  int GetForgeMaxLevel() const { return GetMaxWeaponLevel(); }
  bool CanForge(const EquipableItemData& item) const;
  bool HasWeaponsToForgeAsMain(const EquipableItemData& item) const;
  static Items GetItemListForForgeItems(bool isMainItem);

  Offer OfferForging(const Item& mainWeapon, const Items& secondaryWeapons) const;
  // False when the offer can't be taken: nothing has changed then.
  bool ForgeWeapon(const Item& mainWeapon, const Items& secondaryWeapons);
  // GOLD and FORGESTONE, in this order. What no city could store of the gold is asked for in stones.
  Costs GetCostToForgeWeapon(const EquipableItemData& mainWeapon, const Items& weapons) const;
  // The level that so much experience leads to; what is left of it stays in exp.
  static int GetNewLevelFromExp(int& exp, const EquipableItemData& weapon);
  // Whether the last of them is wasted, because those before it already lead to the highest level.
  static bool WillForgeAtMaxLevel(const EquipableItemData& mainWeapon, Items secondaryWeapons);
  static int GetMaxResourceCapacity(ResourceTypes resource);  // of a city where all is built
  static int GetNewStatsFromLevel(int nextLevel, const EquipableItemData& weapon);
  static int GetMainStatFromWeapon(const EquipableItemData& weapon) {
    return GetNewStatsFromLevel(weapon.level, weapon);
  }

 private:
  static void Melt(const Item& mainWeapon, const Items& secondaryWeapons);
};
