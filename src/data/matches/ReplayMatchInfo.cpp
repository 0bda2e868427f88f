/*
 * Describes a recorded fight, with its actions and check marks by tick.
 */
#include "data/matches/ReplayMatchInfo.h"

DESCRIBE(ReplayAction) {
  FIELDS(actionType, parameters, attackerPositions, defenderPositions, attackerRotations, defenderRotations);
}

DESCRIBE(ReplayVerificationInfo) {
  FIELDS(attackersFinalPosition, defendersFinalPosition, attackersFinalLife, defendersFinalLife);
}

DESCRIBE(ReplayMatchInfo) {
  type.Name("ReplayManager.ReplayMatchInfo");
  FIELDS(replayActionsDictionary, replayVerificationsMarks);
}

// A tick may hold an empty list, so entries in the map are not enough: one real action is needed.
// Check marks alone do not count.
bool ReplayMatchInfo::ThereIsReplay() const {
  return std::any_of(replayActionsDictionary.begin(), replayActionsDictionary.end(),
                     [](const auto& tick) { return !tick.second.empty(); });
}
