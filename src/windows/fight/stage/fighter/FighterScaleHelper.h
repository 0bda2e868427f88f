#pragma once
#include "engine/world/component.h"
#include "rules/fight/FighterScaling.h"

// Makes an enemy larger, and slower in proportion; the ground shakes under the steps of the largest.
class FighterScaleHelper : public Component, public FighterScaling {
 public:
  static constexpr float MIN_SCALE = 1, MAX_SCALE = 2;
  static constexpr float MAX_ANIMATOR_SPEED = 1, MIN_ANIMATOR_SPEED = 0.7f;
  static constexpr float SCALE_FOR_BIG_ENEMIES = 1.5f;
  float defaultScale = 1;
  DESCRIBED_CLASS(FighterScaleHelper)

  float DefaultScale() const override { return defaultScale; }
  void Initialize(AbstractFighter& fighter) { Initialize(fighter, defaultScale); }
  void Initialize(AbstractFighter& fighter, float scale) override;

 protected:
  void OnDisable() override;

 private:
  void Stamp();
  bool bigEnemy_ = false;
};
