#pragma once
#include "engine/base/type.h"

// One member of either clan in a war.
struct Participant {
  std::string id;
  int warXP = 0;
  int warFame = 0;
  std::string Name;
  int WarPoints = 0;
  int AttackCount = 0;
  int Reward1 = 0;
  int Reward2 = 0;
  int Reward3 = 0;
  int64_t NextAttack = 0;  // ticks
  int teamIndex = 0;       // 0 for team 1
  DESCRIBED(Participant)
};
