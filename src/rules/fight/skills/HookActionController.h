#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/HeldItem.h"
#include "rules/fight/skills/HookController.h"

// Hooks an enemy and pulls it through all that lies between, to the cell before its user; the other variant welcomes it
// there with a blow.
class HookActionController : public ActionController {
 public:
  static constexpr float ALLY_LOW_HEALTH_UMBRAL = 0.35f, EXECUTER_HEALTH_UMBRAL = 0.5f;
  static constexpr float ENEMY_HEALTH_UMBRAL_1 = 0.15f, ENEMY_HEALTH_UMBRAL_2 = 0.05f;
  std::string hookControllerPrefab;  // path of the hook's template
  bool hasFinalHit = false;
  std::string launchHookSound;
  std::string pullHoookSound;
  DESCRIBED_CLASS(HookActionController)

  void InitializeAction(std::shared_ptr<SerializableAction> action, int level, AbstractFighter& executer,
                        AbstractFighter* target, vec3 targetPosition) override;
  std::string DoErrorsCheckBeforeApply() override;
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 private:
  void SkillHit();
  void LaunchHook();
  void HookGrab();
  void Pull();
  void HookReturned();
  void FinalHitWithDamage();
  bool TargetIsCaught() const;
  std::optional<HexCoord> FreeCellBeforeMe() const;
  // 0: nothing on the way; 1: a trap; none: a trap with no free way behind it.
  std::optional<int> TrapsOnTheWay(const AbstractFighter& executer, const AbstractFighter& target) const;
  void ExecuterStruck(AbstractFighter*, AttackTypes, float) {
    if (!hasFinished_) EndAction();
  }
  void TargetStruck(AbstractFighter* attacker, AttackTypes, float);
  Ref<HookController> hookController_;
  HeldItem leftHandItem_, rightHandItem_;
  int skillHitCounter_ = 0;
  bool hasHookReturned_ = false;
  bool hitDone_ = false;
};
