/*
 * Runs a skill's action and decides when the fighter leaves the state. Enter starts the action and
 * picks one of two endings: with endsWithAction_ the state ends when the action reports its
 * finish, otherwise when the skill's animation is over. A blow can end it sooner if the action
 * allows that, and OnFrame forces the end after a time limit. Exit removes the handlers and
 * cancels an unfinished action that the state was tied to.
 */
#include "rules/fight/states/ExecuteManualAction.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"

namespace FighterStates {

DESCRIBE(ExecuteManualAction) { type.Base<CommonFighterState>(); }

namespace {
// A clip that another one has cut short never tells its moments, so its action would wait for ever.
Routine EndActionAfterItsClip(AbstractFighter& me, Ref<ActionController> action) {
  constexpr float PATIENCE = 2.5f;
  // Only unbroken rest counts: after 2.0 of idling, one busy frame sets the sum back to 0.
  for (float idle = 0; idle < PATIENCE; idle = me.IsIdle() ? idle + me.Step() : 0) co_await NextFrame();
  if (action && !action->HasFinished()) action->EndAction();
}
}  // namespace

ActionController* ExecuteManualAction::GetActionController() const {
  return static_cast<ActionController*>(action_.Get());
}

void ExecuteManualAction::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  interrupted_ = endsWithAction_ = false;
  auto [action, given, duplicated] = parameters.Get<Entry>();
  auto* skill = dynamic_cast<ActiveSkillSO*>(given);
  action_ = action;
  me.StopRoutines();
  if (!me.IsSnapping()) me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(me.GetPoint()));  // out of a dodge
  if (action && action->Target) me.FighterMovementRotation->LookAtPoint(action->Target->object->Position(), true);
  if (skill && action) {
    // forceWaitToAnimationEnds wins over both reasons to end with the action.
    endsWithAction_ = (skill->interrupt || action->ShouldInterrupt()) && !skill->forceWaitToAnimationEnds;
    // Added before the start below, so that a finish within StartExecutingAction is heard. A
    // duplicated action is neither started nor listened to here.
    if (endsWithAction_ && !duplicated) action->OnActionFinishes.Add(this, &ExecuteManualAction::ExitWhenActionEnds);
    me.OnAttackReceived.Add(this, &ExecuteManualAction::OnAttackReceived);
    if (!duplicated) action->StartExecutingAction(nullptr);
    // The start may already have moved the fighter to another state. A routine begun after that
    // would miss the Exit that stops it.
    if (fsm->GetCurrentState() == this)
      waiting_ =
          me.StartRoutine(endsWithAction_ ? EndActionAfterItsClip(me, Ref(action)) : ExitWhenSkillAnimationEnds());
  }
  EnterDone();
}

Routine ExecuteManualAction::ExitWhenSkillAnimationEnds() {
  AbstractFighter& me = *myOwner;
  // Waits for the clip to begin, up to a limit, because a fighter who is still idle would pass the
  // next loop at once.
  for (float waited = 0; me.MyAnimator->Current().tag != "SkillsState" && waited < MAX_TIME_WAITING_ANIMATION_STARTS;
       waited += me.Step())
    co_await EndOfFrame();
  while (!me.IsIdle() && !me.IsGrounded()) co_await EndOfFrame();  // the state's own limit ends this
  if (!me.IsMyTurn() || interrupted_) {
    // He may be in another state by now, and that one must not be replaced.
    if (me.IsExecutingASkill()) me.ChangeStateToIdle();
  } else {
    me.ChangeStateSelectingTarget();
  }
}

void ExecuteManualAction::ExitWhenActionEnds(ActionController&) { ChangeToNextState(); }

void ExecuteManualAction::OnAttackReceived(AbstractFighter*, AttackTypes, float) {
  ActionController* action = GetActionController();
  if (action && action->CanBeInterrupted()) ChangeToNextState();
}

void ExecuteManualAction::ChangeToNextState() {
  if (interrupted_)
    myOwner->ChangeStateToIdle();
  else
    myOwner->ChangeStateSelectingTarget();
}

void ExecuteManualAction::OnFrame() {
  if (fsm->GetTimeInCurrentState() <= SECURITY_TIME_BEFORE_EXIT) return;
  if (ActionController* action = GetActionController()) {
    // The message reads the names of both, so an action that lacks either is cancelled without it.
    if (action->Executer && action->Target)
      Log::Error(
          "[ERROR] Max time excecuting a manual action {0} Executer:{1} Target:{2} exceeded, forcing the action to end "
          "to "
          "continue combat",
          action->object->name, action->Executer->object->name, action->Target->object->name);
    action->CancelAction();
  }
  // Makes ChangeToNextState go idle instead of choosing a new target.
  interrupted_ = true;
  ChangeToNextState();
}

// The step is broken off, not the skill: it still hears the end of a turn that it waits for.
void ExecuteManualAction::Interrupt(ITurnTarget* who) {
  const std::string& name = who->GetGameObject()->name;
  if (ActionController* action = GetActionController())
    Log::Info("EXECUTING MANUAL ACTION: {0} INTERRUPTED BY: {1}", action->object->name, name);
  else
    Log::Info("EXECUTING MANUAL ACTION INTERRUPTED BY: {0}", name);
  interrupted_ = true;
}

void ExecuteManualAction::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  myOwner->OnAttackReceived.Remove(this, &ExecuteManualAction::OnAttackReceived);
  waiting_.Stop();
  ActionController* action = GetActionController();
  if (!action) return;
  // Removed before CancelAction, so that a finish reported by the cancelling can't change the
  // state again during this exit.
  action->OnActionFinishes.Remove(this, &ExecuteManualAction::ExitWhenActionEnds);
  if (endsWithAction_ && !action->HasFinished()) action->CancelAction();
}

}  // namespace FighterStates
