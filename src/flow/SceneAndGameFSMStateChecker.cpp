/*
 * Compares the active scene with the state of the game's state machine once a second, and restarts
 * the game when too many checks in a row disagree. One good check clears the count.
 */
#include "flow/SceneAndGameFSMStateChecker.h"

#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"

DESCRIBE(SceneAndGameFSMStateChecker) { type.Base<Component>(); }

void SceneAndGameFSMStateChecker::OnEnable() {
  Every(1, [this] { Check(); });
}

// True throughout the start-up, and for states outside the four listed, which are bound to no
// scene here. Without a state machine it is false, but Check then returns without counting.
bool SceneAndGameFSMStateChecker::IsSceneOKWithCurrentState(const std::string& sceneName) {
  GameFSM* game = GameFSM::Instance;
  if (!game || !game->fsm) return false;
  if (game->startUp.InitBoostrapRunning()) return true;
  const FSM::FSMState* state = game->fsm->GetCurrentState();
  const FSM::FSMState* const inScenes[] = {&game->cityState, &game->combatState, &game->mapState, &game->clanWarsState};
  bool isInScene = std::find(std::begin(inScenes), std::end(inScenes), state) != std::end(inScenes);
  return !isInScene || state == game->GetStateOfScene(sceneName);
}

void SceneAndGameFSMStateChecker::Check() {
  std::string scene = Scenes::Active();
  if (IsSceneOKWithCurrentState(scene)) {
    numberOfErrors = 0;
    return;
  }
  GameFSM* game = GameFSM::Instance;
  if (!game || !game->fsm) return;
  std::string state = game->fsm->HasState() ? game->fsm->GetCurrentState()->GetName() : "none";
  // Mismatches one to five are only logged; the sixth in a row restarts the game.
  if (numberOfErrors < MAX_ERRORS_ALLOWED) {
    ++numberOfErrors;
    return Log::Error("[ERROR] CheckSceneAndFSMState: {0} Scene: {1} GameFsm state: {2}", numberOfErrors, scene, state);
  }
  Log::Error("[ERROR] SEVERE error. The scene: {0} and the GameFsm current state: {1} doesn't match", scene, state);
  numberOfErrors = 0;
  game->startUp.RestartGame();
}
