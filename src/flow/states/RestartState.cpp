#include "core/CrashControl.h"
#include "core/scenes/SceneTransition.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "windows/common/QevWindow.h"
#include "windows/common/thumbnails/ThumbnailManager.h"

namespace {
// Roots that outlive a restart, besides what covers the screen meanwhile.
const std::vector<std::string> exceptions{"LoadingScene", "ShopManager",      "QualitySettingsConfigurator",
                                          "TimeManager",  "ResourcesManager", "ChestRewardGenerator",
                                          "PlayFabCore",  "ClanController"};

bool OutlivesRestart(const Object& root) {
  return std::find(exceptions.begin(), exceptions.end(), root.name) != exceptions.end() ||
         root.GetInChildren<SceneTransition>(true);
}

// Whoever goes on with the city of his other device leaves his fight as if he had closed the game: else nobody with two
// devices would ever lose one.
bool HasChosenOtherCity() {
  return SaveConflicts::isUntouched && PlayFabCore::Instance && !PlayFabCore::Instance->authRequest.ForceDataCheck;
}
}  // namespace

void GameGoToBackgroundState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  Log::Info("-Game in Background-");
}

void RestartState::Enter(const FSMParameters& given) {
  GameState::Enter(given);
  myOwner->startUp.m_doRestartWhenReturnFromBackground = false;
  m_timeSaving_ = 0;
  waitingSaveGameEnds_ = true;
  SaveGameManager* saves = SaveGameManager::Instance;
  if (saves && saves->IsSaving())
    Log::Warning("[WARNING] Waiting to SaveGameManager ends saving to restart the game...");
}

void RestartState::OnFrame() {
  if (!waitingSaveGameEnds_) return;
  m_timeSaving_ += myOwner->Step();
  SaveGameManager* saves = SaveGameManager::Instance;
  bool isSaving = saves && saves->IsSaving();
  if (isSaving && m_timeSaving_ <= LONGEST_SAVE) return;
  if (isSaving)
    Log::Error(
        "[ERROR] Something rare happened and the SaveGameManager can't finish saving the game. Restart will continue.");
  waitingSaveGameEnds_ = false;
  TearDown();
}

// The next scene takes everything away that does not stay; nothing of it runs in between.
void RestartState::TearDown() {
  auto [nextScene, between] = parameters.Get<Entry>();
  // The city, the map and the arenas have no root of the game: a start leads there by itself.
  const GameState* goal = myOwner->GetStateOfScene(nextScene);
  sceneAfterStart = goal && goal == &myOwner->developerSceneState ? nextScene : "";
  if (goal || !Assets::Exists("scenes/" + nextScene)) nextScene = "Splash";
  ThumbnailManager::Instance().CacheSystem().CleanAllSlots();  // another player may come
  for (Object* root : World::Get().Roots())
    if (!OutlivesRestart(*root)) root->staysAcrossScenes = false;
  if (CrashControl::Instance && !HasChosenOtherCity()) CrashControl::Instance->OnNewStart();
  SaveGameManager::DestroySingleton();
  SceneSignals::SceneExit.Clear();
  SceneSignals::SceneInitialized.Clear();
  InitBoostrap::OnInitializationProgressChange.Clear();
  InitBoostrap::OnOnlineInitialized.Clear();
  QevWindow::Reset();
  if (between) between();
  Scenes::Load(nextScene);
}
