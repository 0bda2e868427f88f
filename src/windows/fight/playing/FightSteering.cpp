/*
 * Turns presses, drags and taps into orders or aimed skills, by a state machine that follows the
 * fight's own. ListenCombatStateChanges picks resting, placing or combat; from combat, a selected
 * skill button leads on to applyingSkillState. Beside that it tells CombatInput whether the finger
 * is over the interface and whether the second button was pressed, and takes both back in
 * OnDestroy.
 */
#include "windows/fight/playing/FightSteering.h"

#include "engine/input/pointer.h"
#include "rules/fight/BodyUnderFinger.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/playing/ArenaPointer.h"

DESCRIBE(FightSteering) { type.Base<Component>(); }

void FightSteering::OnCreate() {
  // Drags() dereferences this component without a test, so it has to be there before any state
  // runs.
  object->Add<DragToGiveOrderController>();
  applyingSkillState.combatState = &combatState_;
  Fsm = FSM::CreateFSM(*this);
  Fsm->AddFSMState({&restingState_, &placingState_, &combatState_, &applyingSkillState});
  Fsm->ChangeState(&restingState_);
  Input::Get().onEvent.Add(this, [this](const InputEvent& e) {
    if (e.what == InputEvent::Press) NoteTouch(e.at);
  });
  // The function holds this object's address. OnDestroy must clear it, or CombatInput would call
  // into an object that is gone.
  CombatInput::isOverInterface = [this] { return ArenaPointer::IsOverInterface() || isOnExplanation_; };
  CombatManager::Instance->Fsm->OnStateChange.Add(this, &FightSteering::ListenCombatStateChanges);
}

// Judged at the press, while the tooltip is still open: a touch on the interface that hits no
// target there counts as one on the explanation. The answer holds until the next press, so that
// the release belongs to it too.
void FightSteering::NoteTouch(vec2 at) {
  const Pointers& pointers = Pointers::Get();
  isOnExplanation_ = QevTooltip::Opened() && pointers.IsOverUi(at) && !pointers.TargetAt(at);
}

void FightSteering::OnDestroy() {
  CombatInput::isOverInterface = nullptr;
  CombatInput::secondaryPressed = false;
}

// Fighters act on it in the next step.
void FightSteering::OnLateFrame() {
  // Written anew in every step, so a press lasts for one step.
  CombatInput::secondaryPressed = Input::Get().WasPressed(GetClock(), Input::SecondButton);
}

void FightSteering::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = *CombatManager::Instance;
  bool isSteered =
      !combat.IsReplayAvailable() && combat.Arena.MatchSnapshot->type != MatchTypes::MULTIPLAYER_EVENT_CONFIG;
  bool isBefore = now == &combat.idleState || now == &combat.placeFighterState;
  // Resting is the fallback: replays, multiplayer events and all states of the fight not named
  // below end up here.
  FSM::FSMState* mine = &restingState_;
  if (isSteered && isBefore) mine = &placingState_;
  if (isSteered && now == &combat.combatState) mine = &combatState_;
  // Stopped before the change, so that a drag begun while placing doesn't run on into the next
  // state.
  Drags().StopDrag();
  Fsm->ChangeState(mine);
}

void FightSteering::PlacingState::OnFrame() {
  if (CombatManager::Instance->ExploreMode) return;
  DragToGiveOrderController& drags = static_cast<FightSteering*>(owner)->Drags();
  if (AbstractFighter* fighter = drags.CheckDragFromFighter()) drags.StartDraggingToGiveOrder(*fighter);
}

void FightSteering::CombatState::Enter(const FSMParameters& parameters) {
  FSMState::Enter(parameters);
  // If the state is entered in the very step of a release, that release has already done its work,
  // such as using a skill. OnFrame would otherwise take it for a tap.
  isSpent_ = Input::Get().WasReleased(owner->GetClock());
  // Exit removes it again, so buttons selected during aiming aren't handled here.
  SkillCombatInfo::OnSkillStatusChanged.Add(this, &CombatState::HandleOnSkillStatusChanged);
}

void FightSteering::CombatState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  SkillCombatInfo::OnSkillStatusChanged.Remove(this, &CombatState::HandleOnSkillStatusChanged);
}

// Choosing a skill by hand ends auto mode. Letting one go changes nothing here.
void FightSteering::CombatState::HandleOnSkillStatusChanged(SkillCombatInfo& button, ActiveSkillSO& skill,
                                                            bool selected) {
  if (!selected) return;
  CombatManager::Instance->ToggleAutoMode(false);
  ChangeState(&static_cast<FightSteering*>(owner)->applyingSkillState, {.skill = &skill, .skillCombatInfo = &button});
}

void FightSteering::CombatState::OnFrame() {
  // Read and cleared at once, so it covers just the first frame after Enter.
  bool isSpent = std::exchange(isSpent_, false);
  DragToGiveOrderController& drags = static_cast<FightSteering*>(owner)->Drags();
  if (AbstractFighter* fighter = drags.CheckDragFromFighter()) return drags.StartDraggingToGiveOrder(*fighter);
  // DragDone counts as well: the release that ends a drag would otherwise also be a tap.
  bool isDrag = DragToGiveOrderController::Dragging || DragToGiveOrderController::DragDone;
  if (Input::Get().WasReleased(owner->GetClock()) && !isDrag && !isSpent && !ArenaPointer::IsOverInterface()) Tap();
}

void FightSteering::CombatState::Tap() {
  CombatManager& combat = *CombatManager::Instance;
  SoftOrderSystem& orders = *combat.Arena.SoftOrderSystem;
  if (!orders.IsEnabled(OrderSystemMode::Tap)) return;
  AbstractFighter *enemy = ArenaPointer::FighterUnder(false), *own = ArenaPointer::FighterUnder(true);
  // Hand to hand both are under the finger: whoever is nearer to it is meant.
  bool isOwnMeant = own && (!enemy || BodyUnderFinger({enemy, own}) == own);
  // An own fighter without an order doesn't use up the tap: if an enemy is under the finger too,
  // the tap goes on to it.
  if (isOwnMeant && orders.HasOrder(*own)) return orders.CancelOrder(*own);
  if (enemy) {
    orders.RegisterTapOrder(OrderTargetType::Enemy, enemy->GetPoint());
    return;
  }
  auto floor = ArenaPointer::Floor();
  QevGridCell* cell = floor ? combat.Arena.Grid->GetCell(*floor) : nullptr;
  // A tap on free floor gives no order, just dust and a sound. Own fighters and cells that are
  // missing, blocked or special get neither.
  if (own || !cell || !cell->IsAccessible(nullptr) || cell->celltype != CellTypes::NORMAL) return;
  CombatFeedback::Effect.Raise("dust", cell->Position() + vec3(0, 0.2f, 0));
  CombatFeedback::PlaySound.Raise("footstep");
}
