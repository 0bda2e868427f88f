#pragma once
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"

// Whether statues can give gladiators of a group, and if not, when they will.
struct ClassOffer {
  enum class State { Unlocked, Locked, ComingSoon };
  State state = State::Locked;
  int hqLevel = 0;  // that unlocks it
  static ClassOffer Of(const FighterTypeUnlockSO::Group& group);
};
