#pragma once
#include "data/items/OrbCollection.h"
#include "rules/city/Building.h"

// Where statues are made. Rows count from 0, which is the first level.
class Sculptor : public Building {
 public:
  DESCRIBED_CLASS(Sculptor)
  int GetMaxStatues(int row) const;
  int GetMaxStatues() const { return GetMaxStatues(GetLevel() - 1); }
  int GetMaxColorStatues() const;                                  // of one colour
  static SculptorStatue* GetStatue(OrbColor color, OrbSize size);  // the template
};
