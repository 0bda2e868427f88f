#pragma once
#include "data/gladiators/FighterData.h"
#include "rules/gladiators/recruits/FighterStatueEquipmentOptions.h"
#include "rules/items/loot/GenericLootTable.h"

class EquipableItemPrefab;

// Completes the record of a new gladiator of any kind: look, name, what its level unlocks, equipment.
class FighterCustomization {
 public:
  using Filter = std::function<bool(const EquipableItemPrefab&)>;

  struct Customization {
    bool forceDefaultWeapons = false;  // nothing is generated to wear
    bool removeVisualPrefabsBecauseOfRarity = false;
    bool setSkillsAutomatically = false;  // skill slots follow the level whatever was unlocked before
    bool avoidHelmet = false;
    FighterStatueEquipmentOptions options;
  };
  // The record's level must be set.
  void RandomCustomizationForFighterData(FighterData& fighter, const Customization& wanted);

  // Draws at the loot level and, while nothing comes, at up to nine above it.
  static const EquipableItemPrefab* GetGuaranteeItem(GenericLootTable& table, const Filter& filter, int lootLevel,
                                                     Rarity rarity);

  // Right weapon, left weapon, both utilities, helmet.
  const std::vector<Rarity>& GetPlayerItemRarities();
  void UpdatePlayerItemsRaritiesForBotsGeneration();  // after the player changed equipment

 private:
  static void ChooseLook(FighterData& fighter, bool matchRarity);
  static void Unlock(FighterData& fighter, int levels, bool onlySkills);
  void Equip(FighterData& fighter, int lootLevel, const Customization& wanted);
  std::vector<Rarity> playerAverageRarities_;
};
