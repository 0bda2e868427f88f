#pragma once
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/recruits/FighterStatueEquipmentOptions.h"

// What a statue says about the gladiator in it.
struct StatueContents {
  std::string id;
  Rarity minRarity = Rarity::R1;
  Rarity maxRarity = Rarity::R5;
  bool equipedStatue = false;  // a special one: its gladiators come with equipment
  FighterStatueEquipmentOptions equipmentOptions;

  // The group that opening it unlocks; none as a rule.
  virtual const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const = 0;

 protected:
  ~StatueContents() = default;
};
