/*
 * Sets up a run, builds the state machine and connects the rest of the game to it. OnCreate
 * subscribes to the wishes for other scenes and calls SetUp, after a short delay on the splash
 * screen; SetUp fills the shared settings, makes the machine and begins the start-up unless the
 * scene avoids it. Functions set on other classes lead their requests to SceneOperations, account
 * or records. A pause saves, interrupts the start-up and enters the background state; the return
 * chooses its way by lastEnteredState.
 */
#include "flow/GameFSM.h"

#include "core/InternetConnectionChecker.h"
#include "core/scenes/PrefabForInstantiate.h"
#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/ScreenLoan.h"
#include "core/utils/PlatformUtilsManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/player/GameVars.h"
#include "data/player/LiveData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSettings.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "flow/SavingTrouble.h"
#include "flow/SceneOperations.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/events/LiveEventRun.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/league/Defence.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/matches/CombatManager.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/Services.h"
#include "windows/common/options/AccountPanel.h"
#include "windows/common/options/FacebookLoginButtonHelper.h"
#include "windows/common/options/QevOptionWindow.h"

DESCRIBE(GameFSM) {
  type.Base<Component>();
  FIELDS(gameVersion, gamePWD, compatibilityVersion, enableTutorial, enableSaveGame, enableFacebookLogin, writeMode,
         requireOnlineFirstExecution, scenesToInitializeOnline, scenesToAvoidAutomaticInitialization,
         hardCoinRewardWhenChangeDefenseTeam);
}

Ref<GameFSM> GameFSM::Instance;
bool GameFSM::RequireSaveAfterInit = false;

namespace {
constexpr float SPLASH_DELAY = 0.16f;  // so that the splash screen is seen first
}

void GameFSM::OnCreate() {
  if (Instance) return object->Destroy();  // a scene brought its own
  Instance = this;
  FulfilWishes();
  Scenes::Keep(*object);
  // Hooks on the screen clock run once a picture whatever stageSpeed is, so a stopped stage
  // doesn't stop this object.
  World::Get().PutOnScreenClock(*object);
  if (Scenes::Active() == "Splash")
    After(SPLASH_DELAY, [this] { SetUp(); });
  else
    SetUp();
}

// Runs before SetUp, so the signals are already subscribed to while the splash delay lasts.
void GameFSM::FulfilWishes() {
  OnlineMessagesController::OnCityRestored.Add(this, [this] { startUp.RestartGame(); });
  SceneSignals::WantsHome.Add(this, [] { SceneOperations::GoToCityScene(); });
  SceneSignals::WantsMap.Add(this, [] { SceneOperations::GoToMapScene(); });
  SceneSignals::WantsClanWars.Add(this, [] { SceneOperations::GoToClanWarsScene(); });
  SceneSignals::WantsCombat.Add(this, [](auto match) { SceneOperations::GoToCombatScene(match); });
  SceneSignals::WantsToExplore.Add(this, [](auto match) { SceneOperations::GoToCombatScene(match, true); });
  SceneSignals::WantsStage.Add(
      this, [](auto chain, int stage) { SceneOperations::GoToSinglePlayerEventCombat(chain, stage); });
  SceneSignals::WantsOpponent.Add(this, [](const OpponentWish& wish) {
    // A wish for an event that can't be found is dropped, and the player stays where he is.
    if (MultiplayerEvent* event = MultiplayerEventsController::Instance->Find(wish.eventId))
      SceneOperations::GoToMultiplayerCombat(*event, wish.difficulty, wish.enemyUserId, wish.revengeOf,
                                             wish.firstCandidate);
  });
  SceneSignals::WantsReplay.Add(this, [](auto result) { SceneOperations::GoToCombatReplay(result); });
  SceneSignals::WantsVisit.Add(this, [](auto city, auto user) { SceneOperations::GoToCityScene(city, user); });
}

void GameFSM::SetUp() {
  EndsWithPlayer::EndAll();  // of whoever played before a new start
  CurrentGame::gameVersion = gameVersion;
  CurrentGame::compatibilityVersion = compatibilityVersion;
  CurrentGame::gameVars = std::make_shared<GameVars>();
  CurrentGame::liveData = std::make_shared<LiveData>();
  SaveSettings::writeMode = writeMode;
  SaveSettings::gamePWD = gamePWD;
  Defence::rewardForTheFirstOne = hardCoinRewardWhenChangeDefenseTeam;
  // The save manager sits on this same object and so is kept across scenes with it.
  auto& saves = object->GetOrAdd<SaveGameManager>();
  saves.Initialize(writeMode);
  SavingTrouble::Watch(saves);
  // The handler goes through fsm without a test, so MakeMachine has to have run before this event
  // is raised.
  InternetConnectionChecker::OnInternetConnectionFound.Add(this, [this] {
    const FSM::FSMState* state = fsm->GetCurrentState();
    if (state != &loadingState && state != &restartState) startUp.PartialInitBoostrap("Internet Connection Found");
  });
  if (!enableSaveGame) saves.Deactivate();
  // needsNoLessons wins over the setting of the scene, and has to do so before the start-up
  // begins.
  if (needsNoLessons) enableTutorial = false;
  MakeMachine();
  PrefabForInstantiate::InstantiatePrefabs(*object);
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnResourcesModified.Add(this, &GameFSM::HandleOnResourcesModified);
  FacebookLoginButtonHelper::isLoginEnabled = enableFacebookLogin;
  // The function holds this, so the object has to live as long as the panel can call it.
  AccountPanel::signIn = [this](SignInKind kind, Reply<bool> answer) {
    account.LoginWithAccount(kind, std::move(answer));
  };
  AccountPanel::signOut = [this](SignInKind kind, Reply<bool> answer) {
    account.LogoutOfAccount(kind, std::move(answer));
  };
  constexpr float LONGEST_LOAN = 60;  // seconds
  ScreenLoan::OnLent.Add(this, [this] { startUp.SkipInitializationWhenReturningFromBackground(LONGEST_LOAN); });
  QevOptionWindow::OnTutorialForced.Add(this, [] { SceneOperations::GoToCityScene(); });
  if (AvoidsInitialization())
    Log::Info("******** Init Boostrap can't initialize automatically in this scene");
  else
    startUp.CompleteInitBoostrap();
  // Set last, since OnPause uses the save manager and fsm. A pause during the splash delay finds
  // it false and does nothing.
  isSetup_ = true;
}

void GameFSM::MakeMachine() {
  fsm = FSM::CreateFSM(*this);
  // The states are members, registered by address and recognised elsewhere by comparing addresses,
  // so a copy of one would match nothing.
  fsm->AddFSMState({&androidAskForPermissionsState, &localInitState, &onlineInitState, &checkCanPlayState,
                    &downloadContentState, &graphicsConfigurationState, &finalInitGameState, &goToBackgroundState,
                    &developerSceneState, &cityState, &mapState, &clanWarsState, &loadingState, &combatState,
                    &restartState, &opponentState});
  multiplayerCombatHandshakeState = opponentState;
  // CombatManager calls out through these functions, so they are set before the start-up can lead
  // to a fight.
  CombatManager::FindNextEnemy = [](MultiplayerEvent& event, MatchDifficulties difficulty) {
    return SceneOperations::GoToMultiplayerCombat(event, difficulty);
  };
  CombatManager::TakeRevenge = [](const MatchResultSummary& summary) {
    return SceneOperations::GoToRevengeCombat(summary);
  };
  CombatManager::KeepDefence = [this](MatchSnapshot& match, std::function<void(bool)> answer) {
    records.SaveAndUploadMultiplayerEventData(match, std::move(answer));
  };
  CombatManager::Leave = [this](EXIT_REASON reason, bool toLastScene) {
    // GoOn is only tried when a chained match asks for its next fight. If it returns false, the
    // ordinary ways out below apply.
    if (reason == EXIT_REASON::CHAINED_MATCH_NEXT_COMBAT &&
        LiveEventRun::GoOn(CombatManager::Instance->Arena.MatchSnapshot->stageIndex))
      return;
    // A fight without an event gives a null pointer here and counts as no war.
    bool isWar = dynamic_cast<ClanWarMultiplayerEvent*>(CombatManager::Instance->Match);
    // Zero seconds left already counts as over. The way back to the map is then closed, and unless
    // the last scene is wanted the player lands in the city.
    bool isOver = isWar && ClanWarsManager::Instance && ClanWarsManager::Instance->TimeLeftInSeconds() <= 0;
    if (reason == EXIT_REASON::MATCH_ENDED_BACK_TO_MAP && !isOver)  // also from the city, or after several fights
      isWar ? SceneOperations::GoToClanWarsScene() : SceneOperations::GoToMapScene();
    else if (toLastScene || (DeveloperMode::DeveloperMenuEnabled() && loadingState.PreviousScene == "DeveloperScene"))
      SceneOperations::ReturnToPreviousScene();
    else
      SceneOperations::GoToCityScene();
  };
}

bool GameFSM::AvoidsInitialization() const {
  auto& scenes = scenesToAvoidAutomaticInitialization;
  // Compares whole names, unlike KindOf, which is content with a part.
  return std::find(scenes.begin(), scenes.end(), Scenes::Active()) != scenes.end();
}

bool GameFSM::LastEnteredStateIsEqualTo(const FSM::FSMState& state) const { return lastEnteredState == &state; }

namespace {
GameStates KindOf(const std::string& sceneName) {
  // The first part found in the name decides, with upper and lower case told apart: "CityNight"
  // would be a City, "Splash" is None.
  static const std::pair<const char*, GameStates> KINDS[] = {{"Battle", GameStates::Combat},
                                                             {"City", GameStates::City},
                                                             {"WorldMap", GameStates::WorldMap},
                                                             {"ClanWarsMap", GameStates::ClanWars}};
  for (auto& [part, kind] : KINDS)
    if (sceneName.find(part) != std::string::npos) return kind;
  return GameStates::None;
}
}  // namespace

GameStates GameFSM::ActualGameStateBasedOnCurrentScene() {
  // Filled from the active scene at the first question and not refreshed here, so whoever changes
  // the scene has to keep it up to date.
  if (currentSceneName.empty()) currentSceneName = Scenes::Active();
  return KindOf(currentSceneName);
}

GameState* GameFSM::GetStateOfScene(const std::string& sceneName) {
  // The entries have to follow the values of GameStates. A scene of no known kind gets the null in
  // front, so the caller has to expect null.
  GameState* const STATES[] = {nullptr, &cityState, &mapState, &combatState, &clanWarsState};  // by GameStates
  return sceneName == "DeveloperScene" ? &developerSceneState : STATES[int(KindOf(sceneName))];
}

bool GameFSM::IsTutorialActive() { return FighterSurroundings::IsTutorialActive(); }

bool GameFSM::IsAtRest() const {
  // Without a machine the state is null, matches neither address below, and the answer is false.
  const FSM::FSMState* state = fsm ? fsm->GetCurrentState() : nullptr;
  bool isPlacing = CityManager::Instance && CityManager::Instance->selection.IsPlacing();
  // AccountLink waits for this before it asks again, and CityGreetings builds on it through
  // IsQuiet. A condition dropped here lets both cut in.
  return (state == &cityState || state == &mapState) && !isPlacing && !startUp.InitBoostrapRunning() &&
         !CurrentGame::isSpectator && !SceneOperations::IsTransitionAcitve() && !IsTutorialActive();
}

bool GameFSM::IsQuiet() const { return IsAtRest() && QevWindow::IsPlayerFree(); }

bool GameFSM::ThereIsSpaceAvailable() { return PlatformUtilsManager::GetFileSystemFreeSpace() >= MIN_DISK_SPACE; }

// A resource that the player holds for the first time is known from then on.
void GameFSM::HandleOnResourcesModified(ResourceTypes resource, int, int newQuantity, Object*) {
  GameData* game = CurrentGame::gameData.get();
  // Only the first gain passes: going from 0 to 5 unlocks the resource and sends the event;
  // spending it all and gaining 3 later does neither.
  if (!game || newQuantity < 1 || game->IsResourceUnlocked(resource)) return;
  game->UnlockResource(EnumName(resource));
  PlayFabCore::SendEvent("FeatureUnlocked", {{"name", EnumName(resource)}, {"type", "Resource Unlock"}});
}

void GameFSM::OnPause(bool paused) {
  if (!isSetup_) return;
  if (!paused) return Resume();
  // Saving comes first, since the system may end an app in the background without another call.
  SaveGameManager::Instance->SaveGameAndUpload(true, "FromFocusChange");
  PlayFabCore::SendEvent("SaveFromFocusChange");
  startUp.Interrupt();
  // Resume reads lastEnteredState to learn where the player was, so entering the background state
  // must not overwrite it.
  fsm->ChangeState(&goToBackgroundState);
}

void GameFSM::Resume() {
  // Whoever was away for a while only finds everything as it was.
  bool wasLent = startUp.dateTimeToSkipInitialization.value_or(DateTime()) > CurrentGame::ServerTime();
  // wasLent holds while the date to skip until is still ahead of the server's time.
  bool staysKnown = wasLent || QevOnlineManager::performingMaintenance || AvoidsInitialization();
  InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
  // The check is left out only if nothing needs to be learned anew and the connection was there: a
  // short loan of the screen without internet still forces one.
  if (probe && (!staysKnown || !probe->InternetAvailable())) probe->ForceCheck();
  // A restart that was asked for goes before every other way back.
  if (startUp.m_doRestartWhenReturnFromBackground) {
    Log::Error("[ERROR] Force game restart after background.");
    return startUp.RestartGame();
  }
  // In the middle of a load the last entered state is loadingState itself, so the goal is the
  // state it leads to: paused on the way to the map, that is the map's.
  const GameState* goal = lastEnteredState == &loadingState ? loadingState.nextState : lastEnteredState;
  // Has to be tested before the loading state, or a load towards the opponent would simply be
  // taken up again.
  if (goal && goal == multiplayerCombatHandshakeState) {  // no opponent waits so long
    QevSceneLoader::ForceCanLoad();
    SceneOperations::GoToCityScene();
  } else if (lastEnteredState == &loadingState)
    fsm->ChangeState(&loadingState, {.toInitialization = true});
  else if (lastEnteredState == &restartState)  // the run that it ends is saved no more
    fsm->ChangeState(&restartState, restartState.parameters);
  else
    startUp.PartialInitBoostrap("Return from background", true);
}
