#pragma once
#include "rules/fight/skills/ActionController.h"

// A ram from where its user stands: half a blow, and the target flies back as many cells as the level says.
class ChargeActionController : public ActionController {
 public:
  float damageMultiplier = 0.5f;
  float lifeUmbral1ForSkillAI = 0.5f;
  float lifeUmbral2ForSkillAI = 0.2f;
  DESCRIBED_CLASS(ChargeActionController)
  float DamageShare(float) const override { return damageMultiplier; }

  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  bool CanBeInterrupted() const override { return true; }

 private:
  void Hit();
  void ExecuterStruck(AbstractFighter*, AttackTypes, float) { End(); }
  void End() {
    if (!hasFinished_) EndAction();
  }
};

// Whether somebody's push along that heading ends badly within so many cells: in a trap, at a wall or over a cliff.
// Traps that others have laid with a skill don't count.
bool EndsBadly(const AbstractFighter& pusher, const AbstractFighter& pushed, float yaw, int cells);
