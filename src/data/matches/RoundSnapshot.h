#pragma once
#include "engine/base/type.h"

// One side in one round. The four lists have one element for each fighter, in the same order.
struct RoundSnapshot {
  int roundPower = 0;
  int roundMetalevel = 0;
  std::vector<std::string> fightersIds;
  std::vector<vec3> positions;
  std::vector<quat> rotations;
  std::vector<float> scales;

  void UpdatePower(int power) { roundPower = power; }
  void UpdateLootMetaLevel(int level) { roundMetalevel = level; }
  // Places a fighter anew when it is listed already.
  void Place(const std::string& fighterId, vec3 position, quat rotation, float scale);
  int IndexOf(const std::string& fighterId) const;  // -1 when not listed
  void ClearFighters();
  void AfterRead();  // makes the lists as long as each other
  DESCRIBED(RoundSnapshot)
};
