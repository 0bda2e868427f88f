#pragma once
#include "data/gladiators/FighterData.h"
#include "windows/common/displays/CountingBadge.h"

class StatueSO;

// Stands in the city and presents whoever comes to it: recruits that still wait for the player's word, whatever came
// between, those of statues that open at once, heroes, and who has reached a new level in his house.
class RecruitsAtTheGate : public Component {
 public:
  DESCRIBED_CLASS(RecruitsAtTheGate)
  // There is room for one at the gate: no statue opens before it is free. True when somebody stood there.
  static bool PresentWaiting();
  // A new one, out of a statue that isn't taken from the player. False when nobody comes.
  static bool Present(const StatueSO& statue);

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void PresentHero(const std::shared_ptr<FighterData>& hero);
  void Celebrate(const std::shared_ptr<FighterData>& grown);
};

// How many statues can be opened, on its badge.
class StatuesBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(StatuesBadge)

 protected:
  int Count() const override;
};
