#pragma once

class AbstractFighter;

// The size of an enemy, as a component beside it. Larger ones move more slowly, so this is part of the fight.
class FighterScaling {
 public:
  virtual ~FighterScaling() = default;
  virtual float DefaultScale() const = 0;
  virtual void Initialize(AbstractFighter& fighter, float scale) = 0;
};
