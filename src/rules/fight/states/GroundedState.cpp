/*
 * Plays a fall, keeps the fighter down and raises him again. Enter starts the animation and
 * subscribes to three events: the body hitting the ground, the start of a turn step and the start
 * of a skill. A step of his own side leads to StandUpAndGoToIdle, and the near end of that
 * animation changes the state to idle and runs the waiting callbacks. Exit undoes the
 * subscriptions, whichever way he leaves.
 */
#include "rules/fight/states/GroundedState.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"

namespace FighterStates {

DESCRIBE(GroundedState) {
  type.Base<CommonFighterState>();
  FIELDS(hitTriggerName);
}

void GroundedState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  GroundHit = interrupted_ = StandingUp = false;
  endsStep_ = me.IsMyTurn();               // whoever is thrown down by what it did itself
  me.MyAnimator->ResetTrigger("standUp");  // else he would get up in place of falling
  me.MyAnimator->SetInteger(me.animationSelectorParameter, int(AbstractFighter::HIT_ANIMATIONS::MoveThrough));
  me.MyAnimator->SetInteger(me.animationSelectionIdleParamater, int(AbstractFighter::IDLE_ANIMATIONS::Ground));
  me.MyAnimator->SetTrigger(hitTriggerName);
  TurnsManager::OnTurnStepStarts.Add(this, &GroundedState::StepStarts);
  me.AnimationNotifier->OnHitGround.Add(this, &GroundedState::HitGround);
  AbstractFighter::OnSkillStarted.Add(this, &GroundedState::SkillApplied);
  standUpCallbacks_.clear();
  EnterDone();
}

void GroundedState::HitGround() {
  GroundHit = true;
  // The exchange lets one fall end at most one step, and the second test covers a turn that has
  // passed on since Enter.
  if (std::exchange(endsStep_, false) && myOwner->IsMyTurn()) myOwner->MyArena->TurnsManager->EndStep(myOwner);
  if (myOwner->ReadyToStartStep()) myOwner->OnReadyToStartStep.Raise(*myOwner);  // he stands up in it
}

void GroundedState::StepStarts(ITurnTarget* target) {
  bool isDown = myOwner->IsIn(*this);  // a wound may have killed him in this moment
  if (isDown && target->IsPlayer() == myOwner->IsPlayer()) StandUpAndGoToIdle(nullptr);
}

// May be called again while he rises: the first call starts the animation, later ones only add
// their callback to the list. A null callback is allowed and skipped when the list is run.
void GroundedState::StandUpAndGoToIdle(std::function<void()> callback) {
  standUpCallbacks_.push_back(std::move(callback));
  if (std::exchange(StandingUp, true)) return;
  EndFall();
  myOwner->MyAnimator->SetTrigger("standUp");
  myOwner->MyAnimator->onStateNearEnd.Add(this, &GroundedState::AnimationNearEnd);
}

void GroundedState::AnimationNearEnd(const AnimatorState& state) {
  if (state.name != "StandUp") return;
  ResetIdleAnimation();
  StandingUp = false;
  if (interrupted_) return;
  // The list is moved out before the state changes and the calls are made, so a callback that
  // throws him down again can't clear the list being walked.
  auto callbacks = std::exchange(standUpCallbacks_, {});
  if (myOwner->IsExecutingASkill()) return;  // begun while it rose, and its step goes on after it
  myOwner->ChangeStateToIdle();
  for (auto& call : callbacks)
    if (call) call();
  ResetIdleAnimation();
}

// One that is cut short, too: somebody may wait for it.
void GroundedState::EndFall() {
  // GroundHit shows that the landing has been reported, so a normal fall isn't announced a second
  // time.
  if (!GroundHit) myOwner->AnimationNotifier->HitGroundEvent();
}

void GroundedState::ResetIdleAnimation() {
  myOwner->MyAnimator->SetInteger(myOwner->animationSelectionIdleParamater, int(myOwner->GetIdleAnimation(true)));
}

void GroundedState::SkillApplied(AbstractFighter& executer, bool inmediate) {
  // The event is shared by all fighters, hence the test for himself.
  if (&executer != myOwner || !inmediate) return;
  ResetIdleAnimation();
  myOwner->ChangeStateToIdle();
}

void GroundedState::Interrupt(ITurnTarget* who) {
  CommonFighterState::Interrupt(who);
  // An interruption by somebody else leaves the fall and the rising as they are; only his own
  // stops AnimationNearEnd from going to idle.
  if (who != myOwner) return;
  interrupted_ = true;
  ResetIdleAnimation();
  myOwner->MyAnimator->ResetTrigger("standUp");
}

void GroundedState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  TurnsManager::OnTurnStepStarts.Remove(this, &GroundedState::StepStarts);
  myOwner->AnimationNotifier->OnHitGround.Remove(this, &GroundedState::HitGround);
  AbstractFighter::OnSkillStarted.Remove(this, &GroundedState::SkillApplied);
  myOwner->MyAnimator->onStateNearEnd.Remove(this, &GroundedState::AnimationNearEnd);
  // HitGround is unsubscribed by now, so a fall cut short by leaving this state can't end a step
  // through it.
  EndFall();
  StandingUp = false;
  bool usesSkill = nextState == &myOwner->executeManualAction;
  // Other next states, such as a push, keep the idle animation of lying on the ground.
  if (usesSkill || nextState == &myOwner->idleState || nextState == &myOwner->fleeState) ResetIdleAnimation();
  if (usesSkill) myOwner->MyAnimator->ResetTrigger("standUp");
}

}  // namespace FighterStates
