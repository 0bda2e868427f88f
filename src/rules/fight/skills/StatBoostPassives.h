#pragma once
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/fight/skills/StackingPassives.h"

class ITurnTarget;

// Watches who comes near the owner of an area's passive skill, and gives it to them. One for each such skill, beside
// its owner.
class PassiveAreaActionHelper : public Component {
 public:
  static void CreatePassiveAreaActionHelper(AbstractFighter& executer, PassiveSkillSO& skill);
  static void CreatePassiveAreaActionHelper(AbstractFighter& executer, PassiveSkillSO& skill, int level);
  DESCRIBED_CLASS(PassiveAreaActionHelper)

 protected:
  void OnFrame() override { Check(false); }

 private:
  void FighterAdded(AbstractFighter&, bool) { Check(true); }
  void Check(bool force);
  bool IsInside(const AbstractFighter& other) const;
  bool Reaches(const AbstractFighter& other) const;
  void Apply(AbstractFighter& to);
  Ref<AbstractFighter> executer_;
  PassiveSkillSO* skill_ = nullptr;
  int skillLevel_ = 0;
  float skillArea_ = -1;
  std::optional<HexCoord> cachedPosition_;
};

// What such an area does to one fighter in it. Copies of the same skill count less, the strongest first.
class AreaBoostAction : public PassiveActionController {
 public:
  StatType statTypeToModify = StatType::DEFENSE;
  AssetRef<StackSkillMultiplicatorTable> stackMultiplicator;
  DESCRIBED_CLASS(AreaBoostAction)
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void RemoveAction(bool manual, bool destroyAuto) override;
  float GetEffect(bool positive) const;  // of all copies together, or of the others
  float GetValue() const { return Action->value - 1; }
  std::string GetReadableEffect(bool positive) const override;

 private:
  std::vector<AreaBoostAction*> Copies() const;
  float FactorAtRank(size_t rank) const;
  void SetFactors() const;
  void OwnerKilled(Object*);
  void FighterRemoved(AbstractFighter& who, bool);
  AppliedFactor applied_;
};

// A stat that is better for every ally in the fight.
class CompanayBoostAction : public PassiveActionController {
 public:
  AssetRef<FighterStatSO> stat;
  bool alliesIncreaseEffect = true;
  DESCRIBED_CLASS(CompanayBoostAction)
  void StartExecutingAction(Callback callback) override;
  void RemoveAction(bool manual, bool destroyAuto) override;
  std::string GetReadableEffect(bool positive) const override;

 protected:
  virtual float GetFinalValue() const;

 private:
  void CalculateBoostBasedOnAllues();
  void FighterAdded(AbstractFighter& who, bool);
  void FighterRemoved(AbstractFighter& who, bool);
  void FighterKilled(AbstractFighter& who) { FighterRemoved(who, true); }
  AppliedFactor applied_;
};

// A stat that is better for every enemy more than there are friends.
class IAmAloneBoostAction : public CompanayBoostAction {
 public:
  DESCRIBED_CLASS(IAmAloneBoostAction)

 protected:
  float GetFinalValue() const override;
};

// A stat that changes with the life that its owner has lost.
class StatModifyWithHealthAction : public PassiveActionController {
 public:
  AssetRef<FighterStatSO> stat;
  Curve inverseMultiplierForHealth;  // of the share of life that is lost
  DESCRIBED_CLASS(StatModifyWithHealthAction)
  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;

 private:
  float ValueAt(float life) const;
  void LifeChanged(LifeModule& life, float now, float before, float share);
  AppliedFactor applied_;
};

// A chance to get life back with a blow.
class GetHealthOnAttackAction : public PassiveActionController {
 public:
  static constexpr const char* SEED_ID = "GetHealthOnAttackAction";
  std::vector<AttackTypes> m_attackTypes;
  float m_delayToLabel = 0;  // any delay is a third of a second
  float m_percentageOfTrigger = 1;
  DESCRIBED_CLASS(GetHealthOnAttackAction)
  void StartExecutingAction(Callback callback) override;

 private:
  AttackResultPtr OnAttack(AttackResultPtr result);
  void Heal();
};
