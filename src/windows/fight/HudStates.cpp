// Which states the HUD has, and which of them goes with each of the director's.
#include "rules/matches/CombatManager.h"
#include "windows/fight/MatchStates.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/ExploringState.h"
#include "windows/fight/placing/MultiplayerEventConfigState.h"
#include "windows/fight/placing/MultiplayerState.h"

using namespace HudStates;

void NewCombatHud::AddStates() {
  // Registers the states with the machine first, in the order given, and then keeps their pointers
  // in states_.
  auto add = [this](auto... made) {
    (Fsm->AddFSMState(*made), ...);
    (states_.emplace_back(made), ...);
  };
  add(new ExploringState, new PlaceFightersState, new MultiplayerEventConfigState, new MultiplayerState,
      new CombatState, new GameOverState, new IntroState, new ReplayIdleState, new ReplayState, new NextRoundState,
      new SelectPowerUpState, new EmptyState);
}

// Chooses what the idle director means for the HUD. Exploring goes before a replay, and both
// before the kind of match, so a stored multiplayer match opens as a replay. A HUD that is already
// placing fighters isn't sent into that state again.
void NewCombatHud::Prepare(const CombatManager& combat) {
  if (IsIn<PlaceFightersState>()) return;
  if (combat.ExploreMode) return GoTo<ExploringState>();
  if (combat.IsReplayAvailable()) return GoTo<ReplayIdleState>();
  switch (combat.Arena.MatchSnapshot->type) {
    case MatchTypes::MULTIPLAYER_EVENT_CONFIG:
      return GoTo<MultiplayerEventConfigState>();
    case MatchTypes::MULTIPLAYER:
      return GoTo<MultiplayerState>();
    default:
      return GoTo<PlaceFightersState>();
  }
}

// The director's states are told apart by address; one that isn't named here leaves the HUD as it
// is.
void NewCombatHud::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = Combat();
  if (now == &combat.introState) return GoTo<IntroState>();
  if (now == &combat.nextRoundState) return GoTo<NextRoundState>();
  if (now == &combat.selectPowerUpState) return GoTo<SelectPowerUpState>();
  if (now == &combat.idleState) return Prepare(combat);
  if (now == &combat.combatState) return combat.IsReplayAvailable() ? GoTo<ReplayState>() : GoTo<CombatState>();
  // Only clears the screen and keeps the HUD's state; GameOverState comes later, when the arena
  // shows its results.
  if (now == &combat.lastDeathState) {
    DisableAll();
    ToggleAutoButton(false);
    ToggleSpeedButton(false);
  }
}
