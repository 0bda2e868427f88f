// Which states the HUD has, and which of them goes with each of the director's.
#include "combat_hud/MatchStates.h"
#include "combat_hud/NewCombatHud.h"
#include "combat_hud/placing/PlaceFightersState.h"
#include "matches/CombatManager.h"

using namespace HudStates;

// The machine keeps plain pointers, so the same objects also go into states_. The order here is
// the order of the machine's state indices, starting with PlaceFightersState at 0.
void NewCombatHud::AddStates() {
  auto add = [this](auto... made) {
    (Fsm->AddFSMState(*made), ...);
    (states_.emplace_back(made), ...);
  };
  add(new PlaceFightersState, new CombatState, new GameOverState, new IntroState, new ReplayIdleState, new ReplayState,
      new NextRoundState, new SelectPowerUpState, new EmptyState);
}

// Director states that are not named here leave the HUD in the state it has.
void NewCombatHud::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = Combat();
  if (now == &combat.introState) return GoTo<IntroState>();
  if (now == &combat.nextRoundState) return GoTo<NextRoundState>();
  if (now == &combat.selectPowerUpState) return GoTo<SelectPowerUpState>();
  // Cancelling a pick also brings the director back to idle. The HUD is then already placing
  // fighters and must not enter that state anew.
  if (now == &combat.idleState && !IsIn<PlaceFightersState>())
    return combat.IsReplayAvailable() ? GoTo<ReplayIdleState>() : GoTo<PlaceFightersState>();
  if (now == &combat.combatState) return combat.IsReplayAvailable() ? GoTo<ReplayState>() : GoTo<CombatState>();
  // The last death has no HUD state of its own; the controls are only switched off.
  if (now == &combat.lastDeathState) {
    DisableAll();
    ToggleAutoButton(false);
    ToggleSpeedButton(false);
  }
}
