#pragma once
#include "data/city/BuildingData.h"

class Random;
struct GameData;

// Lays out a city as somebody would have built it by the time that it had reached a level (from 0): as much as brings
// that level's experience, with streets between, and what was in the way is gone.
class GrownCity {
 public:
  // Answers the experience that the buildings have brought. The headquarters grows no higher than asked.
  static int Build(GameData& game, int hqLevel, int cityLevel, Random& chance);
  static int LevelOf(const GameData& game, const std::string& building);  // the highest; 0 without one
};
