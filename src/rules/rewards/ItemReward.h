/*
 * Declares rewards that hand over items: the common base gives them out one by one and asks its
 * kinds for the item, the room and the way to add it. The equipable kind fills the armory and the
 * consumable kind the storehouse, each with an error key of its own for when that is full. An
 * unset prefab shows as a null Item, which the base tests before it asks for more.
 */
#pragma once
#include "rules/items/EquipableItemPrefab.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "rules/rewards/RewardSO.h"

// Items, each as a record of its own, for which there must be a free place. Such a kind is made while the game runs.
class ItemReward : public RewardSO {
 public:
  // Returns how many were added, which can be fewer than the quantity.
  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string CanApplyReward(const RewardCollection& reward, bool force) const override;
  std::string GetLocalizedName() const override;
  std::string GetModel() const override;
  Rarity GetRarity() const override;

  // Holds as many free places as the line needs, or as many as there are.
  void ReserveSpace(const RewardCollection& reward) override;
  static void ReleaseReservedSpace();  // of all lines
  static const Type& StaticType();
  static void Describe(TypeBuilder<ItemReward>& type);

 protected:
  virtual const GenericItemPrefab* Item() const = 0;
  virtual bool HasUnlimitedSpace() const { return false; }
  // Not asked by the base when HasUnlimitedSpace holds.
  virtual int GetFreeSlotsCount() const = 0;
  virtual void ReservePlace() const = 0;
  // Adds a single new record without a check for room; the caller has made it.
  virtual void AddOne() const = 0;
  virtual std::string FullErrorKey() const = 0;
};

class EquipableReward : public ItemReward {
 public:
  static constexpr const char* ARMORY_FULL_ERROR_KEY = "ARMORY_FULL_ERROR";
  AssetRef<EquipableItemPrefab> itemPrefab;

  EquipableReward() = default;
  // Takes the path of a prefab; one that can't be found is logged and leaves itemPrefab empty,
  // which RewardLine::LoadAndIni tests.
  explicit EquipableReward(const std::string& itemPath);
  std::string GetStore() const override { return "Armory"; }
  std::string GetSprite() const override;
  std::string GetResourcesPath() const override { return itemPrefab.Path(); }
  DESCRIBED_CLASS(EquipableReward)

 protected:
  const GenericItemPrefab* Item() const override { return itemPrefab; }
  bool HasUnlimitedSpace() const override;  // for wildcards
  int GetFreeSlotsCount() const override;
  void ReservePlace() const override;
  void AddOne() const override;
  std::string FullErrorKey() const override { return ARMORY_FULL_ERROR_KEY; }
};

class ConsumableReward : public ItemReward {
 public:
  static constexpr const char* STOREHOUSE_FULL_ERROR_KEY = "STOREHOUSE_FULL_ERROR";
  AssetRef<ConsumableItemPrefab> itemPrefab;

  ConsumableReward() = default;
  explicit ConsumableReward(const std::string& itemPath);
  std::string GetStore() const override { return "Storehouse"; }
  std::string GetSprite() const override;
  std::string GetResourcesPath() const override { return itemPrefab.Path(); }
  DESCRIBED_CLASS(ConsumableReward)

 protected:
  const GenericItemPrefab* Item() const override { return itemPrefab; }
  int GetFreeSlotsCount() const override;
  void ReservePlace() const override;
  void AddOne() const override;
  std::string FullErrorKey() const override { return STOREHOUSE_FULL_ERROR_KEY; }
};
