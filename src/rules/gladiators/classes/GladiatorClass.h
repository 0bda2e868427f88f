#pragma once
#include "rules/gladiators/FighterStatsTemplate.h"
#include "rules/gladiators/classes/CharacterInfo.h"

// Which hands hold weapons.
ENUM(WeaponCatchingTypes, int32_t, BOTH_HANDS, LEFT_ONLY, RIGHT_ONLY, NO_WEAPONS)

// A class of gladiators, below "Fighters/Classes/".
class GladiatorClass : public DataAsset {
 public:
  FighterTypes gladiatorType = FighterTypes::SWORD_SHIELD;
  WeaponCatchingTypes catchingType = WeaponCatchingTypes::NO_WEAPONS;
  std::string classSp;  // its icon
  // Items that stand in for empty slots.
  std::string defaultHelmet;
  std::string defaultLeftWeapon;
  std::string defaultRightWeapon;
  AssetRef<FighterStatsTemplate> statsWrapper;
  std::string trainingTaskproperty;

  std::vector<const CharacterInfo*> GetPrefabsCollection() const;  // its looks
  const CharacterInfo* GetCharacterInfo(const std::string& visualPrefab) const;
  DESCRIBED_CLASS(GladiatorClass)
};
