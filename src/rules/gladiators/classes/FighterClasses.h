#pragma once
#include "data/enums/SlotType.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/gladiators/classes/GladiatorClass.h"

struct FighterData;

// The classes and looks of gladiators, and what depends on nothing else.
class FighterClasses {
 public:
  static const std::vector<const CharacterInfo*>& AllLooks();

  static const GladiatorClass* GetFighterClass(FighterTypes type);  // none, with an error, for ALL
  // The last look with these templates; ignoreVisualPrefab leaves the first of them open.
  static const CharacterInfo* GetFighterInfo(FighterTypes type, const std::string& visual, const std::string& city,
                                             const std::string& combat, bool ignoreVisualPrefab);
  static const CharacterInfo* GetFighterInfo(const FighterData& fighter, bool ignoreVisualPrefab = false);
  static std::string GetClassSprite(FighterTypes type);
  static std::string GetDefaultItem(FighterTypes type, SlotType slot);  // a path, or nothing
  static WeaponCatchingTypes GetCatchingType(FighterTypes type);
  static const FighterStats* GetFighterStats(FighterTypes type);  // to clone
  static std::string GetRandomName(bool isFemale);
  // The same for selling and for opening a statue once more.
  static QevResourcesCollection::List GetFighterPrice(const FighterData& fighter, bool selling);
};
