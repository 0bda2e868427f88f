#pragma once
#include "data/enums/EquipableType.h"
#include "data/gladiators/FighterData.h"

class EquipableItemPrefab;
class FighterStats;

// What the armory holds for a place of a gladiator, and the exchange between the two.
class GladiatorEquipment {
 public:
  using Item = std::shared_ptr<EquipableItemData>;
  struct Choice {
    Item item;
    const EquipableItemPrefab* kind = nullptr;
    bool isEquipable = false;
    bool isEquipped = false;
    int powerDiff = 0;  // against what is worn now
  };
  // What can be worn first, the strongest on top; then what is only seen.
  static std::vector<Choice> GetChoices(const FighterData& fighter, FighterStats& stats, SlotType slot);
  static int GetPowerDiff(const FighterData& fighter, FighterStats& stats, const Choice& choice, SlotType slot);
  static EquipableType TypeFor(SlotType slot, FighterTypes fighterType);

  // Puts it on, or with none takes off what is there; what was worn goes to the armory, and all is saved in one. False
  // where the armory has no room for it: then nothing has changed.
  static bool Equip(FighterData& fighter, const Item& item, SlotType slot);
};
