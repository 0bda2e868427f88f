#pragma once
#include "data/items/OrbCollection.h"

// Orbs on their way to another member of the clan. They have left the player, and come back if nobody wants them.
struct ClanGift {
  std::string id;
  std::string request;  // of the one who asked
  int amount = 0;       // by their sizes
  std::vector<OrbCollection> orbs;
  DESCRIBED(ClanGift)
};
