#include "flow/states/SceneStates.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "flow/HomeLife.h"
#include "flow/SceneOperations.h"
#include "gladiators/FighterManager.h"
#include "matches/CombatManager.h"
#include "matches/definitions/SerializableChainedMatch.h"

void CityState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (isAgain) return;
  UserInfo = given.Get<std::shared_ptr<::UserInfo>>("user");
  auto city = given.Get<std::shared_ptr<GameData>>("city");
  CurrentGame::isSpectator = UserInfo && UserInfo->GetUserId() != CurrentGame::UserId();
  if (!city || !UserInfo) UserInfo = CurrentGame::userSaveGame->user;
  if (!CurrentGame::isSpectator) {
    if (HomeLife::WelcomeNewcomers(*CurrentGame::gameData)) SaveGameManager::Instance->SaveGame(false, true);
  }
  for (auto& fighter : CurrentGame::gameData->fighters) FighterManager::RefreshPower(*fighter);
  if (myOwner->loadingState.PreviousScene.find("Battle") != std::string::npos) RestingSince = CurrentGame::ServerTime();
  myOwner->StartRoutine(Continue());
}

void CityState::OnFrame() {
  constexpr double NOTICED = 1;  // seconds
  DateTime now = CurrentGame::ServerTime();
  double seconds = (now - RestingSince).TotalSeconds();
  if (seconds >= 0 && seconds < NOTICED) return;
  RestingSince = now;
  if (!CurrentGame::isSpectator) HomeLife::HealWounds(*CurrentGame::gameData, seconds);
}

Routine CityState::Continue() {
  co_await NextFrame();
  ShowScene(*UserInfo);
  PlayMusic("sounds/music/city");
}

void CombatState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (isAgain) return;
  matchResultReplay = given.Get<std::shared_ptr<MatchResult>>("matchResultReplay");
  matchSnapshot = matchResultReplay ? nullptr : given.Get<std::shared_ptr<MatchSnapshot>>("matchSnapshot");
  if (auto event = given.Get<std::shared_ptr<SerializableChainedMatch>>(SP_EVENT_PARAMETER))
    matchSnapshot = MakeStage(*event, given.Get<int>(SP_EVENT_STAGEINDEX_PARAMETER));
  CombatManager* combat = CombatManager::Instance;
  if (!combat || !(matchSnapshot || matchResultReplay)) {
    Log::Error("[ERROR] There is nothing to fight in the scene {0}", myOwner->currentSceneName);
    QevSceneLoader::ForceCanLoad();
    SceneOperations::GoToCityScene();
    return;
  }
  PlayMusic(combat->mainMusic);
  CombatManager::localUserId = CurrentGame::UserId();
  if (matchResultReplay)
    combat->InitializeForReplay(matchResultReplay);
  else
    combat->Initialize(matchSnapshot);
  myOwner->StartRoutine(Continue());
}

std::shared_ptr<MatchSnapshot> CombatState::MakeStage(const SerializableChainedMatch& event, int stageIndex) {
  if (!event.IsConfigured) {
    Log::Error("[ERROR] Chained match found but not configured");
    return nullptr;
  }
  auto stage = event.GenerateMatchSnapshot(stageIndex);
  if (!stage) Log::Error("[ERROR] Something went wrong initializing a combat with a chained match");
  return stage;
}

Routine CombatState::Continue() {
  co_await Until([] { return !CombatManager::Instance || CombatManager::Instance->Initialized; }, LONGEST_PREPARATION);
  if (!CombatManager::Instance) co_return;
  ShowScene(*CurrentGame::User());
}
