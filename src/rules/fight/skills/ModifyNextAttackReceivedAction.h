#pragma once
#include "rules/fight/skills/StatsBoostAction.h"

// The next attacks on its user come out differently: each of a chosen kind spends a charge and is rewritten.
class ModifyNextAttackReceivedAction : public ActionController, public IDebuffable {
 public:
  std::vector<AttackTypes> triggerAttackTypes;    // empty: all
  AttackTypes newAttackType = AttackTypes::NONE;  // keeps its own
  bool resetPushedCells = true;
  bool resetFleePoints = true;
  bool resetDamageModifier = false;
  float damageMultiplier = 1;
  bool showSkillLabelInNextReceivedAttack = false;
  bool consumeOnlyWhenValidAttack = false;
  bool modifyIfStuned = true;
  AssetRef<ActiveSkillSO> skillToCheckError;  // must not run at the same time
  DESCRIBED_CLASS(ModifyNextAttackReceivedAction)

  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string GetReadableEffect(bool positive) const override { return std::to_string(attacksCounter); }
  void MergeWith(ActionController& other) override;
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void ReductionCounter(int quantity) override;
  virtual bool ModifyNextReceivedAttack(AttackResult& result);

 protected:
  int attacksCounter = 0;  // charges left

 private:
  void ListenToEnemies(bool = false);
  AttackResultPtr EnemyAttacks(AttackResultPtr result);
  AttackResultPtr OwnAttack(AttackResultPtr result);
  AttackResultPtr CounterReceived(AttackResultPtr result);
  // What was rewritten into an answer belongs to whoever answers.
  void Rewrite(const AttackResultPtr& result, AttackTypes exchangedFor);
  void SpendCharge();
  void EndAfter(AbstractFighter& attacker);
};

class BlockNextAttackAction : public ModifyNextAttackReceivedAction {
 public:
  DESCRIBED_CLASS(BlockNextAttackAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;

 private:
  bool originalResetAttackPointsValue_ = false;
};

// Scales all damage that the target takes, for some turns.
class ModifyNextAttackDamageAction : public StatsBoostAction {
 public:
  int stepsLength = 2;  // turns
  DESCRIBED_CLASS(ModifyNextAttackDamageAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  void MergeWith(ActionController& other) override;

 private:
  void AttackReceived(AbstractFighter*, AttackTypes, float);
};
