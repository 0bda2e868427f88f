#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "engine/files/assets.h"
#include "rules/gladiators/classes/UnlockGroup.h"

// Where the colours of a gladiator come from.
ENUM(RaritySkinConfigs, int32_t, RANDOM, FIXED, PREMIUM)

// One look that gladiators of a class can have, below "Fighters/Looks/".
class CharacterInfo : public DataAsset {
 public:
  std::string visualPrefab;  // the look's name where the file says nothing else
  std::string cityPrefab;
  std::string combatPrefab;
  FighterTypes gladiatorType = FighterTypes::SWORD_SHIELD;
  UnlockGroup unlockGroup = UnlockGroup::NONE;
  std::string descriptionKey;
  bool isFemale = false;
  bool notAvailable = false;  // to new gladiators
  // Recruits of the other rarities never look so.
  OrderedMap<Rarity, RaritySkinConfigs> raritySkinConfigs;
  std::vector<std::string> availableActiveSkills;  // that it may learn
  std::vector<std::string> availablePassiveSkills;

  // With the fallback, that of the nearest lower rarity where the asked one has none.
  std::optional<RaritySkinConfigs> GetConfigForRarity(Rarity rarity, bool fallback) const;
  std::string ToString() const;
  DESCRIBED_CLASS(CharacterInfo)

 protected:
  void OnLoaded() override;
};
