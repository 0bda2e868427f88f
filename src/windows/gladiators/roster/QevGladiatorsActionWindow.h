#pragma once
#include "data/gladiators/FighterData.h"
#include "windows/common/QevWindow.h"

ENUM(SORTING, int, NONE, NAME, HEALTH, POWER, XP)

// The base of the windows that list the player's gladiators, a row each.
class QevGladiatorsActionWindow : public QevWindow {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  using Gladiators = std::vector<Gladiator>;
  DESCRIBED_CLASS(QevGladiatorsActionWindow)
  void Open() override;  // from the top, also when it comes back from below another window

  // By name, health, experience, or the strongest first; equals stay as they were.
  static Gladiators SortGladiatorCollection(Gladiators gladiators, SORTING sorting, bool reversed = false);
  static Gladiators GetSortedGladiators(SORTING sorting, bool reversed = false);  // heroes too
  static Gladiators GetSortedGladiatorsWithoutHeroes(SORTING sorting, bool reversed = false);
};
