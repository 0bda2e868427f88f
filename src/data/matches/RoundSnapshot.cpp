/*
 * Keeps the fighters of a round in four parallel lists, where one index stands for one fighter.
 * Place and ClearFighters change all four together, and AfterRead evens out their lengths.
 */
#include "data/matches/RoundSnapshot.h"

DESCRIBE(RoundSnapshot) { FIELDS(roundPower, roundMetalevel, fightersIds, positions, rotations, scales); }

void RoundSnapshot::Place(const std::string& fighterId, vec3 position, quat rotation, float scale) {
  int i = IndexOf(fighterId);
  if (i < 0) {
    // A new fighter gets an element at the end of each list, so the assignments below serve both
    // cases.
    i = int(fightersIds.size());
    fightersIds.push_back(fighterId);
    positions.emplace_back();
    rotations.emplace_back();
    scales.emplace_back();
  }
  positions[i] = position;
  rotations[i] = rotation;
  scales[i] = scale;
}

int RoundSnapshot::IndexOf(const std::string& fighterId) const {
  auto found = std::find(fightersIds.begin(), fightersIds.end(), fighterId);
  return found == fightersIds.end() ? -1 : int(found - fightersIds.begin());
}

void RoundSnapshot::ClearFighters() {
  fightersIds.clear();
  positions.clear();
  rotations.clear();
  scales.clear();
}

void RoundSnapshot::AfterRead() {
  // Lengths of 4, 4, 4 and 3 leave 3 fighters: the one without a scale goes entirely.
  size_t whole = std::min({fightersIds.size(), positions.size(), rotations.size(), scales.size()});
  fightersIds.resize(whole);
  positions.resize(whole);
  rotations.resize(whole);
  scales.resize(whole);
}
