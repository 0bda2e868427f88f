/*
 * Splits a condition into a controller, which keeps time and listens to the fight, and actions,
 * which do the work. The controller creates its actions by name from the condition's list and owns
 * them. It calls each once on applying, then at its turns, and once more at removal if the target
 * still exists.
 */
#pragma once
#include "engine/world/component.h"
#include "rules/fight/AttackResult.h"
#include "rules/fight/TurnCountdown.h"
#include "rules/items/effects/DamageCondition.h"

class Arena;
class ITurnTarget;

// What a condition does: when it is applied, once a turn, and when it ends. Kinds register by name.
class AbstractDamageConditionAction : public Described, public Mortal {
 public:
  // Called once from Begin. A merge doesn't call it again, so an effect set here must last until
  // RemoveCondition.
  virtual void ConditionAppliedAction(const DamageConditionEntry& condition, AbstractFighter* executer,
                                      AbstractFighter& target) {}
  // Comes when a turn is over, and also when DecreaseTurns shortens the condition without a deadly
  // outcome.
  virtual void ConditionTurnStepAction(const DamageConditionEntry& condition, AbstractFighter* executer,
                                       AbstractFighter& target) {}
  // Has to take back whatever ConditionAppliedAction changed for the duration.
  virtual void RemoveCondition(const DamageConditionEntry& condition, AbstractFighter* executer,
                               AbstractFighter& target) {}
  // Whether its next turn would kill the target.
  virtual bool IsDeadly(const DamageConditionEntry& condition, const AbstractFighter& target) const { return false; }
  static const Type& StaticType();
  static void Describe(TypeBuilder<AbstractDamageConditionAction>& type);
};

// One active condition on a fighter.
class ConditionController : public Component {
 public:
  Event<ConditionController&> OnRemoved;
  // The flag is true for a merge and false after a turn has run or DecreaseTurns has spared the
  // target one.
  Event<ConditionController&, bool> OnUpdated;  // by a merge
  // May become empty before the controller ends, hence the checks before use.
  Ref<AbstractFighter> Target;
  Ref<AbstractFighter> Executer;
  DESCRIBED_CLASS(ConditionController)

  static void NewCondition(AbstractFighter* executer, AbstractFighter& target, const DamageConditionEntry& entry);
  void MergeControllers(const DamageConditionEntry& entry);
  void SetCounters(int totalTurns);
  void RemoveCondition();
  DamageTypes GetDamageType() const { return entry_.damageCondition->damageType; }
  const DamageConditionEntry& GetEntry() const { return entry_; }
  // Whole turns left, though returned as a float.
  float GetTurns() const { return float(countdown_.Turns()); }
  float GetTime() const { return GetTurns(); }
  float GetSteps() const { return float(countdown_.Steps()); }
  void DecreaseStep();
  void DecreaseTurns(int turns);

 protected:
  void OnDestroy() override;

 private:
  void Begin(AbstractFighter* executer, AbstractFighter& target, const DamageConditionEntry& entry);
  void StepStarts(ITurnTarget*) { DecreaseStep(); }
  void FighterKilled(AbstractFighter& who);
  void TargetAttacked(AbstractFighter* other, AttackTypes type, float damage);
  void ResultsShown();
  void FighterRemoved(AbstractFighter& who, bool isPlayer);
  void RunTurn();

  // Its time is that of the first entry; merges change timeToExpire_ instead.
  DamageConditionEntry entry_;
  // The longest duration given so far, not what is left; that is in countdown_.
  int timeToExpire_ = 0;
  TurnCountdown countdown_;
  bool removed_ = false;
  // Each controller has its own instances, so an action may keep state for its target, as
  // ArmorBreakConditionAction does.
  std::vector<std::unique_ptr<AbstractDamageConditionAction>> actions_;
};
