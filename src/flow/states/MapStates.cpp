/*
 * Enters and leaves the scenes of the map, the clan wars and the developers. A state that is
 * entered again after a start-up in the same scene leaves everything as it stands. Otherwise music
 * and managers come first and ShowScene last, because it ends the loading screen and the scene can
 * be seen from then on.
 */
#include "flow/states/MapStates.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "rules/events/LiveEventManager.h"
#include "rules/map/MapManager.h"
#include "windows/common/QevWindow.h"

void MapState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (isAgain) return;
  PlayMusic("sounds/music/map");
  // A missing map is logged, yet the state goes on to ShowScene, as the loading screen would
  // otherwise stay up.
  if (MapManager* map = MapManager::Instance)
    map->Initialize();
  else
    Log::Error("[ERROR] There is no map in the scene");
  if (LiveEventManager* events = LiveEventManager::Instance) events->Renew();
  ShowScene(*CurrentGame::User());
}

// The map stays as it is while the game is in the background, and while it starts up after that.
void MapState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  if (MapManager* map = MapManager::Instance; map && nextState == &myOwner->loadingState) map->ExitScene();
}

void ClanWarsState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (isAgain) return;
  PlayMusic("sounds/music/map");
  ShowScene(*CurrentGame::User());
}

void ClanWarsState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  // Windows close when the player leaves for another scene; through a start-up in the same scene
  // they stay open.
  if (nextState == &myOwner->loadingState) QevWindow::CloseAll();
}

void DeveloperSceneState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (!isAgain) ShowScene(*CurrentGame::User());
}
