#include "support/grown_city.h"

#include "app/Game.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/rivals/GrownPlayer.h"

void BecomeGrown(int cityLevel) {
  GrownPlayer grown = GrownPlayer::Make(cityLevel, 7);
  UserInfo& user = *CurrentGame::User();
  grown.user->userID = user.userID;
  grown.user->compatibilityVersion = CurrentGame::compatibilityVersion;
  user = *grown.user;
  *CurrentGame::gameData = *grown.game;
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
}

bool MakeGrownCity(int cityLevel, const std::string& folder) {
  constexpr int LONGEST_START = 60 * 20, TO_SAVE = 60 * 5;  // frames
  Options options;
  options.headless = options.experienced = true;
  options.dataFolder = folder;
  Game game(options);
  game.Begin();
  auto isInCity = [] {
    GameFSM* flow = GameFSM::Instance;
    return flow && flow->fsm && flow->fsm->GetCurrentState() == &flow->cityState && !CurrentGame::isStartingUp &&
           !SceneOperations::IsTransitionAcitve();
  };
  for (int i = 0; i < LONGEST_START && !isInCity(); ++i) game.Frame();
  if (!isInCity()) return false;
  BecomeGrown(cityLevel);
  for (int i = 0; i < TO_SAVE; ++i) game.Frame();
  return true;
}
