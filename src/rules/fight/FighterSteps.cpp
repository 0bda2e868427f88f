// The fighter's side of the order of play: its steps, what they grant, and how a skill breaks in.
#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/MovementActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"

bool AbstractFighter::IsMyTurn() const {
  // Compares identity with the arena's current step target; without an arena or a turns manager it
  // is nobody's turn.
  return MyArena && MyArena->TurnsManager && MyArena->TurnsManager->StepTarget == this;
}

bool AbstractFighter::IsWaitingForPlayer() const {
  // The cast is unchecked, so every state given to this machine must derive from
  // CommonFighterState.
  auto* state = Fsm ? static_cast<FighterStates::CommonFighterState*>(Fsm->GetCurrentState()) : nullptr;
  return state && state->IsWaitingForPlayer();
}

bool AbstractFighter::ReadyToStartStep() const {
  // One who lies on the ground counts as ready, since starting the step makes him stand up.
  return (IsIn(idleState) || IsGrounded()) && !TargetOfSkillLock && !MyArena->IsInLastDeath();
}

void AbstractFighter::DoStartStepActions(bool interrupted) {
  if (!MyArena->IsInCombat()) return;
  // Reading the flag clears it, so it costs exactly one step. A fighter on the ground reports to
  // the manager directly, because EndStep() would change his state and so take him off the ground.
  if (std::exchange(skipMyTurnVolatil_, false)) {
    if (!IsGrounded()) return EndStep();
    return MyArena->TurnsManager->EndStep(this);  // lying down
  }
  if (IsIn(idleState)) return BeginStep(interrupted);
  Log::Warning("Step started for: {0} but current state isn't idle: {1}", object->name,
               Fsm->GetCurrentState()->GetName());
  auto scope = std::make_shared<Scope>();
  // The scope serves as a key of its own, so that RemoveAll takes away this handler and no other.
  // It sits through any other state and begins the step at the first change to idle.
  Fsm->OnStateChange.Add(scope.get(), [this, scope, interrupted](FSM::FSMState*, FSM::FSMState* now) {
    if (now != &idleState) {
      Log::Warning("Waiting for idle state change: {0}", now->GetName());
      return;
    }
    Fsm->OnStateChange.RemoveAll(scope.get());
    BeginStep(interrupted);
  });
  // Comes after the handler is added, or the change to idle that it waits for could be missed.
  if (IsIn(groundedState)) groundedState.StandUpAndGoToIdle(nullptr);  // thrown down in its own step, which goes on
}

void AbstractFighter::BeginStep(bool interrupted) {
  // An interrupted step resumes with the points it had left; only a fresh one is refilled.
  if (!interrupted) {
    desiredFixedPosition = QevGrid::GetPosition(GetPoint());  // a flight may have ended just now, between two cells
    for (StatType stat : {StatType::MOVEMENT_POINTS, StatType::ATTACK_POINTS}) {
      ResetConsumableStatPoints(stat);
      // Granting the points through this method lets CRIPPLE count: a movement value of 5 grants
      // only 2.
      ModifyConsumableStatPoints(stat, int(GetStatValue(stat)));
    }
    DidSomethingOnLastTurnStep = false;
  }
  // The delay is used up here, so it holds back one start only.
  auto start = [this] { StartRoutine(SelectTargetAfter(std::exchange(startStepDelayVolatil_, 0.0f))); };
  IDLE_ANIMATIONS idle = GetIdleAnimation(false);
  // Somebody already getting up is handled like one lying down: the step starts from the callback,
  // once he stands.
  if (idle == IDLE_ANIMATIONS::Ground || groundedState.StandingUp) {
    MyAnimator->SetInteger(animationSelectionIdleParamater, int(IDLE_ANIMATIONS::Ground));
    groundedState.StandUpAndGoToIdle(start);
  } else {
    MyAnimator->SetInteger(animationSelectionIdleParamater, int(idle));
    start();
  }
}

Routine AbstractFighter::SelectTargetAfter(float delay) {
  co_await Seconds(delay);
  MyGrid->ClearColor();
  // Asked only after the wait, during which a stun, a change of turn or another state may have
  // come. Target selection starts only if the turn and the idle state still hold.
  if (SkipMyTurn())
    EndStep();
  else if (IsMyTurn() && IsIn(idleState))
    ChangeStateSelectingTarget();
  else
    Log::Warning(
        "[WARNING] Skipping state change to SelectingTarget fighter: {0} IsMyTurn: {1} IsIdle: {2} CurrentState: {3}",
        object->name, IsMyTurn(), IsIdle(), Fsm->GetCurrentState()->GetName());
}

void AbstractFighter::EndStep() {
  if (IsMyTurn() && !IsIn(endStepState))  // asked again, it waits for no clip
    Fsm->ChangeState(&endStepState);
  else
    ChangeStateToIdle();
}

bool AbstractFighter::SkipMyTurn(bool shouldIncrement) {
  if (!SkipMyTurn()) return false;
  if (!shouldIncrement) return true;
  constexpr int MOST_SKIPPED_STEPS = 100;  // then the stun is forgotten
  // The first 100 counted skips return true; the next call resets the counter, lifts the stun and
  // lets the fighter act. Calls with shouldIncrement false leave the counter alone.
  if (skippedTurns_++ < MOST_SKIPPED_STEPS) return true;
  skippedTurns_ = 0;
  Conditions.ForgetStun();
  return false;
}

int AbstractFighter::GetConsumableStatPoints(StatType stat) const {
  // A stat that was never granted reads as 0, and no entry is made for it.
  auto found = consumableStatPoints_.find(stat);
  return found == consumableStatPoints_.end() ? 0 : found->second;
}

int AbstractFighter::ModifyConsumableStatPoints(StatType stat, int quantity) {
  // Floor rounds towards minus infinity, and spending is halved as well: a gain of 3 becomes 1, a
  // cost of -3 becomes -2, and a cost of -1 stays -1.
  if (stat == StatType::MOVEMENT_POINTS && IsConditionActive(DamageTypes::CRIPPLE))
    quantity = int(std::floor(quantity * 0.5f));
  int& points = consumableStatPoints_[stat];
  return points = std::max(0, points + quantity);
}

void AbstractFighter::InterruptStep(ITurnTarget* who, const std::string&) {
  static_cast<FighterStates::CommonFighterState*>(Fsm->GetCurrentState())->Interrupt(who);
  // The list is emptied before the loop, so whatever the interruptions add or remove cannot
  // disturb the iteration.
  for (auto& other : std::exchange(otherFightersDoingActions, {}))
    if (other && !other->IsDead() && other->IsIn(other->movingState)) {
      other->movingState.Interrupt(who);
      other->ChangeStateToIdle();
    }
}

bool AbstractFighter::InterruptAndExecuteSkill(SkillScriptableObject& skill, ActionController& action,
                                               bool duplicated) {
  TurnsManager& turns = *MyArena->TurnsManager;
  // Remembered before the interruption, which may put another target in its place; null when the
  // step belongs to something that is not a fighter.
  auto* before = dynamic_cast<AbstractFighter*>(turns.StepTarget);
  turns.InterruptCurrentStep(this, "Skill execution");
  Fsm->ChangeState(&executeManualAction, {.action = &action, .skill = &skill, .duplicated = duplicated});
  // The result tells whether the one who was acting had to be sent to idle. Those running an
  // action, idle, grounded or pushed are left in their state.
  if (!before || before == turns.StepTarget) return false;
  if (before->IsIn(before->executeManualAction) || before->IsIn(before->idleState) ||
      before->IsIn(before->groundedState) || before->IsIn(before->pushedState))
    return false;
  before->ChangeStateToIdle();
  return true;
}

bool AbstractFighter::IsHeld() const { return TargetOfSkillLock || AttackRules::IsInStagedDeath(*this); }

bool AbstractFighter::CanBeInterrupted() const {
  if (IsHeld()) return false;
  if (IsIn(executeManualAction)) {
    ActionController* action = executeManualAction.GetActionController();
    return !action || action->CanBeInterrupted();
  }
  if (IsIn(groundedState)) return groundedState.GroundHit;
  if (IsIn(movingState)) {
    ActionController* action = movingState.GetMovingActionController();
    return action && action->CanBeInterrupted();
  }
  // A push may be broken off only over a cell where the fighter could remain; with no cell under
  // him there is nothing to object.
  if (!IsIn(pushedState)) return true;
  QevGridCell* cell = MyGrid->GetCell(GetPoint());
  return !cell || (cell->CanStay && cell->IsAccessible(this));
}

bool AbstractFighter::IsReadyToExecuteSkill() const {
  if (IsIn(groundedState) || groundedState.StandingUp) return false;  // his getting up would take the skill's place
  if (IsIn(pushedState)) return false;                                // one that is broken off may end in a wall
  // Other movements may give way to a skill; only one that passes through others has to finish.
  return !IsIn(movingState) || !dynamic_cast<MoveThroughActionController*>(movingState.GetMovingActionController());
}

void AbstractFighter::HandleOnKill(Object*) {
  // Raised before the change of state, so listeners still find the fighter in the state he died
  // in.
  OnKilled.Raise(*this);
  Fsm->ChangeState(&deathState);
}

void AbstractFighter::ResetForNextRound() {
  // Standing up leads to idle by itself, so nothing more is changed for one on the ground.
  if (IsGrounded()) return groundedState.StandUpAndGoToIdle(nullptr);
  if (GetIdleAnimation(false) == IDLE_ANIMATIONS::Normal) MyAnimator->SetTrigger("forceIdle");
  ChangeStateToIdle();
}
