#pragma once
#include "rules/fight/CombatFeedback.h"
#include "rules/fight/skills/ActionController.h"

// Passive effects that answer to one kind of moment: a blow, a death, a round.

// Shows that a passive has acted through its modifiers: its icon stands beside the damage.
class AttackPassiveAction : public PassiveActionController {
 public:
  AttackTypes attackTypeFilter = AttackTypes::NONE;  // any
  FighterTypes attackerTypeFilter = FighterTypes::ALL;
  DESCRIBED_CLASS(AttackPassiveAction)
  void StartExecutingAction(Callback callback) override;

 private:
  AttackResultPtr OnAttack(AttackResultPtr result);
};

class AttackReceivedPassiveAction : public PassiveActionController {
 public:
  AttackTypes attackTypeFilter = AttackTypes::NONE;
  FighterTypes attackerTypeFilter = FighterTypes::ALL;
  DESCRIBED_CLASS(AttackReceivedPassiveAction)
  void StartExecutingAction(Callback callback) override;

 private:
  void OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
};

// Heals its owner whenever somebody falls.
class AddHealthWhenFighterDies : public PassiveActionController {
 public:
  bool allies = false;  // counts deaths on its own side
  DESCRIBED_CLASS(AddHealthWhenFighterDies)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override { return positive ? "" : "SKIP_LABEL"; }

 private:
  void OnKilled(AbstractFighter& who);
};

// Heals once, each time that the passive fires.
class AddHealthPassiveAction : public PassiveActionController {
 public:
  std::string specialParticleSystem;
  DESCRIBED_CLASS(AddHealthPassiveAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override { return positive ? "" : "SKIP_LABEL"; }
};

// Points for the team at the start of each round while its owner takes part.
class TacticPointsAction : public PassiveActionController {
 public:
  DESCRIBED_CLASS(TacticPointsAction)
  void StartExecutingAction(Callback callback) override;
  void RemoveAction(bool manual, bool destroyAuto) override;

 private:
  void Grant(bool = false);
  void OwnerRemoved(AbstractFighter& who, bool);
  bool granted_ = false;
};

// Returns a part of the damage, by chance.
class ReflectDamageAction : public PassiveActionController {
 public:
  float percentOfDamageReflected = 0.5f;
  DESCRIBED_CLASS(ReflectDamageAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override { return positive ? "" : "SKIP_LABEL"; }

 private:
  void OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
};

// Lightning strikes the target of every third skill that its owner uses on enemies.
class LightningStrikePassiveAction : public PassiveActionController {
 public:
  static constexpr int SKILLS_TO_APPLY_EXTRA_ATTACK = 3;
  std::string m_lightningParticle;
  std::string m_lightningSound;
  std::string m_skillReadyIcon;
  DESCRIBED_CLASS(LightningStrikePassiveAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;
  std::optional<Countdown> GetCountdown() const override {
    return Countdown{SKILLS_TO_APPLY_EXTRA_ATTACK - m_skillsUsedCount, m_skillReadyIcon};
  }

 private:
  void SkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool);
  void SkillFinished(ActionController& action);
  void Strike(AbstractFighter& enemy);
  int m_skillsUsedCount = 0;
};

// A chance to use an active skill on oneself, free, when a blow lands.
class PassiveApplyActiveOnAttack : public PassiveActionController {
 public:
  AssetRef<ActiveSkillSO> m_activeSkill;
  DESCRIBED_CLASS(PassiveApplyActiveOnAttack)
  void StartExecutingAction(Callback callback) override;

 private:
  void ListenToEnemies(Arena&);
  void EnemyStruck(AbstractFighter* attacker, AttackTypes type, float damage);
};

// Its owner can't finish off a fighter of the player's.
class CantLoseAction : public PassiveActionController {
 public:
  Curve damageReductionbyLifePercentage;
  DESCRIBED_CLASS(CantLoseAction)
  void StartExecutingAction(Callback callback) override;

 private:
  AttackResultPtr Soften(AttackResultPtr result);
  void FighterAdded(AbstractFighter& fighter, bool isPlayer);
};

// The second and later blows of a series are weaker, and are never countered.
class ExtraAttackPassiveAction : public PassiveActionController {
 public:
  DESCRIBED_CLASS(ExtraAttackPassiveAction)
  void StartExecutingAction(Callback callback) override;

 private:
  AttackResultPtr OnPreAttack(AttackResultPtr result);
};

// Acts through its level's modifiers alone.
class CounterAttackPassiveAction : public PassiveActionController {
 public:
  DESCRIBED_CLASS(CounterAttackPassiveAction)
};
