/*
 * Brings a city or a fight to life once its scene is entered. Both Enter methods read their Entry,
 * settle whose data counts, set up the scene's manager and start a Continue routine, which shows
 * the scene after that manager has had time to get ready. They work through the CurrentGame
 * globals, and isSpectator must be decided before ShowCity, which reads it. An Enter that turns
 * out to be a repeated one skips the set-up.
 */
#include "flow/states/SceneStates.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/tasks/QevTaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/Newcomers.h"
#include "flow/SceneOperations.h"
#include "rules/city/CityManager.h"
#include "rules/city/people/CityNPCsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"
#include "rules/shop/ShopOffersManager.h"
#include "services/Device.h"
#include "services/Services.h"

void CityState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  if (isAgain) return;
  auto [city, user] = given.Get<Entry>();
  UserInfo = user;
  // What is done to an earlier copy of his own city would be lost, too.
  bool isCopy = city && city != CurrentGame::gameData;
  // His own id with the live gameData, or with no city at all, means play; his own id with another
  // GameData object is a visit, and so is another player's id. Without a user it is no visit, even
  // if a city was handed over.
  CurrentGame::isSpectator = UserInfo && (isCopy || UserInfo->GetUserId() != CurrentGame::UserId());
  CurrentGame::hostGame = CurrentGame::isSpectator ? city : nullptr;
  // Continue dereferences UserInfo a frame later, so a missing city or user falls back to the
  // player of this device.
  if (!city || !UserInfo) UserInfo = CurrentGame::userSaveGame->user;
  if (ShopOffersManager* offers = ShopOffersManager::Instance) offers->Initialize();  // a guest has none
  ShowCity(city);
  bool opensFirstStatue = myOwner->enableTutorial && !CurrentGame::gameData->IsTutorialCompleted("StatueTutorial");
  // WelcomeNewcomers stands last so that it is not even called for a guest or before the first
  // statue. ShowCity has filled the city by now: fighters it does not know yet are added here, and
  // FindGladiator keeps the others from being added twice.
  if (!CurrentGame::isSpectator && !opensFirstStatue && WelcomeNewcomers(*CurrentGame::gameData)) {
    for (auto& fighter : CurrentGame::gameData->fighters)
      if (CityManager* manager = CityManager::Instance; manager && !manager->gladiators.FindGladiator(fighter->id))
        manager->gladiators.AddGladiator(fighter, false);
    SaveSoon();
  }
  if (!CurrentGame::isSpectator)  // a host's statues and his clan help his own gladiators only
    for (auto& fighter : CurrentGame::gameData->fighters) FighterManager::RefreshPower(*fighter);
  myOwner->StartRoutine(Continue());
}

// The tasks of the city find their buildings; the buildings start after that, in their first frame.
void CityState::ShowCity(const std::shared_ptr<GameData>& shown) {
  using Veltrin::TaskManaging::TaskManager;
  CityManager* manager = CityManager::Instance;
  if (!manager) return Log::Error("[ERROR] There is no city in the scene");
  // Only the owner gets a task manager made for him; one that is there already is loaded below for
  // a guest, too.
  if (!CurrentGame::isSpectator && !TaskManager::Instance) World::Get().Create("TaskManager").Add<QevTaskManager>();
  manager->Initialize(shown);
  if (QevResourcesManager* resources = QevResourcesManager::Instance)  // a host's too, until the guest is home again
    resources->OverwriteCapacities(manager->totals.GetAllMaxCapacities());
  // Asked of the manager after Initialize, because shown is null for one's own city.
  const std::shared_ptr<GameData>& city = manager->entities.GetCityData();
  // The pointer leads to taskSaveGame but shares ownership of the whole city, so the GameData
  // lives as long as the pointer is held.
  if (TaskManager* tasks = TaskManager::Instance)
    tasks->Load(std::shared_ptr<Veltrin::TaskManaging::TaskManagerData>(city, &city->taskSaveGame),
                manager->entities.GetCityEntities());
  if (CityNPCsManager::Instance) CityNPCsManager::Instance->Initialize();
}
void CityState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  if (CityManager::Instance) CityManager::Instance->ExitScene();
}

Routine CityState::Continue() {
  co_await NextFrame();
  ShowScene(*UserInfo);
  // What has ended while he was away would be seen to run for a second more.
  if (Veltrin::TaskManaging::TaskManager* tasks = Veltrin::TaskManaging::TaskManager::Instance) tasks->EvaluateTasks();
  PlayMusic("sounds/music/city");
}

void CombatState::Enter(const FSMParameters& given) {
  bool isAgain = IsEnteredAgain();
  GameState::Enter(given);
  // Stands before the early return: Exit switches it off, so a repeated Enter has to switch it on
  // again.
  Services::Get().device.KeepAwake(true);  // much of a fight is only watched
  if (isAgain) return;
  auto entry = given.Get<Entry>();
  matchResultReplay = entry.matchResultReplay;
  // An event goes before a match handed over beside it. If its stage cannot be made, the snapshot
  // is null and the check below catches it.
  matchSnapshot = entry.singlePlayerEvent ? MakeStage(*entry.singlePlayerEvent, entry.stageIndex) : entry.matchSnapshot;
  CombatManager* combat = CombatManager::Instance;
  // The player is sent back to the city, and Continue is not started for this scene.
  if (!combat || !(matchSnapshot || matchResultReplay)) {
    Log::Error("[ERROR] There is nothing to fight in the scene {0}", myOwner->currentSceneName);
    QevSceneLoader::ForceCanLoad();
    SceneOperations::GoToCityScene();
    return;
  }
  // A replay may come without a snapshot; it then gets the main music.
  bool placesDefence = matchSnapshot && matchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG;
  PlayMusic(placesDefence ? combat->musicForDefensiveConfig : combat->mainMusic);
  CombatManager::localUserId = CurrentGame::UserId();
  if (matchResultReplay)
    combat->InitializeForReplay(matchResultReplay);
  else
    combat->Initialize(matchSnapshot, entry.exploreMode);
  myOwner->StartRoutine(Continue());
}

void CombatState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  Services::Get().device.KeepAwake(false);
}

// Null means that there is no stage to fight, which Enter treats like an empty entry.
std::shared_ptr<MatchSnapshot> CombatState::MakeStage(const SerializableChainedMatch& event, int stageIndex) {
  if (!event.IsConfigured) {
    Log::Error("[ERROR] Chained match found but not configured");
    return nullptr;
  }
  const auto& run = CurrentGame::gameData->liveEventData;
  auto stage = event.GenerateMatchSnapshot(
      stageIndex, run && run->generationDataForSnapshots ? &*run->generationDataForSnapshots : nullptr);
  if (!stage) Log::Error("[ERROR] Something went wrong initializing a combat with a chained match");
  return stage;
}

Routine CombatState::Continue() {
  // Ends when the arena is ready, the manager is gone or the time is up. An arena ready after 3
  // seconds is shown then; one that never is gets shown after 20 all the same. The instance is
  // looked up anew each time, since it may vanish during the wait.
  co_await Until([] { return !CombatManager::Instance || CombatManager::Instance->Arena.Initialized; },
                 LONGEST_PREPARATION);
  if (!CombatManager::Instance) co_return;
  ShowScene(*CurrentGame::User());
}
