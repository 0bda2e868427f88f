/*
 * Drives the game from launch to its first scene, one step state at a time. A start names the step
 * to begin after; ContinueInitBoostrap, called again as each state reports, moves on by one and
 * enters the next state until Finished is reached. Finish then turns saving on again and has a
 * scene chosen a frame later, and EndAction closes the start. CurrentGame::isStartingUp marks the
 * whole span and keeps a second start from beginning inside it.
 */
#include "flow/InitBoostrap.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/messages/OnlineMessagesController.h"
#include "windows/common/QevWindow.h"
#include "windows/common/account/SyncWindow.h"

Event<float> InitBoostrap::OnInitializationProgressChange;
Event<> InitBoostrap::OnOnlineInitialized;

using Step = GameFsmInitBoostrap;

bool InitBoostrap::InitBoostrapRunning() const { return CurrentGame::isStartingUp; }
bool InitBoostrap::IsOnTheWay() const {
  const FSM::FSMState* state = game_.fsm->GetCurrentState();
  return state == &game_.loadingState || state == game_.multiplayerCombatHandshakeState;
}

void InitBoostrap::CompleteInitBoostrap() {
  // None stands before the first step, so this start goes through all of them.
  if (!InitBoostrapRunning()) Begin(Step::None);
}

void InitBoostrap::PartialInitBoostrap(const std::string& reason, bool isReturn) {
  if (InitBoostrapRunning()) return;
  if (game_.AvoidsInitialization())
    return Log::Info("******** Init Boostrap can't initialize automatically in this scene");
  if (IsOnTheWay()) {  // it begins when he is there
    IsInitializationDone = false;
    return;
  }
  Log::Info("******** Partial Init Boostrap: {0}", reason);
  Begin(ChooseStart(reason, isReturn));
}

void InitBoostrap::Begin(Step after) {
  // Saving stays off while the steps may replace the game; Finish switches it on again. The second
  // argument is true only once an earlier start has reached Finish.
  SaveGameManager::Instance->ToggleSaving(false, InitCount > 0);
  currentInitBoostrapState = after;
  IncreaseInitializationStep(true);
  // Acts like a favourable report from the step given as "after", so the first state entered is
  // the one behind it.
  ContinueInitBoostrap(nullptr, true, false);
}

// Returns the step to begin after, not the one to run: LocalInit leads to ConfigureGameGraphics,
// and ConfigureGameGraphics to OnlineInit. Finished means that no step state is entered and only
// the closing work is done.
Step InitBoostrap::ChooseStart(const std::string& reason, bool isReturn) {
  if ((isReturn && skipInitializationAfterBackground) || QevOnlineManager::performingMaintenance) return Step::Finished;
  // The exchange clears the limit as it is read, whether or not it has passed, so one limit
  // excuses one return at most.
  auto until = isReturn ? std::exchange(dateTimeToSkipInitialization, std::nullopt) : std::nullopt;
  if (until && *until > CurrentGame::ServerTime()) {
    Log::Info("******** Skipping initialization: {0}", reason);
    return Step::Finished;
  }
  if (!game_.androidAskForPermissionsState.AskForPermissionsIsDone) return Step::None;
  return game_.graphicsConfigurationState.GraphicConfigurationDone ? Step::ConfigureGameGraphics : Step::LocalInit;
}

void InitBoostrap::ContinueInitBoostrap(FSM::FSMState*, bool userIsAllowedToPlay, bool saveGameOverriden) {
  CurrentGame::isStartingUp = true;
  IsInitializationDone = false;
  // This comes before the permission check, so a replaced save restarts the game even if the step
  // also forbids playing.
  if (saveGameOverriden) return RestartGame();
  if (currentInitBoostrapState == Step::None) JustOpened = true;
  if (userIsAllowedToPlay) {
    // Finished is the last value and must not be passed: a start that begins with it, as after a
    // skipped return, stays there and goes straight to Finish.
    if (currentInitBoostrapState != Step::Finished) currentInitBoostrapState = Step(int(currentInitBoostrapState) + 1);
    Log::Info("{0} - InitBoostrap: {1}", int(currentInitBoostrapState), EnumName(currentInitBoostrapState));
    return currentInitBoostrapState == Step::Finished ? Finish() : EnterStep();
  }
  // The machine is left in its state and isStartingUp stays true, so PartialInitBoostrap and
  // CompleteInitBoostrap do nothing until that mark is cleared, for instance by Interrupt.
  Log::Info("Init bosstrap won't continue because user isn't allowed to play. Current state: {0}",
            EnumName(currentInitBoostrapState));
  auto& device = *CurrentGame::userSaveGame;
  SaveGameManager& saves = *SaveGameManager::Instance;
  // Whoever makes room as he is told closes the game next: what he has played is written before.
  if (device.updateInfo.playForbidden || device.banInfo || saves.IsSavingFailing()) saves.ForceLocalSave();
}

void InitBoostrap::EnterStep() {
  // Indexed by the step's number, so the order must follow GameFsmInitBoostrap. Finished has no
  // entry, because ContinueInitBoostrap calls Finish for it and never comes here.
  FSM::FSMState* const STATES[] = {nullptr,
                                   &game_.androidAskForPermissionsState,
                                   &game_.localInitState,
                                   &game_.graphicsConfigurationState,
                                   &game_.onlineInitState,
                                   &game_.checkCanPlayState,
                                   &game_.downloadContentState,
                                   &game_.finalInitGameState};
  // Runs after OnlineInit has reported and before the next state is entered, so the check already
  // sees the updated versions.
  if (currentInitBoostrapState == Step::CheckCanPlay && !QevOnlineManager::performingMaintenance) {
    GameData::UpdateGameVersion();
    CurrentGame::User()->UpdateGameVersion();
  }
  game_.fsm->ChangeState(STATES[int(currentInitBoostrapState)]);
}

void InitBoostrap::Finish() {
  ++InitCount;
  SyncWindow::CloseAnywhere();
  // Listeners are called while IsInitializationDone is still false and before saving is switched
  // on.
  OnOnlineInitialized.Raise();
  IsInitializationDone = true;
  SaveConflicts::isUntouched = false;
  SaveGameManager::Instance->ToggleSaving(true);  // in a lesson, too: nobody else would
  // The handle is kept so that Interrupt can stop the choice during the frame it waits.
  choosing_ = game_.StartTask(ChooseScene());
}

Routine InitBoostrap::ChooseScene() {
  co_await NextFrame();
  // Asked again after the wait, as the player may have set out meanwhile; choosing a state now
  // would pull the machine out of that journey.
  if (IsOnTheWay()) co_return EndAction();
  ChoosePropperGameState([this] { EndAction(); }, Scenes::Active());
}

void InitBoostrap::EndAction() {
  bool hasReturned = !std::exchange(JustOpened, false);
  CurrentGame::isStartingUp = false;
  // Every new scene asks for letters; he finds the one that he left.
  if (OnlineMessagesController* letters = OnlineMessagesController::Instance; letters && hasReturned)
    letters->ForceCheckForNewOnlineMessages();
  // The exchange is reached only when online, so a debt found offline is kept for a later start.
  bool owesCity = QevOnlineManager::IsOnline() && std::exchange(QevOnlineManager::owesCity, false);
  if ((GameFSM::RequireSaveAfterInit || owesCity) && !QevOnlineManager::performingMaintenance)
    SaveGameManager::Instance->SaveGameAndUpload(
        true, PlayFabCore::Instance && PlayFabCore::Instance->authRequest.NewUser ? "FirstTimeNewGameDataUploading"
                                                                                  : "InitializationFinished");
  SaveGameManager::Instance->snapshots.SendSnapshot();
}

// Whoever was torn out of the first fight gets it again, but once only: it may be the fight that ends the program.
bool InitBoostrap::OwesFirstFight() const {
  constexpr const char* LAST_LESSON = "FirstCombatTapOrderTutorial";  // of that fight, which marks it when it ends
  // On the first execution the setting alone decides; the saved lesson matters only in later runs.
  if (!game_.enableTutorial || game_.FirstExecution) return game_.enableTutorial;
  GameData& game = *CurrentGame::gameData;
  auto lesson = game.tutorialStages.find(LAST_LESSON);
  if (!game.fighters.empty() || lesson == game.tutorialStages.end()) return false;
  if (lesson->second.consumed || lesson->second.hasAddedResources) return false;
  // Marked before the fight begins, and RequireSaveAfterInit asks EndAction to save the mark, so a
  // run that breaks off in the fight finds its second chance used.
  game.MarkTutorialStageAddedResources(LAST_LESSON);
  GameFSM::RequireSaveAfterInit = true;
  return true;
}

// The callback is called on every path, even for an unknown scene, because a start ends only when
// EndAction has run.
void InitBoostrap::ChoosePropperGameState(const std::function<void()>& callback, const std::string& sceneName) {
  if (sceneName == "Splash" || sceneName == "Empty") {
    QevSceneLoader::ForceCanLoad();
    if (std::exchange(RestartState::sceneAfterStart, "") == "DeveloperScene" && SceneOperations::GoToDeveloperScene())
      return callback ? callback() : void();
    // The order matters: OwesFirstFight may use up the second chance, so it is asked only in
    // Splash. If GoToFirstCombat fails, the player goes to the city.
    if (sceneName != "Splash" || !OwesFirstFight() || !SceneOperations::GoToFirstCombat())
      SceneOperations::GoToCityScene();
  } else if (GameState* state = game_.GetStateOfScene(sceneName)) {
    game_.fsm->ChangeState(state);
  } else {
    Log::Warning("[Warning] Level name {0} not registered in GameFSM. Add it to this Switch.", sceneName);
    SceneSignals::SceneInitialized.Raise(*CurrentGame::User());
  }
  if (callback) callback();
}

// Counts apart from currentInitBoostrapState. With a maximum of 5, the third increase gives 0.6; a
// sixth gives 1.2 and a warning, and the loading bar clamps it to 1.
void InitBoostrap::IncreaseInitializationStep(bool reset) {
  initializationStep_ = reset ? 0 : initializationStep_ + 1;
  if (initializationStep_ > MAX_INITIALIZATION_STEPS)
    Log::Warning("One developer has to increase MAX_INITIALIZATION_STEPS to: {0}", initializationStep_);
  OnInitializationProgressChange.Raise(InitializationProgress());
}

void InitBoostrap::SkipInitializationWhenReturningFromBackground(float maxSecondsInBackground) {
  if (InitBoostrapRunning())
    return Log::Warning(
        "[WARNING] SkipInitializationWhenReturningFromBackground IGNORED because currently there is an initialization "
        "running");
  dateTimeToSkipInitialization = CurrentGame::ServerTime().AddSeconds(maxSecondsInBackground);
}

void InitBoostrap::Interrupt() {
  if (!InitBoostrapRunning()) return;
  if (auto* step = dynamic_cast<CommonInitializationState*>(game_.fsm->GetCurrentState())) {
    Log::Info("State: {0} interrupted when going to background", step->GetName());
    step->Interrupt();
  }
  // Without this, a choice still waiting for its frame would go on to change the scene and run
  // EndAction after the interruption.
  choosing_.Stop();
  CurrentGame::isStartingUp = false;
}

void InitBoostrap::RestartGame(const std::string& wantedScene, std::function<void()> between) {
  const std::string& nextScene = wantedScene.empty() ? DeveloperMode::HomeScene() : wantedScene;
  QevWindow::CloseAll();
  SaveGameManager::Instance->Deactivate();
  QevSceneLoader::ForceCanLoad();
  QevSceneLoader::LoadScene("Empty");
  // The wanted scene is not loaded here: it travels with "between" in the Entry meant for
  // restartState, which is named as the state after loadingState.
  game_.fsm->ChangeState(&game_.loadingState,
                         {.nextState = &game_.restartState,
                          .handedOver = FSMParameters(RestartState::Entry{nextScene, std::move(between)})});
}
