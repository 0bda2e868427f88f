#pragma once
#include "rules/fight/skills/StatsBoostAction.h"

// Every enemy goes for its user first while it lasts.
class TauntAction : public StatsBoostAction {
 public:
  float healthToDiscardThisSkillForAI = 0.5f;
  float nornalizedHealthDiffToIgnoreThisSkillForAI = 0.4f;
  DESCRIBED_CLASS(TauntAction)
  void StartExecutingAction(Callback callback) override;
  void RemoveAction(bool manual, bool destroyAuto) override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 private:
  void SetPriority(Arena& arena);
};

// Also stores the damage that its user takes.
class TauntAcumulatedDamageAction : public TauntAction {
 public:
  AssetRef<PassiveSkillSO> accumulateDamageSkill;
  DESCRIBED_CLASS(TauntAcumulatedDamageAction)
  void StartExecutingAction(Callback callback) override;
};

// Also takes away the weakness of its user's back, for the rest of the fight.
class TauntBackDefenseAction : public TauntAction {
 public:
  DESCRIBED_CLASS(TauntBackDefenseAction)
  void StartExecutingAction(Callback callback) override;
};
