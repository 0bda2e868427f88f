/*
 * Looks up classes, looks, names and prices of gladiators. Classes, looks and names come from
 * files and are kept in function statics, so callers share the same assets and must not change
 * them. Most questions about a class go through FindClass, which stays silent when there is none,
 * and each caller then picks its own fallback. GetFighterClass is the one that logs an error.
 */
#include "rules/gladiators/classes/FighterClasses.h"

#include "data/gladiators/FighterData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/from_files.h"
#include "rules/gladiators/FighterSettings.h"

namespace {
template <class T>
std::vector<const T*> LoadAll(const char* folder) {
  // The assets come as changeable pointers; copying the range turns them into const ones.
  std::vector<T*> all = Assets::LoadAll<T>(folder);
  return {all.begin(), all.end()};
}
std::vector<const CharacterInfo*> LoadLooks() { return LoadAll<CharacterInfo>("Fighters/Looks"); }
std::vector<const GladiatorClass*> LoadClasses() { return LoadAll<GladiatorClass>("Fighters/Classes"); }

struct Names {
  std::vector<std::string> male, female, surnames;
};
Names LoadNames() {
  Names names;
  CsvTable table = CsvTable::Load("names/Gladiators");
  auto read = [&](const char* column, std::vector<std::string>& list) {
    // The columns may differ in length, so empty cells are skipped and each list holds only real
    // names.
    for (size_t row = 0; row < table.Rows(); ++row)
      if (const std::string& name = table.At(row, column); !name.empty()) list.push_back(name);
  };
  read("maleNames", names.male);
  read("femaleNames", names.female);
  read("randomSurnames", names.surnames);
  return names;
}

// Returns the first class of this type, or null without a message, for callers that have an answer
// of their own for that case.
const GladiatorClass* FindClass(FighterTypes type) {
  static FromFiles<std::vector<const GladiatorClass*>> classes(LoadClasses);
  for (const GladiatorClass* c : *classes)
    if (c->gladiatorType == type) return c;
  return nullptr;
}
}  // namespace

const std::vector<const CharacterInfo*>& FighterClasses::AllLooks() {
  static FromFiles<std::vector<const CharacterInfo*>> looks(LoadLooks);
  return *looks;
}

const GladiatorClass* FighterClasses::GetFighterClass(FighterTypes type) {
  // ALL stands for no single class, so it is not even searched for and gets its own error message.
  const GladiatorClass* found = type == FighterTypes::ALL ? nullptr : FindClass(type);
  if (type == FighterTypes::ALL)
    Log::Error("[ERROR] To use this method, you can't use FighterTypes.All");
  else if (!found)
    Log::Error("There's no fighter type '{0}' referenced!", EnumName(type));
  return found;
}

const CharacterInfo* FighterClasses::GetFighterInfo(FighterTypes type, const std::string& visual,
                                                    const std::string& city, const std::string& combat,
                                                    bool ignoreVisualPrefab) {
  const CharacterInfo* found = nullptr;
  // There is no early exit, so a later look replaces an earlier one that matches as well.
  for (const CharacterInfo* look : AllLooks())
    if (look->gladiatorType == type && look->cityPrefab == city && look->combatPrefab == combat &&
        (ignoreVisualPrefab || look->visualPrefab == visual))
      found = look;
  return found;
}

const CharacterInfo* FighterClasses::GetFighterInfo(const FighterData& fighter, bool ignoreVisualPrefab) {
  return GetFighterInfo(fighter.type, fighter.visualPrefab, fighter.cityPrefab, fighter.combatPrefab,
                        ignoreVisualPrefab);
}

std::string FighterClasses::GetClassSprite(FighterTypes type) {
  // Handled before GetFighterClass, which would log an error for ALL.
  if (type == FighterTypes::ALL) return FighterSettings::Get().allFightersSprite;
  const GladiatorClass* found = GetFighterClass(type);
  return found ? found->classSp : "";
}

std::string FighterClasses::GetDefaultItem(FighterTypes type, SlotType slot) {
  const GladiatorClass* found = FindClass(type);
  if (!found) return "";
  // Any other slot has no default and gives an empty string, just like an unknown class.
  return slot == SlotType::Head          ? found->defaultHelmet
         : slot == SlotType::LeftWeapon  ? found->defaultLeftWeapon
         : slot == SlotType::RightWeapon ? found->defaultRightWeapon
                                         : "";
}

WeaponCatchingTypes FighterClasses::GetCatchingType(FighterTypes type) {
  const GladiatorClass* found = FindClass(type);
  return found ? found->catchingType : WeaponCatchingTypes::NO_WEAPONS;
}

const FighterStats* FighterClasses::GetFighterStats(FighterTypes type) {
  const GladiatorClass* found = FindClass(type);
  // Points into the shared asset; null both for an unknown class and for one without a stats
  // template.
  return found && found->statsWrapper ? &found->statsWrapper->fighterStats : nullptr;
}

std::string FighterClasses::GetRandomName(bool isFemale) {
  static FromFiles<Names> names(LoadNames);
  const std::vector<std::string>& first = isFemale ? names->female : names->male;
  // Both lists are needed, so without either there is no name at all rather than half of one.
  if (first.empty() || names->surnames.empty()) return "";
  // Drawn in a statement of its own: within one expression C++ leaves the order of the two draws
  // open, and the same seed could then give different names.
  const std::string& given = Random::General().Pick(first);
  return given + " " + Random::General().Pick(names->surnames);
}

QevResourcesCollection::List FighterClasses::GetFighterPrice(const FighterData& fighter, bool) {
  auto& costs = FighterSettings::Get().fighterCostsByRarity;
  auto found = costs.find(fighter.rarity);
  // A rarity without an entry costs 0 hard coins. The flag for selling has no influence.
  return {{ResourceTypes::HARD_COIN, found == costs.end() ? 0 : found->second}};
}
