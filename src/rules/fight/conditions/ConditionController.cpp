/*
 * Carries one condition on one fighter from its start to its removal. NewCondition either
 * lengthens the active controller of the same damage type or adds one, and Begin connects it to
 * the events of the fight. Each step that starts runs through DecreaseStep into the countdown; a
 * finished turn lets the actions work, and no steps left leads to RemoveCondition, which undoes
 * what Begin did to the target. The flag removed_ makes that happen once, whichever event comes
 * first.
 */
#include "rules/fight/conditions/ConditionController.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"

DESCRIBE(AbstractDamageConditionAction) {}
DESCRIBE(ConditionController) { type.Base<Component>(); }

// One controller per damage type. On a merge only the time of the new entry counts; executer and
// value stay those of the first.
void ConditionController::NewCondition(AbstractFighter* executer, AbstractFighter& target,
                                       const DamageConditionEntry& entry) {
  if (auto* active = target.Conditions.GetActiveConditionController(entry.damageCondition->damageType))
    active->MergeControllers(entry);
  else
    target.object->Add<ConditionController>().Begin(executer, target, entry);
}

void ConditionController::Begin(AbstractFighter* executer, AbstractFighter& target, const DamageConditionEntry& entry) {
  entry_ = entry;
  Executer = executer;
  Target = target;
  // Fractions are cut off: 2.9 becomes 2 turns.
  timeToExpire_ = int(entry.time);
  SetCounters(timeToExpire_);
  TurnsManager::OnTurnStepStarts.Add(this, &ConditionController::StepStarts);
  AbstractFighter::OnKilled.Add(this, &ConditionController::FighterKilled);
  target.Conditions.RegisterConditionController(*this);
  for (auto& modifier : entry_.damageCondition->statModifiers) target.MyStats->RegisterStatModifier(modifier, 0);
  for (const std::string& kind : entry_.damageCondition->actions) {
    const Type* type = Type::Find(kind);
    // The cast below is valid only for a type that derives from the action class and can be
    // created. An unknown name is logged and the others still work.
    if (!type || !type->create || !type->Is(AbstractDamageConditionAction::StaticType())) {
      Log::Error("[ERROR] The condition {0} names no action that exists: {1}", entry_.damageCondition->name, kind);
      continue;
    }
    auto& action = actions_.emplace_back(static_cast<AbstractDamageConditionAction*>(type->create().release()));
    action->ConditionAppliedAction(entry_, executer, target);
  }
  target.OnAttackReceived.Add(this, &ConditionController::TargetAttacked);
  target.MyArena->OnShowingResults.Add(this, &ConditionController::ResultsShown);
  target.MyArena->OnFighterRemoved.Add(this, &ConditionController::FighterRemoved);
}

// Takes the longer time, not the sum, and starts it anew. Begun with 3 turns, with 1 left and
// merged with 2, it has 3 again.
void ConditionController::MergeControllers(const DamageConditionEntry& entry) {
  timeToExpire_ = int(std::max(float(timeToExpire_), entry.time));
  SetCounters(timeToExpire_);
  OnUpdated.Raise(*this, true);
}

void ConditionController::SetCounters(int totalTurns) { countdown_.Set(*Target->MyArena, totalTurns); }

void ConditionController::RunTurn() {
  for (auto& action : actions_)
    if (!removed_ && Target) action->ConditionTurnStepAction(entry_, Executer, *Target);
  if (!removed_) OnUpdated.Raise(*this, false);
}

// With 2 turns and 3 fighters there are 6 steps, and RunTurn comes at the third and the sixth. The
// removal follows it, so the last turn still takes effect.
void ConditionController::DecreaseStep() {
  if (Target && countdown_.StepStarts(*Target->MyArena)) RunTurn();
  if (countdown_.Steps() < 1) RemoveCondition();
}

void ConditionController::DecreaseTurns(int turns) {
  // The sign of turns doesn't matter, and the result stops at 0. What is left counts as whole
  // turns again: 3 turns less 2 give one full turn.
  SetCounters(std::max(0, countdown_.Turns() - std::abs(turns)));
  bool isDeadly = std::ranges::any_of(actions_, [&](auto& action) { return action->IsDeadly(entry_, *Target); });
  if (isDeadly)  // a cure may hurt, but doesn't kill
    OnUpdated.Raise(*this, false);
  else
    RunTurn();
  if (countdown_.Steps() < 1) RemoveCondition();
}

// The death of another fighter only takes his steps out of the countdown, so that turns keep their
// length.
void ConditionController::FighterKilled(AbstractFighter& who) {
  if (&who == Target) return RemoveCondition();
  if (Target) countdown_.FighterKilled(*Target->MyArena, who);
}

void ConditionController::TargetAttacked(AbstractFighter*, AttackTypes type, float) {
  // Traps, walls and conditions don't count as attacks here; a bleeding fighter would otherwise
  // lose such a condition at the next tick.
  bool ofItself = type == AttackTypes::TRAP || type == AttackTypes::WALL || type == AttackTypes::DAMAGE_CONDITION;
  if (entry_.damageCondition->cancelOnAttacked && !ofItself) RemoveCondition();
}

void ConditionController::ResultsShown() { RemoveCondition(); }

void ConditionController::FighterRemoved(AbstractFighter& who, bool) {
  if (&who != Target) return;
  Log::Info("CONDITION: {0} REMOVED BECAUSE FIGHTER: {1} WAS REMOVED", object->name, who.object->name);
  RemoveCondition();
}

void ConditionController::RemoveCondition() {
  // Several events can end the condition, and a listener of OnRemoved may call back in; each call
  // after the first returns here.
  if (std::exchange(removed_, true)) return;
  // Raised while the modifiers and the registration are still in place on the target.
  OnRemoved.Raise(*this);
  if (Target) {
    for (auto& action : actions_) action->RemoveCondition(entry_, Executer, *Target);
    for (auto& modifier : entry_.damageCondition->statModifiers) Target->MyStats->UnregisterStatModifier(modifier, 0);
    Target->Conditions.UnregisterConditionControllers(*this);
    Target->OnAttackReceived.Remove(this, &ConditionController::TargetAttacked);
  }
  Remove();
}

// A call of RemoveCondition after this does nothing more to the target.
void ConditionController::OnDestroy() { removed_ = true; }
