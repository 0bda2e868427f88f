#pragma once
#include "data/enums/Rarity.h"
#include "engine/base/type.h"

// What a new gladiator comes equipped with. Rarity NONE is what the player's best gladiators wear on average.
struct FighterStatueEquipmentOptions {
  bool generateRightItem = true;
  bool generateLeftItem = true;
  bool generateUtil1Item = true;
  bool generateUtil2Item = true;
  bool generateHelmetItem = true;
  Rarity rightItemRarity = Rarity::NONE;
  Rarity leftItemRarity = Rarity::NONE;
  Rarity util1Rarity = Rarity::NONE;
  Rarity util2Rarity = Rarity::NONE;
  Rarity helmetRarity = Rarity::NONE;
  DESCRIBED(FighterStatueEquipmentOptions)
};
