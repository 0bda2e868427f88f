#pragma once
#include "data/enums/Rarity.h"

// What a draw must come up with. One object goes through all tables of a resolution, and each may settle what is still
// open: make a new one for every draw.
struct RandomItemOptions {
  Rarity rarity = Rarity::NONE;  // any
  std::string itemsTag;
  bool tagOnly = false;
  bool isRandomRarity = false;  // the table that draws settled the rarity itself
};
