#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/HeldItem.h"

class ThrowableObject;

// Throws something at one enemy. What its clip brings along are the conditions of the skill's level.
class ThrowActionController : public ActionController {
 public:
  static constexpr const char* throwablesPath = "Weapons/Throwable";
  std::string throwablePrefabName;
  bool interruptEnemyStep = false;
  float healthUmbralForAIWeightWheninterruptEnemyStep = 0.25f;
  DESCRIBED_CLASS(ThrowActionController)

  void StartExecutingAction(Callback callback) override;
  void Interrupt() override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  bool CanBeInterrupted() const override { return canBeInterrupted_; }

 private:
  void Throw(const ThrowableObject& original);
  void HandleOnCollision(AbstractFighter& target);
  void ExecuterStruck(AbstractFighter*, AttackTypes, float);
  void ExecuterKilled(Object*);
  void SkillTick();
  Ref<ThrowableObject> newThrowable_;
  HeldItem heldWeapon_;  // gives way to what is thrown
  bool canBeInterrupted_ = true;
};

// Judged by who would be near a confused target.
class ConfusionSkillActionController : public ThrowActionController {
 public:
  DESCRIBED_CLASS(ConfusionSkillActionController)
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
};
