#pragma once
#include "rules/items/EquipableItem.h"
#include "rules/items/ForgeWeaponSO.h"
#include "rules/items/ItemLooks.h"

// Every equipable item there is, by path and by kind.
class QevEquipableItemManager {
 public:
  using Items = std::vector<const EquipableItemPrefab*>;
  static QevEquipableItemManager& Instance();

  const EquipableItemPrefab* GetItemPrefabObjectData(const std::string& itemPath) const;  // none, with an error

  // The item as a thing of the scene, in the material of its skin; none, with an error, where there is no such item.
  // Another model than its own may be given, such as a helmet's for one gladiator.
  EquipableItem* CreateItem(std::shared_ptr<EquipableItemData> itemData, const std::string& model = "") const;
  static Colour GetColorForRarity(Rarity rarity) { return ItemLooks::Get().GetColorForRarity(rarity); }
  static AssetRef<SoundClip> GetSoundForRarity(Rarity rarity) { return ItemLooks::Get().GetSoundForRarity(rarity); }
  static const ForgeWeaponSO* GetWeaponScriptable() { return ForgeWeaponSO::Load(); }

  const Items& WeaponsList() const { return AllItems().weapons; }
  const Items& HelmetsList() const { return AllItems().helmets; }
  const Items& Utils1List() const { return AllItems().utils1; }
  const Items& Utils2List() const { return AllItems().utils2; }
  const Items& ScrapList() const { return AllItems().scrap; }
  Items GetWeapons(FighterTypes fighter, SlotType slot) const;  // ALL, Generic: any
  Items GetUtils(FighterTypes fighter, SlotType slot) const;
  Items GetHelmets(FighterTypes fighter) const;
  Items GetAllWeaponsAndItems() const;

  static bool IsWeapon(EquipableType type) { return type < EquipableType::HELMET; }
  static bool IsUtilOrHelmet(EquipableType type) {
    return type >= EquipableType::HELMET && type <= EquipableType::UTIL2;
  }
  static bool IsWeaponUtilOrHelmet(EquipableType type) { return type <= EquipableType::UTIL2; }

  static bool FILTER_WEAPON(const EquipableItemDefinition& item) { return IsWeapon(item.type); }
  static bool FILTER_UTILS(const EquipableItemDefinition& item) { return IsUtilOrHelmet(item.type); }

  // What the player's three best gladiators wear on average: right weapon, left weapon, both utilities, helmet.
  static std::vector<Rarity> GetAverageItemRarityOfBestPlayerFighters();
  static Rarity AuxGetRarityFromAverage(float average);

  // Granted as new, and not looked at yet in this run.
  std::vector<std::shared_ptr<EquipableItemData>> volatileItems;

 private:
  struct Lists {
    Items weapons, helmets, utils1, utils2, scrap;
  };
  QevEquipableItemManager();
  static Lists LoadLists();
  static const Lists& AllItems();
};
