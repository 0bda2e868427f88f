/*
 * Implements the fighter's simpler states: waiting, intro, surrender, the line-up of results, stun
 * and vanishing. Each Enter runs the common one first and calls EnterDone last, unless the state
 * has already been left. IdleState switches snapping to the desired position on; the intro,
 * surrender, results and vanishing states switch it off, so that the body can be posed or moved
 * freely.
 */
#include "rules/fight/states/SimpleStates.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"

namespace FighterStates {

DESCRIBE(IdleState) { type.Base<CommonFighterState>(); }
DESCRIBE(IntroState) { type.Base<CommonFighterState>(); }
DESCRIBE(SurrenderState) {
  type.Base<CommonFighterState>();
  FIELDS(surrenderAnimationState);
}
DESCRIBE(SowingResultsState) {
  type.Base<CommonFighterState>();
  FIELDS(loseAnimations);
}
DESCRIBE(StunnedState) { type.Base<CommonFighterState>(); }
DESCRIBE(DissapearingState) { type.Base<CommonFighterState>(); }

void IdleState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  myOwner->runAttackFlag = false;  // nobody stood at its end
  myOwner->ToggleSnapToDesiredPosition(true, myOwner->desiredFixedPosition);
  myOwner->OnReadyToStartStep.Raise(*myOwner);
  // Raise can start the step at once, and then Exit has run before it returns. Subscribing after
  // that would leave handlers on a state that is no longer current.
  if (fsm->GetCurrentState() != this) return;  // the step has started inside the call
  if (!myOwner->IsPlayer()) {
    Arena& arena = *myOwner->MyArena;
    arena.OnFighterAdded.Add(this, &IdleState::HandleOnFighterAdded);
    // Both events share one handler, since an arrival and a loss can each change who is nearest.
    arena.OnFighterRemoved.Add(this, &IdleState::HandleOnFighterAdded);
    myOwner->MyArena->OnCombatStarted.Add(this, &IdleState::CombatManager_OnCombatStarted);
  }
  if (myOwner->MyAnimator) myOwner->MyAnimator->ResetTrigger("forceIdle");
  EnterDone();
}

void IdleState::HandleOnFighterAdded(AbstractFighter& fighter, bool isPlayer) {
  // Only changes on the other side matter, and a dead fighter turns to nobody.
  if (!myOwner->IsAlive() || isPlayer == myOwner->IsPlayer()) return;
  AbstractFighter* enemy = myOwner->MyGrid->GetNearestEnemy(*myOwner);
  if (!enemy) return;
  myOwner->FighterMovementRotation->LookAtPoint(enemy->object->Position(), false);
  if (myOwner->MyIk) myOwner->MyIk->SetTarget(enemy->object, false);
}

void IdleState::CombatManager_OnCombatStarted(Arena&) { myOwner->FighterMovementRotation->RotateInmediately(); }

void IdleState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  // Player fighters never subscribed, nor did an Enter that was cut short, so Remove has to accept
  // handlers that were not added.
  if (Arena* arena = myOwner->MyArena) {
    arena->OnFighterAdded.Remove(this, &IdleState::HandleOnFighterAdded);
    arena->OnFighterRemoved.Remove(this, &IdleState::HandleOnFighterAdded);
    arena->OnCombatStarted.Remove(this, &IdleState::CombatManager_OnCombatStarted);
  }
}

void IntroState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  myOwner->ToggleSnapToDesiredPosition(false);
  EnterDone();
}

void SurrenderState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  myOwner->ToggleSnapToDesiredPosition(false);
  myOwner->MyAnimator->CrossFade(surrenderAnimationState, 0.3f);
  EnterDone();
}

void SowingResultsState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  myOwner->ToggleSnapToDesiredPosition(false);
  auto entry = parameters.Get<Entry>();
  entry.win ? WinAnimation() : LoseAnimation();
  myOwner->object->SetPosition(entry.position);
  myOwner->object->SetRotation(entry.rotation);
  // Keeps only the turn about the vertical axis, so a tilted entry rotation still leaves him
  // upright.
  myOwner->object->SetEuler({0, myOwner->object->Euler().y, 0});
  EnterDone();
}

void SowingResultsState::WinAnimation() {
  float start = CombatRandom::Range(AbstractFighter::seedID, 0.0f, 1.0f, "WinAnimation");
  myOwner->MyAnimator->Play("Win", start);
  myOwner->MyAnimator->SetInteger(myOwner->animationSelectionIdleParamater, int(AbstractFighter::IDLE_ANIMATIONS::Win));
}

void SowingResultsState::LoseAnimation() {
  // Both draws come before the empty check, so the length of the list doesn't change how many are
  // made. The index is used unchecked, so Range must leave out its upper bound: two entries allow
  // 0 or 1.
  int index = CombatRandom::Range(AbstractFighter::seedID, 0, int(loseAnimations.size()), "LoseAnimation1");
  float start = CombatRandom::Range(AbstractFighter::seedID, 0.0f, 1.0f, "LoseAnimation2");
  if (loseAnimations.empty()) return;
  constexpr int NONE = -1;  // so that no idle of the fight calls him away from it
  myOwner->MyAnimator->SetInteger(myOwner->animationSelectionIdleParamater, NONE);
  myOwner->MyAnimator->Play(loseAnimations[index], start);
}

void StunnedState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  currentStunTime = parameters.Get<Entry>().stunTime;
  EnterDone();
}

void StunnedState::OnFrame() {
  // Only watches the time; the countdown has to come through the public currentStunTime. A stun of
  // 0 or less ends on the first frame.
  if (currentStunTime <= 0) myOwner->ChangeStateToIdle();
}

void DissapearingState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  // An immediate exit clears the body within Enter, and OnFrame then has nothing to do.
  moving_ = !parameters.Get<Entry>().inmediate;
  if (moving_)
    myOwner->ToggleSnapToDesiredPosition(false);
  else
    ToggleOff();
  EnterDone();
}

void DissapearingState::OnFrame() {
  if (!moving_) return;
  Object& body = *myOwner->object;
  // Sinks by 1.5 * Step() a frame. From a height of 0 the steps must add up to just over 1 before
  // the body is below -1.5.
  body.SetPosition(body.Position() - vec3(0, DISSAPEAR_SPEED * myOwner->Step(), 0));
  if (body.Position().y >= -1.5f) return;
  // Cleared so that ToggleOff runs once.
  moving_ = false;
  ToggleOff();
}

void DissapearingState::ToggleOff() {
  myOwner->ToggleSnapToDesiredPosition(false);
  // Walks a copy of the list, because destroying a child may change the original during the loop.
  for (Object* child : std::vector<Object*>(myOwner->object->Children())) child->Destroy();
  myOwner->object->SetActive(false);
}

}  // namespace FighterStates
