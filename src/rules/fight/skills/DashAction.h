#pragma once
#include "rules/fight/AttackResult.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillStrike.h"

class QevGridCell;

// A run in a straight line, to a free cell or up to an enemy; whoever stands in the way becomes the target. The clip's
// curve says how much of the way is done, and again how much of the way back to the middle of the cell.
class DashAction : public ActionController {
 public:
  static constexpr float IN_AIR_ROTATION_SPEED = 40;
  static constexpr const char* SEED_ID = "DashAction";
  static constexpr const char* NO_POSITION_FOUND_ERROR = "INVALID_DASH_POSITION_ERROR";
  static constexpr const char* CURVE = "movementCurveControlled";
  int minDistanceForDisplacement = 1;
  bool requireEnemyTarget = false;
  bool goThroughEnemies = false;  // those that can be pushed
  bool CanInterrupted = true;
  bool endActionWhenReturnToPosition = true;
  std::string m_teleportAction;  // path of the template that finds the computer's aim
  DESCRIBED_CLASS(DashAction)

  struct Goal {
    HexCoord point;
    AbstractFighter* target = nullptr;
  };
  struct Ends {
    std::vector<HexCoord> points;  // none: there is no way
    AbstractFighter* target = nullptr;
  };
  Ends FindEnds(const AbstractFighter& executer, AbstractFighter* targetEnemy, vec3 targetPosition) const;
  // Where it would end. Among several cells one draw decides.
  std::optional<Goal> GetValidAttackPosition(AbstractFighter& executer, AbstractFighter* targetEnemy,
                                             vec3 targetPosition) const;

  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  vec3 GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const override;
  bool CanBeInterrupted() const override { return !goToCord && !returnToPosition && CanInterrupted; }

 protected:
  virtual void HitAction() {}
  virtual bool Strikes() const { return false; }  // the clip's blow is waited for
  virtual bool EndsWithRun() const { return !Strikes(); }
  virtual void ExecuterStruck(AbstractFighter*, AttackTypes, float);
  void ReturnToPosition();
  bool IsBeside(const AbstractFighter& fighter) const {
    return HexCoord::Distance(validTargetPoint, fighter.GetPoint()) == 1;
  }
  void End() {
    if (!hasFinished_) EndAction();
  }
  HexCoord validTargetPoint;
  bool goToCord = false;
  bool returnToPosition = false;
  bool returnToPositionCompleted = false;

 private:
  void StartDashAttack();
  void Run();
  void Return();
  void ExecuterKilled(Object*) { End(); }
  void SkillTick();
  Ref<QevGridCell> validTargetCell_;
  Ref<AbstractFighter> enemyToLookAt_;
  vec3 originalPosition_{0}, originalHitPosition_{0};
  CellTicks ticks_;
  bool preRotated_ = false;
};

// Ends the run with a blow.
class DashActionWithAttack : public DashAction {
 public:
  DESCRIBED_CLASS(DashActionWithAttack)

 protected:
  void HitAction() override;
  bool Strikes() const override { return true; }
};

// Ends it with a shove.
class DashActionWithPush : public DashAction {
 public:
  std::string chargeAction;  // the template whose judgement the computer borrows
  float damageMultiplier = 0.5f;
  DESCRIBED_CLASS(DashActionWithPush)
  float DamageShare(float) const override { return damageMultiplier; }
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  void HitAction() override;
  bool Strikes() const override { return true; }

 private:
  bool pushEnded_ = false;
};
