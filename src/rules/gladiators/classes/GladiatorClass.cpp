/*
 * Matches looks to a class by gladiatorType alone, filtering the full list anew on each call, so
 * no list of looks is kept here.
 */
#include "rules/gladiators/classes/GladiatorClass.h"

#include "rules/gladiators/classes/FighterClasses.h"

DESCRIBE(GladiatorClass) {
  type.Base<DataAsset>();
  FIELDS(gladiatorType, catchingType, classSp, defaultHelmet, defaultLeftWeapon, defaultRightWeapon, statsWrapper,
         trainingTaskproperty);
}

std::vector<const CharacterInfo*> GladiatorClass::GetPrefabsCollection() const {
  std::vector<const CharacterInfo*> looks;
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->gladiatorType == gladiatorType) looks.push_back(look);
  return looks;
}

const CharacterInfo* GladiatorClass::GetCharacterInfo(const std::string& visualPrefab) const {
  // Looks of other classes are never searched, so their visualPrefab gives null here.
  for (const CharacterInfo* look : GetPrefabsCollection())
    if (look->visualPrefab == visualPrefab) return look;
  return nullptr;
}
