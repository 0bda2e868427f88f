#pragma once
#include "data/enums/EquipableSubType.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/stats/FighterStats.h"

// Passive effects that shape figures for as long as they run.

// The factor that an effect holds on one stat: a new one takes the place of the old one, and the stat never drifts.
class AppliedFactor {
 public:
  void Set(AbstractFighter& who, StatType stat, float factor);
  float Get() const { return factor_; }

 private:
  float factor_ = 1;
};

// A stat grows with every hit that its owner lands, or takes.
class HitBoostAction : public PassiveActionController {
 public:
  AssetRef<FighterStatSO> stat;
  bool boostOnDamageReceived = false;
  float clampMaxValue = 3;
  DESCRIBED_CLASS(HitBoostAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;

 private:
  void CombatStarted(Arena& arena);
  void OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
  float GetNewValue() const;
  int attacksCounter_ = 0;
  AppliedFactor applied_;
};

// A stat grows with every skill that one side uses.
class ModifyStatWhenSkillUsedAction : public PassiveActionController {
 public:
  AssetRef<FighterStatSO> m_stat;
  bool m_useWithAllies = false;
  float m_clampMaxValue = 3;
  DESCRIBED_CLASS(ModifyStatWhenSkillUsedAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;

 private:
  void SkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool);
  int skillsCounter_ = 0;
  std::tuple<const void*, const void*, double> lastUse_;  // which skill, by whom, when
  AppliedFactor applied_;
};

// A stat grows with every death on one side.
class FighterDiesBoostAction : public PassiveActionController {
 public:
  AssetRef<FighterStatSO> stat;
  bool boostWhenAllyDie = false;
  DESCRIBED_CLASS(FighterDiesBoostAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;

 private:
  void OnKilled(AbstractFighter& who);
  int deadCounter_ = 0;
  AppliedFactor applied_;
};

// Carries what the player chose before a round, until its fighter dies or the round ends.
class StatBoostForPowerUpsPassiveAction : public PassiveActionController {
 public:
  DESCRIBED_CLASS(StatBoostForPowerUpsPassiveAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;

 private:
  void OwnerKilled(Object*) { End(); }
  void LastDeath(bool, bool, bool) { End(); }
  void End() {
    if (!hasFinished_) EndAction();
  }
};

// Its owner is harder to hit for one class.
class CounterClassSpecializationPassiveAction : public PassiveActionController {
 public:
  FighterTypes increaseDefenseAgainst = FighterTypes::DUAL_WEAPON;
  DESCRIBED_CLASS(CounterClassSpecializationPassiveAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;

 private:
  void CombatStarted(Arena& arena);
  AttackResultPtr EnemyPreAttack(AttackResultPtr result);
};

// Its level's modifiers count only with a weapon of one kind in the right hand.
class WeaponSpecializationPassiveAction : public PassiveActionController {
 public:
  EquipableSubType applyForSubtype = EquipableSubType::NONE;
  DESCRIBED_CLASS(WeaponSpecializationPassiveAction)
  bool CanApplyActionForCombat(const AbstractFighter& fighter) const override;
  bool CanApplyActionForCity(const FighterData& fighter) const override;
};

// Lowers the chance of its owner to suffer from conditions.
class DamageConditionResistancePassiveAction : public PassiveActionController {
 public:
  std::vector<DamageReductionModifierSO::DamageReductionModifierSV> damageReductions;
  bool ignoreActionValue = false;  // none of them can take hold at all
  DESCRIBED_CLASS(DamageConditionResistancePassiveAction)
  void StartExecutingAction(Callback callback) override;
  void End() {
    if (!hasFinished_) EndAction();
  }
  void EndAction() override;

 private:
  void ChangeImmunities(int by);
};
