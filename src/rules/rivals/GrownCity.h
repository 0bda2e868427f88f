#pragma once
#include "data/city/BuildingData.h"

class Random;
struct GameData;

// Lays out a city as somebody would have built it by a level of the headquarters: everything that is allowed, with
// streets between, and what was in the way is gone.
class GrownCity {
 public:
  static void Build(GameData& game, int hqLevel, Random& chance);
  static int LevelOf(const GameData& game, const std::string& building);  // the highest; 0 without one
};
