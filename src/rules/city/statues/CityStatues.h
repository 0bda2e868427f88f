#pragma once
#include "data/items/OrbCollection.h"
#include "rules/city/CityEntities.h"

class SculptorStatue;

// The statues that stand in the city.
class CityStatues {
 public:
  explicit CityStatues(CityEntities& entities) : entities_(entities) {}

  using Statues = std::vector<SculptorStatue*>;

  Statues GetAllStatues() const;
  Statues GetAllSculpturesOfType(OrbColor orbColor) const;
  Statues GetAllSculpturesOfType(OrbColor orbColor, OrbSize orbSize) const;
  // Whoever was moved gains and loses what statues give.
  void RefreshAllStatues();
  // Out of the workshop into the city. False when it can't: it stays in the workshop then.
  bool AddSculptorStatue(SculptorStatue& statue);

 private:
  CityEntities& entities_;
};
