#pragma once
#include "rules/fight/AttackResult.h"

// Turns one attack of one fighter on one target into its outcome. Nothing here moves anybody or takes any life. The
// order of draws is part of the rules.
class AttackRules {
 public:
  // 1 to 5 successes for a hit, -1 to -6 for a failure.
  static int RollDiceForSucceses(AbstractFighter& attacker, AbstractFighter& attacked, AttackTypes attackType);
  static bool RollDiceForCritic(const AbstractFighter& owner, const AbstractFighter& attacker, AttackTypes attackType);
  // The owner is the fighter that rolled; its class's tables apply, whoever the outcome belongs to.
  static AttackResultPtr GenerateAttackResult(AbstractFighter& owner, AbstractFighter& target, int successes,
                                              AttackTypes attackType);
  // Strikes or receives a staged killing blow, which goes on to its end: whoever broke it off would leave somebody
  // between life and death.
  static bool IsInStagedDeath(const AbstractFighter& fighter);
};
