#pragma once
#include "data/gladiators/FighterData.h"

// A component of a gladiator's object that must know whose it is: the figure, the city walker.
class FighterPart {
 public:
  virtual ~FighterPart() = default;
  // Once, when the object is complete. Default items stand in for empty slots where they are shown.
  virtual void InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) = 0;
};
