/*
 * Describes one look of a gladiator and answers which colour configuration it has for a rarity.
 */
#include "rules/gladiators/classes/CharacterInfo.h"

DESCRIBE(CharacterInfo) {
  type.Base<DataAsset>();
  FIELDS(visualPrefab, cityPrefab, combatPrefab, gladiatorType, unlockGroup, descriptionKey, isFemale, notAvailable,
         raritySkinConfigs, availableActiveSkills, availablePassiveSkills);
}

void CharacterInfo::OnLoaded() {
  if (visualPrefab.empty()) visualPrefab = name;
}

std::optional<RaritySkinConfigs> CharacterInfo::GetConfigForRarity(Rarity rarity, bool fallback) const {
  // Walks down from the asked rarity: with entries for 0 and 2, asking for 3 gives that of 2.
  // Without the fallback it stops after the first try, and nothing is returned.
  for (int r = int(rarity); r >= 0; --r) {
    auto found = raritySkinConfigs.find(Rarity(r));
    if (found != raritySkinConfigs.end()) return found->second;
    if (!fallback) break;
  }
  return std::nullopt;
}

std::string CharacterInfo::ToString() const {
  std::string text = visualPrefab + " Type: " + EnumName(gladiatorType) + " Rarities: [";
  for (auto& [rarity, config] : raritySkinConfigs) text += EnumName(rarity) + " ";
  return text + "]";
}
