/*
 * Describes a preset's fields in three groups: the person and strength, the items, then unlocks,
 * skills and looks. A field added to the class must be listed here too.
 */
#include "rules/gladiators/enemies/FighterPresetSO.h"

DESCRIBE(FighterPresetSO) {
  type.Base<DataAsset>();
  FIELDS(type, rank, level, power, setRealPowerForDevelopment, minTraining, maxTraining, fighterName, visualPrefab,
         cityPrefab, combatPrefab, minRarity, maxRarity, raritiesAboveByLevel);
  FIELDS(rightSlotItem, leftSlotItem, helmetSlot, utility1Slot, utility2Slot, rightSlotRandomItems, leftSlotRandomItems,
         helmetSlotRandomItems);
  FIELDS(unlocks, customEnemyModifiers, setSkillsAutomatically, activeSkills, passiveSkills, premiumSkinConfigsPack,
         skinConfig, avoidHelmet, bornNumber);
}
