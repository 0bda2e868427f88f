#pragma once
#include "data/enums/AttackTypes.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;

// The outcome of one attack on one target. After a failed roll the roles are those of the defender's answer.
struct AttackResult {
  AttackTypes attackType = AttackTypes::NONE;
  float damage = 0;
  int successes = 0;  // 1 to 5 for a hit, -1 to -6 for a failure
  Ref<AbstractFighter> target;
  Ref<AbstractFighter> attacker;
  int pushedCells = 0;  // negative: pulled
  float damageModifier = 1;
  int fleePoints = 0;  // cells that the result's attacker may move away
  HexCoord attackerHexpoint;
  HexCoord targetHexPoint;
  int succesiveAttacksCounter = 1;
  bool isCritic = false;
  bool affectsGrounded = false;
  std::function<void()> gain;  // what the roll brings whoever strikes, once the blow has fallen

  bool TargetWillDie() const;
  std::string ToString() const;
};
using AttackResultPtr = std::shared_ptr<AttackResult>;
