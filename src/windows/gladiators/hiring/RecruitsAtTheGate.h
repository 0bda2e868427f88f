#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

// Stands in the city and presents whoever comes to it: recruits that still wait for the player's word after a new
// start, those of statues that open at once, and heroes.
class RecruitsAtTheGate : public Component {
 public:
  DESCRIBED_CLASS(RecruitsAtTheGate)

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void PresentHero(const std::shared_ptr<FighterData>& hero);
  Routine PresentWaiting();
};

// How much there is to do for the gladiators, on its badge.
class GladiatorsBadge : public Component {
 public:
  DESCRIBED_CLASS(GladiatorsBadge)
  static int Count();  // statues to open, levels to take, skills to choose

 protected:
  void OnEnable() override;
};
