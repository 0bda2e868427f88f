#pragma once
#include "engine/base/type.h"

ENUM(ActionTypes, int32_t, NONE, AUTO_OFF, AUTO_ON, SURRENDER, SKILL, ORDER)

// What the player did at one moment of a recorded fight. The side that recorded is the attacker.
struct ReplayAction {
  ActionTypes actionType = ActionTypes::NONE;
  OrderedMap<std::string, std::string> parameters;
  OrderedMap<std::string, vec3> attackerPositions;
  OrderedMap<std::string, vec3> defenderPositions;
  OrderedMap<std::string, vec3> attackerRotations;  // Euler angles
  OrderedMap<std::string, vec3> defenderRotations;

  bool HasSyncData() const { return !attackerPositions.empty() || !defenderPositions.empty(); }
  DESCRIBED(ReplayAction)
};

// Where everybody stood and how they were at one moment: a replay that differs from it is stopped.
struct ReplayVerificationInfo {
  OrderedMap<std::string, vec2> attackersFinalPosition;
  OrderedMap<std::string, vec2> defendersFinalPosition;
  OrderedMap<std::string, float> attackersFinalLife;
  OrderedMap<std::string, float> defendersFinalLife;
  DESCRIBED(ReplayVerificationInfo)
};

// A recorded fight: the player's inputs and check marks, by tick of the fight's logical clock.
struct ReplayMatchInfo {
  std::map<int, std::vector<ReplayAction>> replayActionsDictionary;
  std::map<int, ReplayVerificationInfo> replayVerificationsMarks;

  bool ThereIsReplay() const;
  DESCRIBED(ReplayMatchInfo)
};
