#pragma once
#include "rules/fight/TurnCountdown.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/IDebuffable.h"

class DamageConditionResistancePassiveAction;
class ITurnTarget;
class SkillAIDirectorAddon;

// An effect that lasts a number of turns. What it changes is in its skill's level.
// Kinds add something on top.
class StatsBoostAction : public ActionController, public IDebuffable {
 public:
  int fixedTurns = 0;
  bool useFixedTurns = false;  // in place of the level's value
  DESCRIBED_CLASS(StatsBoostAction)

  void StartExecutingAction(Callback callback) override;
  std::string GetReadableEffect(bool positive) const override;
  void MergeWith(ActionController& other) override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void ReductionCounter(int quantity) override;
  virtual void TurnAction() {}  // a turn has passed
  void SetCounters(int totalTurns);
  float GetTurns() const { return float(countdown_.Turns()); }
  float GetSteps() const { return float(countdown_.Steps()); }

 protected:
  int GetDuration(float value) const { return useFixedTurns ? fixedTurns : int(value); }
  void End() {
    if (!hasFinished_) EndAction();
  }

 private:
  void StepStarts(ITurnTarget* who);
  void FighterKilled(AbstractFighter& who);
  void EndActionIfNeed();
  TurnCountdown countdown_;
};

// Gives or takes life at its start and with every turn.
class HealOverTimeAction : public StatsBoostAction {
 public:
  std::string specialParticleSystem;
  float m_healPercentAtStart = 0;
  float m_healPercentLowPriorityAI = 0.5f;
  float m_healPercentMediumPriorityAI = 0.3f;
  float m_healPercentHightPriorityAI = 0.15f;
  DESCRIBED_CLASS(HealOverTimeAction)
  void StartExecutingAction(Callback callback) override;
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  void TurnAction() override;

 private:
  void AddLife(float share);
};

// Traps do its user no harm.
class DodgeTrapAction : public StatsBoostAction {
 public:
  static constexpr const char* DODGE_KEY = "_DODGE";
  int m_aiRadiusCheck = 2;
  DESCRIBED_CLASS(DodgeTrapAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 private:
  void TrapDodged();
};

// Nothing moves its user, and conditions find less hold: a passive of its own runs beside it.
class CantBePushedAction : public StatsBoostAction {
 public:
  static constexpr int RADIUS = 2;
  std::shared_ptr<SkillAIDirectorAddon> surroundedAddonHelper;
  std::string conditionsResistanceAction;  // path of the passive's template
  DESCRIBED_CLASS(CantBePushedAction)
  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 private:
  Ref<DamageConditionResistancePassiveAction> resistance_;
};
