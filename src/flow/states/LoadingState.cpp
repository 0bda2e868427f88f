/*
 * Covers the time between two scenes: pointers are off, the old scene is told that it ends, and
 * the signals of the loader lead on to the next state. The state can be entered a second time
 * after an interruption by the start-up; it then keeps the target and parameters of the first
 * entry and takes up the waiting again. OnLoaded changes to the target state and afterwards lets
 * the start-up go on if it is unfinished or had interrupted the way.
 */
#include "core/scenes/QevSceneLoader.h"
#include "core/sound/SoundManager.h"
#include "core/tasks/TaskManager.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/rewards/RandomReward.h"
#include "windows/common/account/SyncWindow.h"

LoadingState::LoadingState() {
  isLoadingState = true;
  recursiveState = true;
}

void LoadingState::Enter(const FSMParameters& given) {
  GameState::Enter(given);
  SyncWindow::CloseAnywhere();
  RandomReward::ClearCache();
  BlockInputHelperForWindows::ResetInputBlock();
  if (auto* tasks = Veltrin::TaskManaging::TaskManager::Instance.Get()) tasks->ClearSubscriptions();
  auto entry = given.Get<Entry>();
  toInitializationBeacuseOfInterruption_ = entry.toInitialization;
  if (!toInitializationBeacuseOfInterruption_) BeginChange(std::move(entry));
  Pointers::Get().enabled = false;
  QevSceneLoader::OnPreSceneLoaded().Add(this, &LoadingState::OnPreLoad);
  // The load may have ended while the game was in the background.
  std::string active = Scenes::Active();
  // On the way from City to Map, an active Map with nothing loading means that the load has ended.
  // An active City is still the scene that is being left.
  bool isThere = !QevSceneLoader::LoadingScene() && QevSceneLoader::NextScene() == active && active != PreviousScene;
  if (toInitializationBeacuseOfInterruption_ && isThere) {
    Log::Info("ALREADY IN SCENE. FINISH LOADING");
    return OnLoaded();
  }
  QevSceneLoader::OnSceneLoaded().Add(this, &LoadingState::OnLoaded);
  QevSceneLoader::OnSceneFailed().Add(this, &LoadingState::OnFailed);
}

void LoadingState::BeginChange(Entry entry) {
  // Empty is passed over, so that PreviousScene keeps the last scene the player was really in.
  if (std::string active = Scenes::Active(); active != "Empty") PreviousScene = active;
  World::Get().stageSpeed = 1;  // whoever stopped the stage goes with its scene
  newStateParameters_ = std::move(entry.handedOver);
  nextState = entry.nextState;
  if (!nextState) Log::Error("No nextState");
  SceneSignals::SceneExit.Raise();
}

void LoadingState::Exit(FSMState* next) {
  GameState::Exit(next);
  QevSceneLoader::OnPreSceneLoaded().RemoveAll(this);
  QevSceneLoader::OnSceneLoaded().RemoveAll(this);
  QevSceneLoader::OnSceneFailed().RemoveAll(this);
  Pointers::Get().enabled = true;
}

void LoadingState::OnPreLoad() { SoundManager::Instance()->ClearGeneralAudioSources(); }

void LoadingState::OnLoaded() {
  SoundManager::Instance()->PrepareAudioSources();
  myOwner->currentSceneName = Scenes::Active();
  // Read before ChangeState, which leaves this state.
  bool wasInterrupted = toInitializationBeacuseOfInterruption_;
  ChangeState(nextState ? nextState : &myOwner->cityState, newStateParameters_);
  bool startsAnew = nextState == &myOwner->restartState;
  if (!startsAnew && (wasInterrupted || !myOwner->startUp.IsInitializationDone))
    myOwner->startUp.PartialInitBoostrap("The way to the scene has ended", wasInterrupted);
}

// Wherever the way led, it ends in the city.
void LoadingState::OnFailed(const std::string& scene) {
  // The city is where other failures lead, so its own failure ends here; going there once more
  // could fail in a circle.
  if (scene == "City") return Log::Error("[ERROR] There is no city to go to");
  QevSceneLoader::ForceCanLoad();
  SceneOperations::GoToCityScene();
}
