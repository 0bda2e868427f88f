#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/IDebuffable.h"
#include "rules/items/effects/FighterStatModifierSO.h"

class ITurnTarget;

// More movement or attacks: at once in a step that still has some, else with the next step. It ends with the step in
// which they were used.
class ModifyConsumablePointsAction : public ActionController, public IDebuffable {
 public:
  SerializableFighterStatModifier statModifier;
  DESCRIBED_CLASS(ModifyConsumablePointsAction)

  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string GetReadableEffect(bool positive) const override { return positive ? "1" : "0"; }
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void ReductionCounter(int quantity) override;

 protected:
  bool attackDone = false;

 private:
  Routine SelectTargetAgain();
  void MovementEnded(bool enemiesInRange, AbstractFighter& who);
  void StepEnds(ITurnTarget* who);
  void Register(bool on);
  bool statRegistered_ = false;
  bool movementDone_ = false;
};

// Also frees its user from what slows it down.
class MovementIncreaseAction : public ModifyConsumablePointsAction {
 public:
  DamageTypes damageConditionToRemove = DamageTypes::CRIPPLE;
  DESCRIBED_CLASS(MovementIncreaseAction)
  void StartExecutingAction(Callback callback) override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void ReductionCounter(int) override {}
};

// More attacks, and the next ones can't fail.
class ExtraAttackActiveController : public ModifyConsumablePointsAction {
 public:
  DESCRIBED_CLASS(ExtraAttackActiveController)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string GetReadableEffect(bool positive) const override;
  void ReductionCounter(int quantity) override;

 private:
  int SuccesesCalculated(int rolled, AbstractFighter& target);
  int attacksCounter_ = 0;
};

// Gives the rest of a step for skill points of the team; one rest a step, whoever takes it.
class RestAction : public ActionController {
 public:
  static inline int lastStep = -1;
  static void ClearStepCont() { lastStep = -1; }
  float restSeconds = 1.5f;
  DESCRIBED_CLASS(RestAction)

  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override { return positive ? "1" : "0"; }
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  bool ShouldInterrupt() const override;

 private:
  void StepStarts(ITurnTarget* who);
  void Rest();
};
