/*
 * Applies the sound settings of the device and, unless the graphics were settled before, measures
 * the quality in a test scene. Enter either reports at once or leaves that to the measuring
 * routine, which closes the scene and then reports. A finished measurement is marked in the saved
 * game, so that later starts skip it.
 */
#include "core/quality/FPSQualityAutoSetting.h"
#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"

namespace {
constexpr double FIRST_PICTURES = 0.5;  // seconds; models and land are made in them
}

void GraphicsConfigurationState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  UserLocalData& device = *CurrentGame::userSaveGame;
  SoundManager& sound = *SoundManager::Instance();
  sound.SetMusicVolume(device.music ? sound.defaultMusicVolume : 0);
  sound.SetFXVolume(device.fx ? sound.defaultFXVolume : 0);
  // Without a display there is nothing to measure, and the next start with one does it.
  if (!device.hasChangedGraphicOptions && Renderer::Get()) {
    measuring_ = myOwner->StartTask(Measure());
    return;
  }
  GraphicConfigurationDone = true;
  Report();
}

Routine GraphicsConfigurationState::Measure() {
  load_ = Scenes::Load(PERFORMANCE_SCENE_NAME_FOR_ANDROID, true);
  Wait loaded = Until([this] { return load_->isDone; }, LONGEST_LOAD);
  co_await loaded;
  auto* test = load_->scene ? load_->scene->GetInChildren<FPSQualityAutoSetting>() : nullptr;
  // A scene that didn't load or has no test in it ends the step just the same. The mark stays
  // unset then, and the next start measures again.
  if (test) {
    World::Get().PutOnScreenClock(*load_->scene);
    co_await ScreenSeconds(FIRST_PICTURES);
    test->Initialize();
    // A gathering time of 5 gives the test 10 to finish; after that its quality is taken as it
    // stands.
    Wait finished = Until([test] { return test->HasFinished(); }, 2 * test->timeToGatherPerformanceInfo);
    co_await finished;
    QualitySettingsConfigurator::Instance().SetQuality(test->GetQuality(), test->GetResolutionMulitplier());
    CurrentGame::userSaveGame->hasChangedGraphicOptions = true;
    GameFSM::RequireSaveAfterInit = true;
  }
  CloseTestScene();
  GraphicConfigurationDone = true;
  Report();
}

void GraphicsConfigurationState::CloseTestScene() {
  if (load_ && load_->scene) Ref(load_->scene)->Destroy();
  load_ = nullptr;
}

void GraphicsConfigurationState::Interrupt() {
  CommonInitializationState::Interrupt();
  // Stopped before the scene is closed, as the routine reads load_, which closing sets to null.
  measuring_.Stop();
  CloseTestScene();
}

void GraphicsConfigurationState::Exit(FSMState* nextState) {
  CommonInitializationState::Exit(nextState);
  QualitySettingsConfigurator::Instance().Initialize();
}
