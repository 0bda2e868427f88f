#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/items/effects/DamageCondition.h"

// Passive effects that rewrite attacks while they happen.

// Every so many attacks against its owner, one is blocked or dodged.
class AutoBlockOrDodgeNextAttackPassiveAction : public PassiveActionController {
 public:
  static Event<AutoBlockOrDodgeNextAttackPassiveAction&, AttackResultPtr> AutoBlockTriggered;
  bool m_dodge = false;
  std::string m_skillReadyIcon;
  DESCRIBED_CLASS(AutoBlockOrDodgeNextAttackPassiveAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override {
    return std::to_string(positive ? GetAttacksLeft() : 0);
  }
  std::optional<Countdown> GetCountdown() const override { return Countdown{GetAttacksLeft(), m_skillReadyIcon}; }
  int GetAttacksLeft() const { return std::max(0, int(Action->value) - attacksReceived_); }
  // Whether the attack may change sides once it has become an answer.
  bool ModifyNextReceivedAttack(const AttackResultPtr& result);

 private:
  void ListenToEnemies(Arena& arena);
  AttackResultPtr EnemyAttacks(AttackResultPtr result);
  AttackResultPtr OwnAttack(AttackResultPtr result);
  AttackResultPtr CounterReceived(AttackResultPtr result);
  int attacksReceived_ = 0;
};

// Stores what its owner suffers during a taunt, and adds a part of it to the next blow.
class PassiveAccumulatedDamageToTauntAction : public PassiveActionController {
 public:
  AssetRef<ActiveSkillSO> m_tauntSkill;
  DESCRIBED_CLASS(PassiveAccumulatedDamageToTauntAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;
  float CalculateDamageToAdd(float stored) const;

 private:
  void ListenToEnemies(Arena& arena);
  void OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
  AttackResultPtr OwnAttack(AttackResultPtr result);
  AttackResultPtr EnemyAttacks(AttackResultPtr result);
  void StepEnds(ITurnTarget*);
  void RestartCounterAndDestroyIfNecessary();
  ActionController* Taunt() const;
  int ShareOfHealth(float damage) const;
  float totalDamageToAdded_ = 0;
  int percentajeToApply_ = 0;
  bool attackApplied_ = false;
};

// Whoever is blocked or countered by its owner catches a condition; the level's value is how long it lasts.
class ApplyConditionOnAttackReceivedPassiveAction : public PassiveActionController {
 public:
  std::vector<AttackTypes> m_attackTypesFilter;
  DamageConditionEntry m_damageConditionToApply;
  std::string m_particles;
  DESCRIBED_CLASS(ApplyConditionOnAttackReceivedPassiveAction)
  void StartExecutingAction(Callback callback) override;

 private:
  AttackResultPtr OnAttack(AttackResultPtr result);
  void AutoBlocked(AutoBlockOrDodgeNextAttackPassiveAction& by, AttackResultPtr result);
  void ApplyCondition(AbstractFighter* other, const AttackResultPtr& result);
  std::weak_ptr<AttackResult> lastAttackedResult_;
};
