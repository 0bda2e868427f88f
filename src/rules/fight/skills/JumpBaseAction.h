#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillStrike.h"

class QevGridCell;

// A flight over all that lies between, to the aimed cell or the best free one beside it. Traps do not see who flies.
class JumpBaseAction : public ActionController {
 public:
  static constexpr float IN_AIR_ROTATION_SPEED = 40;
  static constexpr const char* NO_SPACE_ERROR = "NO_SPACE_TO_JUMP_ERROR";
  int minDistanceForDisplacement = 1;  // nearer ones are jumps on the spot
  bool endsWithAttack = false;         // with the clip's blow instead of the landing
  bool m_avoidRotation = false;
  DESCRIBED_CLASS(JumpBaseAction)

  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  bool CanBeInterrupted() const override { return !goToCord && !striking_; }
  virtual void HitAction() { End(); }
  virtual std::optional<HexCoord> GetValidAttackPosition(const AbstractFighter& executer, const AbstractFighter* target,
                                                         vec3 targetPosition) const;

 protected:
  virtual bool PrefersEnemies() const { return false; }  // lands where it touches the most of them
  void End() {
    if (!hasFinished_) EndAction();
  }
  HexCoord validTargetPoint;
  vec3 originalPosition{0};
  bool goToCord = false;  // in the air

 private:
  void StartJumpAttack();
  void Land();
  void ExecuterStruck(AbstractFighter*, AttackTypes, float);
  void ExecuterKilled(Object*) { End(); }
  void SkillTick();
  Ref<QevGridCell> validTargetCell_;
  Ref<AbstractFighter> enemyToLookAt_;
  CellTicks ticks_;
  float timeCounter_ = 0;  // normalised
  float movementTime_ = 1;
  bool speedModifierPositive_ = false;
  bool striking_ = false;  // what comes back of the blow does not break it off
};

// Lands with a blow on the target.
class AttackWithJumpNormal : public JumpBaseAction {
 public:
  DESCRIBED_CLASS(AttackWithJumpNormal)
  void HitAction() override;
};

// Lands with a blow on everybody around, who fly back or fall down.
class AreaAttackAction : public JumpBaseAction {
 public:
  float damageMultiplier = 0.5f;
  bool actionValueIsPushCells = true;  // else the level's value scales the damage
  bool groundTargets = false;          // without a push they are thrown down
  DESCRIBED_CLASS(AreaAttackAction)
  float DamageShare(float value) const override { return actionValueIsPushCells ? damageMultiplier : value; }
  void HitAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  bool FindsAnybody(const AbstractFighter& executer, const SkillScriptableObject&) const override {
    return !EnemiesWithin(executer, 1, true).empty();
  }

 protected:
  bool PrefersEnemies() const override { return true; }

 private:
  void Strike(AbstractFighter& enemy);
  void ReactionEnded();
  int expectedReactions_ = 0;  // pushes and falls that are waited for
};

// Jumps onto the target and shoves it to where its user came from.
class JumpWithPushAction : public JumpBaseAction {
 public:
  float damageMultiplier = 0.5f;
  float m_thresold_01 = 0.7f;
  float m_thresold_02 = 0.3f;
  DESCRIBED_CLASS(JumpWithPushAction)
  float DamageShare(float) const override { return damageMultiplier; }
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  void HitAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  std::optional<HexCoord> GetValidAttackPosition(const AbstractFighter& executer, const AbstractFighter* target,
                                                 vec3 targetPosition) const override;

 private:
  static bool CanBeMoved(const AbstractFighter& target, float cells);
};

// Only moves its user, away from trouble or behind an enemy.
class TeleportAction : public JumpBaseAction {
 public:
  DESCRIBED_CLASS(TeleportAction)
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  vec3 GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const override;

 private:
  static std::optional<bool> WantsToFlee(AbstractFighter& executer, std::string& error);
};
