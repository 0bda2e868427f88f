/*
 * Turns each row of a table into an item definition. ProcessEquipableItemCSV reads the plain
 * columns first, then ReadModel settles model and class by the item's type, and ReadEffects adds
 * stats and damage conditions. That order matters, because the later steps read the type, name and
 * class set before them. A row that ReadModel turns down appears neither among the items nor among
 * the helmet models.
 */
#include "rules/items/EquipableItemTable.h"

#include "engine/base/log.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
constexpr const char* SEASON_EVENTS_FOLDER = "Season Events";  // models there are named with their whole path

struct StatColumn {
  const char* column;
  const char* modifier;
  bool isAdditive;
};
// The order counts: each item gets its stats in this sequence, and GetMainStat takes the first of
// equal values. A helmet with 10 in both DAMAGE and HEALTH is therefore represented by DAMAGE.
constexpr StatColumn STATS[] = {{"DAMAGE", "DamageModifier", true},
                                {"ARMOR", "ArmorModifier", true},
                                {"ATTACK", "AttackModifier", true},
                                {"DEFENSE", "DefenseModifier", true},
                                {"CRITICAL CHANCE MULTIPLIER", "CriticalChanceModifier", false},
                                {"CRITICAL DAMAGE MULTIPLIER", "CriticalDamageModifier", false},
                                {"HEALTH", "HealthModifier", true}};
constexpr std::pair<const char*, const char*> CONDITIONS[] = {
    {"BLEED", "BleedDamageCondition"},     {"STUN", "StunDamageCondition"},
    {"ADD HEALTH", "AddHealthCondition"},  {"POISON", "PoisonDamageCondition"},
    {"CRIPPLE", "CrippleDamageCondition"}, {"BLINDNESS", "BlindnessDamageCondition"},
    {"ARMOR BREAK", "ArmorBreakCondition"}};

std::vector<std::string> Split(const std::string& list) { return CSVReader::SplitCsvLine(list, '#'); }

// "Crest" in "Weapons" becomes "Weapons/Crest"; a model with the season folder anywhere in its
// path is left as it is.
std::string In(const std::string& folder, const std::string& model) {
  return model.find(SEASON_EVENTS_FOLDER) == std::string::npos ? folder + "/" + model : model;
}

// False when the row is no use.
bool ReadHelmet(const CSVDictionary& table, int row, EquipableItemDefinition& item,
                EquipableItemTable::HelmetModels* helmetModels) {
  // Both lists are separated by '#' and belong together by position: the second model is for the
  // second gladiator.
  auto models = Split(table.GetString("Models", row)), fighters = Split(table.GetString("Fighters", row));
  // Gladiators beyond the last model are accepted and ignored; a model without a gladiator would
  // have no one to show it on.
  if (models.empty() || fighters.size() < models.size()) {
    Log::Error("[ERROR] The helmet {0} has fewer gladiators than models", item.itemName);
    return false;
  }
  std::string folder = "Helmets/" + EnumName(item.canBeUsedBy);
  // The first model also serves as the helmet's own, for looks that have none.
  item.model = In(folder, models[0]);
  if (!helmetModels) return true;
  // One entry for each helmet that is kept, in row order, so the n-th entry belongs to the n-th
  // helmet among the returned items.
  auto& pairs = helmetModels->emplace_back();
  for (size_t i = 0; i < models.size(); ++i) pairs.push_back(fighters[i] + "#" + In(folder, models[i]));
  return true;
}

bool ReadModel(const CSVDictionary& table, int row, EquipableItemDefinition& item,
               EquipableItemTable::HelmetModels* helmetModels) {
  // Weapons and shields take their class from the type, so their CLASS column isn't read.
  if (auto fighter = EquipableItemDefinition::ClassOfWeapon(item.type)) {
    item.canBeUsedBy = *fighter;
    item.model = In("Weapons", table.GetString("Model", row));
    return true;
  }
  // Must come before ReadHelmet, which builds its folder from the class, such as
  // "Helmets/SWORD_SHIELD".
  if (QevEquipableItemManager::IsUtilOrHelmet(item.type)) item.canBeUsedBy = table.GetEnum<FighterTypes>("CLASS", row);
  switch (item.type) {
    case EquipableType::HELMET:
      return ReadHelmet(table, row, item, helmetModels);
    case EquipableType::UTIL1:
    case EquipableType::UTIL2:
      item.model = In("Utils/" + EnumName(item.type), table.GetString("Model", row));
      return true;
    case EquipableType::SCRAP:
      item.model = table.GetString("Model", row);
      item.canBeUsedBy = FighterTypes::ALL;
      return true;
    // Other types, such as wildcards, are kept with an empty model and the default class.
    default:
      return true;
  }
}

void ReadEffects(const CSVDictionary& table, int row, EquipableItemDefinition& item) {
  for (const StatColumn& stat : STATS) {
    // Added even when the column holds zero, so each item read here has the same number of stats.
    SerializableFighterStatModifier& modifier = item.stats.emplace_back();
    modifier.statModifier = std::string("Stat Modifiers/") + stat.modifier;
    modifier.isAdditive = stat.isAdditive;
    modifier.baseValue = table.GetFloat(stat.column, row);
  }
  for (auto& [column, condition] : CONDITIONS) {
    float turns = table.GetFloat(column, row);
    // Conditions, unlike stats, are listed only where they last: 0 turns adds no entry, 2 turns
    // adds one with a time of 2.
    if (turns <= 0) continue;
    DamageConditionEntry& entry = item.damageModifiers.emplace_back();
    entry.damageCondition = std::string("Damage Conditions/") + condition;
    entry.time = turns;
  }
}
}  // namespace

EquipableItemTable::Definitions EquipableItemTable::ProcessEquipableItemCSV(const CSVDictionary& table,
                                                                            HelmetModels* helmetModels) {
  // Entries left from an earlier table would shift the match between helmets and their models.
  if (helmetModels) helmetModels->clear();
  Definitions items;
  for (int row = 0; row < table.valuesLength(); ++row) {
    EquipableItemDefinition item;
    item.itemName = table.GetString("NAME", row, false);
    // Both must be empty for a row to be passed over; a row with a type but no name is still read.
    if (item.itemName.empty() && table.GetString("TYPE", row, false).empty()) continue;  // a blank line
    item.type = table.GetEnum<EquipableType>("TYPE", row);
    item.subType = table.GetEnum<EquipableSubType>("SUBTYPE", row);
    item.skin = table.GetEnum<Skin>("Skin", row);
    item.slotType = EquipableItemDefinition::SlotOf(item.type);
    item.metalevel = table.GetInt("Metalvl", row);
    item.lootMetalevel = table.GetInt("LootMetalevel", row);
    // Ranks and rarities count from 1 in the table and from 0 in the code, so a 1 in either column
    // becomes 0.
    item.minimumRankForEquip = table.GetInt("RankNeeded", row) - 1;
    item.rarity = Rarity(table.GetInt("Rarity", row) - 1);
    item.sellPrice = table.GetInt("Sell Price", row);
    item.maxForgeLevel = table.GetInt("Max Forge Level", row);
    item.itemKey = table.GetString("LocalizationKey", row);
    item.itemDescriptionKey = table.GetString("DescriptionKey", row);
    if (!ReadModel(table, row, item, helmetModels)) continue;
    ReadEffects(table, row, item);
    items.push_back(std::move(item));
  }
  return items;
}
