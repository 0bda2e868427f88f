#pragma once
#include <set>

#include "rules/matches/FightLooks.h"

class CombatManager;
class ITurnTarget;

// Looks at a fight after every frame and step, and tells the log of what must never be: two on one cell, somebody in a
// wall, life out of its limits, a cell that is kept for nobody, everybody waiting for nothing, and whatever FightLooks
// sees.
class FightWatch : public Mortal {
 public:
  explicit FightWatch(CombatManager& combat);

 private:
  void Look();
  void StepStarts(ITurnTarget* who);
  void CheckPlaces(const Arena::Fighters& living);
  void CheckNumbers(const Arena::Fighters& living);
  void CheckOrder(const Arena::Fighters& living);
  void CheckKeptCells();
  void CheckThatItGoesOn();
  void CheckLooks();
  Arena::Fighters Living() const;
  void Report(const std::string& what, const AbstractFighter& who, const AbstractFighter* other = nullptr);

  Ref<CombatManager> combat_;
  std::map<std::pair<const AbstractFighter*, const AbstractFighter*>, int> together_;  // for how many frames
  std::map<const AbstractFighter*, int> offTheField_;
  FightLooks looks_;
  std::set<std::string> reported_;
  int frame_ = 0;
  int tick_ = 0;     // of the fight's clock
  int waiting_ = 0;  // frames since then
};
