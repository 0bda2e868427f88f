#pragma once
#include "data/enums/UnlockTypes.h"
#include "data/gladiators/SavableSkinConfig.h"
#include "engine/base/curve.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/models/SkinManager.h"
#include "rules/items/EquipableItemPrefab.h"

// What is settled about a generated gladiator, below "Fighter Presets/". Whatever a preset leaves out is up to chance,
// the match and the gladiator's level.
class FighterPresetSO : public DataAsset {
 public:
  using Item = AssetRef<EquipableItemPrefab>;
  using Items = std::vector<Item>;

  std::optional<FighterTypes> type;
  std::optional<int> rank;  // with level, before any power
  std::optional<int> level;
  std::optional<int> power;
  bool setRealPowerForDevelopment = false;
  int minTraining = 0;
  int maxTraining = 0;
  std::string fighterName;
  std::string visualPrefab;
  std::string cityPrefab;
  std::string combatPrefab;
  Rarity minRarity = Rarity::R1;
  Rarity maxRarity = Rarity::R1;
  Curve raritiesAboveByLevel;  // how much rarer than both it is with its meta level

  // The item, or one of the list.
  Item rightSlotItem, leftSlotItem, helmetSlot, utility1Slot, utility2Slot;
  Items rightSlotRandomItems, leftSlotRandomItems, helmetSlotRandomItems;

  OrderedMap<UnlockTypes, int> unlocks;  // -1: up to chance
  std::vector<SerializableFighterStatModifier> customEnemyModifiers;
  bool setSkillsAutomatically = false;  // random ones for the slots that are left
  std::vector<ActiveSkillSO::ActiveSkillSOSerializable> activeSkills;
  std::vector<PassiveSkillSO::PassiveSkillSOSerializable> passiveSkills;
  AssetRef<SkinConfigsPackSO> premiumSkinConfigsPack;  // one of its looks, before any other
  std::optional<SavableSkinConfig> skinConfig;
  bool avoidHelmet = false;
  int bornNumber = 0;  // of one person, who looks the same wherever he appears; 0: anybody
  DESCRIBED_CLASS(FighterPresetSO)
};
