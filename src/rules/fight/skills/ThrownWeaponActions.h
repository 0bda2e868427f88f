#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/HeldItem.h"

class HitActionController;
class ThrowableChakram;
class ThrowableHammer;

// What a weapon has in common that is thrown and comes back to its hand. The clip runs as fast as the flight needs.
class ReturningWeaponAction : public ActionController {
 public:
  std::string thrownTemplate;       // path of the copy that flies
  float m_referenceTimeFlying = 1;  // the clip's own speed fits this flight
  std::string m_throwSound;
  std::string m_hitSound;
  std::string m_grabSound;
  DESCRIBED_CLASS(ReturningWeaponAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;

 protected:
  virtual bool IsInLeftHand() const = 0;
  virtual void Throw(Object& copy) = 0;
  void ThrowWithClip();
  void MatchClipTo(float flyingTime);
  void Strike(AbstractFighter& enemy, float share);
  void TakeBack();  // the weapon itself is in the hand again
  void EndAfterCatch(float seconds);
  void End() {
    if (!hasFinished_) EndAction();
  }
  vec3 Hand() const { return RaisedHand(*Executer, IsInLeftHand()); }
  void PlayAtHand(const std::string& sound) const;

 private:
  void ExecuterKilled(Object*) { End(); }
  void PutCopyAway();
  HeldItem held_;
  Ref<Object> copy_;
};

// The hammer strikes everybody on its way out, once each, and nobody who is in the air. Beside its target it is not
// thrown at all.
class HammerThrowActionController : public ReturningWeaponAction {
 public:
  static constexpr float RETURN_HEIGHT = 3;
  static constexpr float REFERENCE_DISTANCE = 16;  // from here on the flight takes its longest time
  float m_minTimeFlying = 0.5f, m_maxTimeFlying = 1;
  float m_healthUmbralForAIWhenOneEnemy = 0.3f;
  std::string m_lightningParticles;
  DESCRIBED_CLASS(HammerThrowActionController)
  void StartExecutingAction(Callback callback) override;
  void PlayActionAnim(bool playDefault) override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  bool IsInLeftHand() const override { return false; }
  void Throw(Object& copy) override;

 private:
  void EnemyHitCallback(AbstractFighter& enemy);
  void LastDeath(bool, bool, bool) { End(); }
  std::vector<const AbstractFighter*> attackedEnemies_;
  Ref<HitActionController> meleeAttackAction_;
  float flyingTime_ = 1;
};

// The blade visits its target first and then the enemies around its thrower, those near the target before the others.
class ChakramActionController : public ReturningWeaponAction {
 public:
  int m_maxTargetsLimit = 10;
  float m_damageReductionAfterFirstHit = 0.75f;
  float m_minFlyingTime = 0.4f, m_maxFlyingTime = 1;
  float m_referenceDistanceInMeters = 10;  // takes the reference time
  float m_enemyHealthUmbralForAI = 0;
  std::string m_chakramReturnGrabParticles;
  DESCRIBED_CLASS(ChakramActionController)
  void StartExecutingAction(Callback callback) override;
  bool CanBeInterrupted() const override { return canBeInterrupted_; }
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  bool IsInLeftHand() const override { return true; }
  void Throw(Object& copy) override;

 private:
  std::vector<vec3> GetChakramTargetPositionsOrderedByDistance() const;
  void ChakramPositionReachedCallback(vec3 position, int positionIndex, bool finalPosition);
  std::vector<vec3> enemiesPositions_;
  bool canBeInterrupted_ = false;
};
