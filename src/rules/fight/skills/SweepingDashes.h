#pragma once
#include "rules/fight/skills/DashAction.h"

// Runs that hit whoever they pass, each once.
class SweepingDash : public DashAction {
 public:
  int pushedCells = 2;
  float distanceHitCheck = 1;        // metres to either side, along the arena's x
  bool endWhenMovementEnds = false;  // with the clip's landing, else with the run
  DESCRIBED_CLASS(SweepingDash)
  void StepAction() override;

 protected:
  bool EndsWithRun() const override { return !endWhenMovementEnds; }
  virtual void SweepHit(AbstractFighter& enemy) = 0;
  void Sweep();
  bool FirstTime(AbstractFighter& enemy);

 private:
  std::vector<const AbstractFighter*> enemiedPushed_;
};

// Shoves them aside; those who have no room there fall.
class DashActionWithShove : public SweepingDash {
 public:
  float m_endActionDelay = 0;
  DESCRIBED_CLASS(DashActionWithShove)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;

 protected:
  void SweepHit(AbstractFighter& enemy) override;
};

// Cuts them, and at its end everybody around.
class DashActionWithCyclone : public SweepingDash {
 public:
  DESCRIBED_CLASS(DashActionWithCyclone)
  void StartExecutingAction(Callback callback) override;

 protected:
  void HitAction() override;
  void SweepHit(AbstractFighter& enemy) override;
  void ExecuterStruck(AbstractFighter* attacker, AttackTypes type, float damage) override;
};

// Runs into an enemy, throws it over the shoulder to where the run began, and takes its place.
class DashShovePutBackAction : public DashActionWithShove {
 public:
  static constexpr float DISTANCE_UMBRAL_TO_STOP = 0.2f;
  static constexpr float TARGET_ANIMATOR_SPEED = 2;
  static constexpr const char* FALL_SPEED = "hitMoveThroughSpeedMod";
  float enemyThrowTime = 1;
  Curve flyMovementCurve = Curve::Through({{0, 0}, {1, 1}});
  float throwHeight = 3;
  bool rotateAtTheEnd = false;
  DESCRIBED_CLASS(DashShovePutBackAction)
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void EndAction() override;

 protected:
  bool EndsWithRun() const override { return false; }
  void HitAction() override;

 private:
  enum class Phase { RUNNING, HOLDING, TURNING };
  void SkillHit();
  void ThrowEnemy();
  void Fly();
  void EnemyThrowEnds();
  void TakePlace();
  void LookAtNearestenemyBeforeEnd();
  bool TargetIsHeld() const { return Target && !Target->IsDead() && Target->GetPoint() == originalTargetPoint_; }
  Phase phase_ = Phase::RUNNING;
  int hitsCounter_ = 0;
  bool throwingEnemy_ = false;
  float time_ = 0, originalTargetAnimatorSpeed_ = 1;
  vec3 from_{0}, reached_{0};
  HexCoord originalPoint_, originalTargetPoint_;
};
