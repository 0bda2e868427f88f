/*
 * Turns the pressure of a touch into slow motion and lit cells on the arena floor. Each frame
 * OnFrame sends the touch to Press or LetGo, which choose the state, the speed and a target
 * opacity, and ChangeProjectorAlpha moves the real opacity towards that target. The component is
 * switched on when the combat reaches its idle state and off again when results are shown.
 */
#include "windows/fight/playing/TacticViewController.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/ArenaFloor.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/playing/Qev3DTouchController.h"

DESCRIBE(TacticViewController) {
  type.Base<Component>();
  FIELDS(preasureCurve, colorChangeTimeEnable, colorChangeTimeDisable, enterTacticModeThreshold,
         preassureThresholdForSlowMo, timeToDisableTacticView);
}

bool TacticViewController::IsSupported() { return Qev3DTouchController::IsSupported(); }

void TacticViewController::OnStart() {
  Object* grid = World::Get().FindByTag("GridProjector");
  projector = grid ? grid->Get<FloorMarks>() : nullptr;
  if (!projector) {
    Log::Error("[ERROR] Can't find grid projector. You should add a projector with the tag 'GridProjector'");
    return Remove();
  }
  if (ArenaFloor* floor = ArenaFloor::Instance) projector->SetCells(floor->Middles());
  projector->opacity = 0;
  projector->object->SetActive(false);
  SetEnabled(false);
  touchController = object->GetOrAdd<Qev3DTouchController>();
  CombatManager::Instance->Fsm->OnStateChange.Add(this, &TacticViewController::ListenCombatStateChanges);
}

void TacticViewController::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = *CombatManager::Instance;
  if (now == &combat.idleState) SetEnabled(true);
  if (now != &combat.showingResultsState) return;
  projector->object->SetActive(false);
  // Skips the combat check, so that slow motion ends even if the match no longer counts as being
  // in combat.
  ToggleSlowMotion(false, true);
  ChangeState(TacticViewStates::DISABLED);
  SetEnabled(false);
}

void TacticViewController::ChangeState(TacticViewStates state) {
  if (CombatManager::Instance->IsReplayAvailable()) return;
  TacticViewStates before = std::exchange(currentState, state);
  NewCombatHud* hud = NewCombatHud::Instance;
  if (state == TacticViewStates::MAINTAIN) {
    targetProjectorAlpha = 1;
  } else if (state == TacticViewStates::DISABLED) {
    targetProjectorAlpha = 0;
    if (hud) hud->ToogleTacticView(false);
  } else if (before == TacticViewStates::MAINTAIN) {
    // Pressed hard again during the countdown: unless it is stopped here, it would run out and
    // disable the view under the finger.
    deactivating_.Stop();
  } else if (hud) {
    hud->ToogleTacticView(true);
  }
}

void TacticViewController::ToggleSlowMotion(bool on, bool ignoreState) {
  CombatManager& combat = *CombatManager::Instance;
  if (combat.IsReplayAvailable() || (!ignoreState && !combat.IsInCombat())) return;
  CombatTimeController& time = *combat.CombatTimeController;
  auto now = time.GetCurrentState();
  // A pause is not turned into slow motion, and switching off changes the speed only while the
  // tactic view holds it.
  bool isSlow = now == CombatTimeControllerStates::TACTIC_VIEW;
  if (on && !isSlow && now != CombatTimeControllerStates::PAUSE)
    time.ChangeToState(CombatTimeControllerStates::TACTIC_VIEW, false);
  if (!on && isSlow) time.Restore(false);
}

void TacticViewController::OnFrame() {
  if (!IsSupported() || FighterSurroundings::IsTutorialActive()) return;
  if (touchController->IsPressed())
    Press(touchController->Pressure());
  else
    LetGo();
  if (projector->object->IsActive()) ChangeProjectorAlpha(colorChangeTimeDisable);
  // The easing only creeps towards 0, so anything below 0.01 counts as dark. Under a finger the
  // projector stays active, or it could not light up from 0.
  if (projector->opacity < 0.01f) projector->object->SetActive(touchController->IsPressed());
}

void TacticViewController::Press(float pressure) {
  projector->object->SetActive(true);
  float strength = preasureCurve.At(pressure);
  if (strength > preassureThresholdForSlowMo) {
    isInDefaultTime = false;
    ToggleSlowMotion(true, false);  // again and again: an order given meanwhile ends its own
  } else {
    ToggleSlowMotion(false, false);
  }
  if (currentState != TacticViewStates::ENABLED && strength > enterTacticModeThreshold)
    ChangeState(TacticViewStates::ENABLED);
  // Until the view is entered the cells glow with the strength: 0.6 gives a target of 0.6 and, by
  // the default thresholds, already slows the fight. Afterwards they stay fully lit, however light
  // the press becomes.
  targetProjectorAlpha = currentState == TacticViewStates::DISABLED ? strength : 1;
  ChangeProjectorAlpha(colorChangeTimeEnable);
}

void TacticViewController::LetGo() {
  // The routine moves the state on to MAINTAIN, so the following frames without a touch do not
  // start the countdown anew.
  if (currentState == TacticViewStates::ENABLED) {
    deactivating_.Stop();
    deactivating_ = StartRoutine(DeactivateTacticMode());
  }
  if (currentState != TacticViewStates::MAINTAIN) targetProjectorAlpha = 0;
  if (!std::exchange(isInDefaultTime, true)) ToggleSlowMotion(false, false);
}

Routine TacticViewController::DeactivateTacticMode() {
  ChangeState(TacticViewStates::MAINTAIN);
  co_await Seconds(timeToDisableTacticView);
  ChangeState(TacticViewStates::DISABLED);
}

void TacticViewController::ChangeProjectorAlpha(float time) {
  float& alpha = projector->opacity;
  // Covers a share of what is left: a step of 0.02 with a time of 0.5 covers 4%. The cap keeps a
  // long step from overshooting.
  alpha += (targetProjectorAlpha - alpha) * std::min(1.0f, World::Get().screen.step / time);
}
