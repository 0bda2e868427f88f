#pragma once
#include "data/enums/EquipableSubType.h"
#include "data/enums/EquipableType.h"
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "data/enums/Skin.h"
#include "rules/items/GenericItemDefinition.h"
#include "rules/items/effects/DamageCondition.h"

class PassiveSkillSO;

// A kind of weapon, shield, helmet, utility or scrap.
struct EquipableItemDefinition : GenericItemDefinition {
  Rarity rarity = Rarity::R1;
  Skin skin = Skin::NONE;
  std::string material;  // of its own, instead of the skin's: see ItemLooks
  EquipableType type = EquipableType::NONE;
  EquipableSubType subType = EquipableSubType::NONE;
  FighterTypes canBeUsedBy = FighterTypes::SWORD_SHIELD;
  std::vector<SerializableFighterStatModifier> stats;
  std::vector<DamageConditionEntry> damageModifiers;
  std::vector<AssetRef<PassiveSkillSO>> m_passiveSkills;
  int sellPrice = 0;
  int metalevel = 0;
  int lootMetalevel = 0;
  int minimumRankForEquip = 0;  // from 0
  int maxForgeLevel = 0;
  bool isForgeWildCard = false;
  int minExpToWildCard = 0;
  int percentageForWildCard = 0;

  // The one that stands for the item in lists and in the forge; none for scrap.
  const SerializableFighterStatModifier* GetMainStat() const;
  const SerializableFighterStatModifier* GetStat(StatType stat) const;
  bool HasMoreThanOneStat() const;
  int GetWeaponQuality(int forgeLevel) const;
  int GetRelativeLevel() const;  // 1 to 10 in its band of ten
  std::string GetLocalizedName() const;
  const std::string& GetLocalizedNameFromI2() const { return itemKey; }

  // Where the kind goes, and who can wear a weapon of it; others name their class.
  static SlotType SlotOf(EquipableType type);
  static std::optional<FighterTypes> ClassOfWeapon(EquipableType type);
  DESCRIBED(EquipableItemDefinition)
};
