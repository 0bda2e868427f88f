/*
 * Turns a drag that starts on one of the player's fighters into an order for him.
 * CheckDragFromFighter finds out when a press has become a drag, and StartDraggingToGiveOrder then
 * hands the fighter to the drag state. That state aims while the finger is down, registers or
 * cancels the order on release and returns to idle. Dragging and DragDone tell others about it,
 * and time is slowed from Enter to Exit.
 */
#include "windows/fight/playing/DragToGiveOrderController.h"

#include "engine/ui/ui.h"
#include "rules/fight/TurnsManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/playing/ArenaPointer.h"
#include "windows/fight/stage/fighter/AbstractFighterFXAndSound.h"

DESCRIBE(DragToGiveOrderController) { type.Base<Component>(); }

using ColorScheme = FighterWorldMarker::ColorScheme;

void DragToGiveOrderController::OnCreate() {
  Fsm = FSM::CreateFSM(*this);
  // The order matters: the drag state returns to idle through index 0.
  Fsm->AddFSMState({&idleState_, &dragState_});
  Fsm->ChangeState(&idleState_);
}

// These flags are shared and outlive the component, so a drag cut short must not leave them set.
void DragToGiveOrderController::OnDestroy() {
  Dragging = DragDone = false;
  CombatInput::draggingOrder = false;
}

// Has to be called on each frame, as the press is only noted in the frame in which it happens. A
// press on a control or beside the player's fighters clears the start, so moving on from there
// gives no drag.
AbstractFighter* DragToGiveOrderController::CheckDragFromFighter() {
  const Input& input = Input::Get();
  if (!CombatManager::Instance->Arena.SoftOrderSystem->IsEnabled(OrderSystemMode::Drag)) return nullptr;
  if (input.WasPressed(GetClock())) {
    fighterAtStart_ = ArenaPointer::IsOverInterface() ? nullptr : ArenaPointer::FighterUnder(true);
    dragStartScreenPosition_ = input.Position();
    return nullptr;
  }
  if (!input.IsHeld(GetClock())) fighterAtStart_ = nullptr;
  if (!fighterAtStart_ || fighterAtStart_->IsDead()) return nullptr;
  float width = Ui::Get().Screen().pixels.x;
  // The distance is measured in screen widths, so it doesn't depend on the resolution: 54 pixels
  // on a width of 1080 give 0.05.
  bool isFar = glm::distance(input.Position(), dragStartScreenPosition_) / width > DRAG_UMBRAL;
  return isFar ? fighterAtStart_.Get() : nullptr;
}

void DragToGiveOrderController::StartDraggingToGiveOrder(AbstractFighter& fighter) {
  Fsm->ChangeState(&dragState_, {.fighter = &fighter});
}
void DragToGiveOrderController::StopDrag() { Fsm->ChangeState(&idleState_); }

void DragToGiveOrderController::OnLateFrame() {
  // DragDone, set when a drag ends, lasts only until this late frame.
  DragDone = false;
  CombatInput::draggingOrder = Dragging;
}

void DragToGiveOrderState::Init() {
  FighterWidgets& widgets = *FighterWidgets::Instance();
  fingerMarker_ = widgets.CreateFreeMarker("Finger Marker");
  lineController_ = widgets.CreateLine();
}

void DragToGiveOrderState::Enter(const FSMParameters& parameters) {
  FSMState::Enter(parameters);
  fighter_ = parameters.Get<Entry>().fighter;
  enemy_ = nullptr;
  // A place off the grid until Aim finds one. As the type is None as well, letting go before that
  // cancels instead of ordering.
  selectedLocation_ = {-999, -999};
  orderTargetType_ = OrderTargetType::None;
  fingerMarker_->object->SetActive(true);
  fingerMarker_->Initialize(ColorScheme::Neutral, nullptr);
  fingerMarker_->UpdatePosition(fighter_->object->Position());
  lineController_->Enable(*FighterWidgets::Instance()->GetFighterMarker(fighter_, true), *fingerMarker_, 0);
  DragToGiveOrderController::Dragging = CombatInput::draggingOrder = true;
  CombatFeedback::PlaySound.Raise("button");
  CombatManager::Instance->CombatTimeController->ChangeToState(CombatTimeControllerStates::TACTIC_VIEW, true);
}

// Tints the enemies he can reach and clears the others; forceOff clears them all, which Exit
// needs.
void DragToGiveOrderState::SetReachableEnemiesColor(bool forceOff) const {
  if (!fighter_) return;
  const auto* order = fighter_->Get<FighterOrder>();
  // The conversion cuts off fractions: 2.9 movement points count as 2.
  int cost = int(fighter_->GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST));
  int points = int(fighter_->GetStatValue(StatType::MOVEMENT_POINTS));
  for (AbstractFighter* enemy : CombatManager::Instance->GetFighters(!fighter_->IsPlayer())) {
    bool isAtReach = !forceOff && order && order->CanReachEnemy(*enemy, cost, points);
    if (auto* looks = enemy->Get<AbstractFighterFXAndSound>())
      looks->TintFighter(isAtReach ? enemiesAtReachColor : Colour{0, 0, 0, 0});
  }
}

void DragToGiveOrderState::OnFrame() {
  if (!fighter_ || fighter_->IsDead()) return ChangeState(fsm->GetStateFromIndex(0));
  const Input& input = Input::Get();
  if (input.IsHeld(owner->GetClock())) return Aim();
  // Only a real release gives the order. If the touch ends in another way, the drag goes back to
  // idle without changing any order.
  if (input.WasReleased(owner->GetClock())) LetGo();
  ChangeState(fsm->GetStateFromIndex(0));
}

OrderTargetType DragToGiveOrderState::IsNearValidTarget(HexCoord cell) const {
  CombatManager& combat = *CombatManager::Instance;
  QevGridCell* there = combat.Arena.Grid->GetCell(cell);
  if (!there) return OrderTargetType::None;
  // An enemy on the cell comes before the cell itself. A bare position counts only if such orders
  // are allowed and one can stay there.
  if (there->GetFighterIfAny(false, nullptr, false)) return OrderTargetType::Enemy;
  return combat.Arena.SoftOrderSystem->allowPositionOrders && there->CanStay ? OrderTargetType::Position
                                                                             : OrderTargetType::None;
}

void DragToGiveOrderState::Aim() {
  auto floor = ArenaPointer::Ground();
  AbstractFighter* enemy = ArenaPointer::IsOverInterface() ? nullptr : ArenaPointer::FighterUnder(false);
  if (enemy && enemy != enemy_) CombatFeedback::PlaySound.Raise("button");
  // With neither enemy nor ground under the finger the last aim stays, and letting go then uses
  // it.
  if (!enemy && !floor) return;
  enemy_ = enemy;
  selectedLocation_ = enemy ? enemy->GetPoint() : QevGrid::GetPoint(*floor);
  orderTargetType_ = enemy ? OrderTargetType::Enemy : IsNearValidTarget(selectedLocation_);
  SetReachableEnemiesColor(false);
  if (orderTargetType_ == OrderTargetType::None) {
    // The ground is known here: None can only come up without an enemy, and that case without
    // ground has returned above.
    fingerMarker_->UpdatePosition(*floor);
    fingerMarker_->SetScheme(ColorScheme::Neutral);
    fingerMarker_->DefaultMarker(1);
    fingerMarker_->SetScheme(ColorScheme::Disabled);
    return;
  }
  fingerMarker_->UpdatePosition(enemy ? enemy->object->Position() : QevGrid::GetPosition(selectedLocation_));
  fingerMarker_->SetScheme(ColorScheme::Neutral);
  fingerMarker_->CanBeSelectedMarker(0);
}

// Letting go on no valid target withdraws the fighter's order. The enemy's cell is read now, not
// taken from the last aim, since he may have moved on.
void DragToGiveOrderState::LetGo() {
  CombatManager& combat = *CombatManager::Instance;
  if (orderTargetType_ == OrderTargetType::None)
    combat.Arena.SoftOrderSystem->CancelOrder(*fighter_);
  else
    combat.Arena.SoftOrderSystem->RegisterOrder(orderTargetType_, *fighter_,
                                                enemy_ ? enemy_->GetPoint() : selectedLocation_,
                                                combat.Arena.TurnsManager->StepCount, false);
}

void DragToGiveOrderState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  SetReachableEnemiesColor(true);
  fingerMarker_->object->SetActive(false);
  lineController_->Disable();
  DragToGiveOrderController::Dragging = false;
  DragToGiveOrderController::DragDone = true;
  // Takes back the slowing from Enter, with the same flag.
  CombatManager::Instance->CombatTimeController->Restore(true);
}
