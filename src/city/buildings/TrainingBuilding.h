#pragma once
#include "city/Building.h"
#include "data/enums/FighterTypes.h"

// Where gladiators of one class train. Rows count from 0, which is the first level.
class TrainingBuilding : public Building {
 public:
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  DESCRIBED_CLASS(TrainingBuilding)
  bool IsFree() const { return GetOriginalPrefabName().ends_with("Free"); }  // came as a present
  bool GivesExperience() const override { return !IsFree(); }
  int GetMaxGladiatorLevel(int row) const;
  int GetMaxGladiatorLevel() const { return GetMaxGladiatorLevel(GetLevel() - 1); }
};

// Where heroes live; for the city it is one more place to train.
class HeroResidence : public TrainingBuilding {
 public:
  DESCRIBED_CLASS(HeroResidence)
};
