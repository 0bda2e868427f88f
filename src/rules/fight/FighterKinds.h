#pragma once
#include "rules/fight/AbstractFighter.h"

// The classes: what a number of successes, or of failures, means for each.
class ClassFighter : public AbstractFighter {
 public:
  struct Row {
    int pushedCells = 0;
    int fleePoints = 0;
    bool critical = false;  // registers damageModifierOnCritic
    bool extraAttack = false;
    DESCRIBED(Row)
  };
  // By successes from 1 to 5 and failures from 2 to 6; a single failure is a block.
  std::vector<Row> attackRows;
  std::vector<Row> defenseRows;
  DamageConditionEntry damageModifierOnCritic;

  void CheckAttackResultTable(AttackResult& result) override;
  void CheckDefenseResultTable(AttackResult& result) override;
  DESCRIBED_CLASS(ClassFighter)

 protected:
  void Apply(const Row& row, AttackResult& result);
};

class ShieldFighter : public ClassFighter {
 public:
  DESCRIBED_CLASS(ShieldFighter)
};
class TwoHandFighter : public ClassFighter {
 public:
  DESCRIBED_CLASS(TwoHandFighter)
};
class DualFighter : public ClassFighter {
 public:
  DESCRIBED_CLASS(DualFighter)
};
// Moves on after its attacks with the points that it has left.
class SpearFighter : public ClassFighter {
 public:
  void CheckAttackResultTable(AttackResult& result) override;
  DESCRIBED_CLASS(SpearFighter)
};

// Each hero answers in its own way.
class HeroFighter : public AbstractFighter {
 public:
  struct AttackResponse {
    AttackTypes attackType = AttackTypes::NORMAL;
    int fleePoints = 0;
    int pushedCells = 0;
    bool adittionFleePoints = false;
    bool registerDamageConditions = false;
    DamageConditionEntry damageModifierOnCritic;
    DESCRIBED(AttackResponse)
  };
  AttackResponse attackResultResponseDefault, attackResultResponse1, attackResultResponse2, attackResultResponse3,
      attackResultResponse4, attackResultResponse5;
  AttackResponse defenseResultResponseDefault, defenseResultResponse1, defenseResultResponse2, defenseResultResponse3,
      defenseResultResponse4, defenseResultResponse5;

  void CheckAttackResultTable(AttackResult& result) override;
  void CheckDefenseResultTable(AttackResult& result) override;
  void ApplyDefenseResultTable(AttackResult& result, const AttackResponse& response);
  DESCRIBED_CLASS(HeroFighter)
};
