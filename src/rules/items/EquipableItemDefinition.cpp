/*
 * Answers what follows from an item's type: its slot, the class that wields it and the stat that
 * stands for it. GetMainStat chooses the stat, and GetWeaponQuality turns it into a whole number
 * at a forge level. SlotOf and ClassOfWeapon need no definition, since the code that loads or
 * reads one calls them to fill in slotType and canBeUsedBy.
 */
#include "rules/items/EquipableItemDefinition.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"

DESCRIBE(GenericItemDefinition) { FIELDS(model, is2D, itemName, itemDescriptionKey, itemKey, slotType); }
DESCRIBE(EquipableItemDefinition) {
  type.Base<GenericItemDefinition>();
  FIELDS(rarity, skin, material, type, subType, canBeUsedBy, stats, damageModifiers, m_passiveSkills, sellPrice,
         metalevel, lootMetalevel, minimumRankForEquip, maxForgeLevel, isForgeWildCard, minExpToWildCard,
         percentageForWildCard);
}

// The result points into stats, so it holds only until that vector changes. Null is an ordinary
// answer, for scrap and wildcards as well as for an item without the stat its type asks for.
const SerializableFighterStatModifier* EquipableItemDefinition::GetMainStat() const {
  switch (type) {
    case EquipableType::SHIELD:
      return GetStat(StatType::DEFENSE);
    case EquipableType::ONEHAND:
    case EquipableType::TWOHANDS:
    case EquipableType::DUAL:
    case EquipableType::SPEAR:
      return GetStat(StatType::DAMAGE);
    case EquipableType::HELMET:
    case EquipableType::UTIL1:
    case EquipableType::UTIL2: {
      // On a tie the first in the list wins: of the base values 5, 12, 12 it is the second entry.
      // An empty list yields end, which must not be dereferenced.
      auto largest = std::max_element(stats.begin(), stats.end(),
                                      [](const auto& a, const auto& b) { return a.baseValue < b.baseValue; });
      return largest == stats.end() ? nullptr : &*largest;
    }
    case EquipableType::SCRAP:
    case EquipableType::FORGEWILDCARD:
      return nullptr;
    default:
      Log::Error("[ERROR] Main Stat not defined for this item type: {0}", EnumName(type));
      return nullptr;
  }
}

// Should a stat be listed twice, the first entry counts.
const SerializableFighterStatModifier* EquipableItemDefinition::GetStat(StatType stat) const {
  for (auto& modifier : stats)
    if (modifier.GetStatType() == stat) return &modifier;
  return nullptr;
}

bool EquipableItemDefinition::HasMoreThanOneStat() const {
  // The size of the list would not do: the table reader adds an entry for each stat column, even
  // where the value is zero.
  return std::count_if(stats.begin(), stats.end(), [](const auto& m) { return m.IsDifferentFromDefault(); }) > 1;
}

int EquipableItemDefinition::GetWeaponQuality(int forgeLevel) const {
  const SerializableFighterStatModifier* main = GetMainStat();
  // Cut to a whole number, so 37.9 counts as 37.
  return main ? int(main->GetValue(forgeLevel)) : 0;
}

// A multiple of ten closes its band instead of opening the next: 23 gives 3, while 20 gives 10 and
// 21 gives 1.
int EquipableItemDefinition::GetRelativeLevel() const { return lootMetalevel % 10 == 0 ? 10 : lootMetalevel % 10; }

std::string EquipableItemDefinition::GetLocalizedName() const { return VeltrinLocalization::Get(itemKey); }

SlotType EquipableItemDefinition::SlotOf(EquipableType type) {
  switch (type) {
    case EquipableType::ONEHAND:
    case EquipableType::TWOHANDS:
    case EquipableType::DUAL:
    case EquipableType::SPEAR:
      return SlotType::RightWeapon;
    case EquipableType::SHIELD:
      return SlotType::LeftWeapon;
    case EquipableType::HELMET:
      return SlotType::Head;
    case EquipableType::UTIL1:
      return SlotType::Utility1;
    case EquipableType::UTIL2:
      return SlotType::Utility2;
    default:
      return SlotType::Generic;
  }
}

// A shield belongs to the same class as the one-handed weapon it is carried with. No value means
// that the type doesn't decide the class, and callers then keep or read the one given for the
// item.
std::optional<FighterTypes> EquipableItemDefinition::ClassOfWeapon(EquipableType type) {
  switch (type) {
    case EquipableType::ONEHAND:
    case EquipableType::SHIELD:
      return FighterTypes::SWORD_SHIELD;
    case EquipableType::TWOHANDS:
      return FighterTypes::TWO_HANDED;
    case EquipableType::DUAL:
      return FighterTypes::DUAL_WEAPON;
    case EquipableType::SPEAR:
      return FighterTypes::SPEAR;
    default:
      return std::nullopt;
  }
}
