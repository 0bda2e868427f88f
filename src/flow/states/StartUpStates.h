#pragma once
#include "flow/states/GameState.h"

class SceneLoad;

// Nothing is asked of the player on a desktop.
class AndroidAskForPermissionsState : public CommonInitializationState {
 public:
  bool AskForPermissionsIsDone = false;
  void Enter(const FSMParameters& parameters) override;
};

// Finds and mends the saved game, and hands it to those who work with it.
class LocalInitState : public CommonInitializationState {
 public:
  void Enter(const FSMParameters& parameters) override;

 private:
  void ChooseOnlineMode();
  void LoadGame();
  void Mend();
  void TellManagers();
  void UpdateVersion();
  void LoadLocalization(const std::string& language);
};

// Measures on the first run what the device can draw, and applies the player's options.
class GraphicsConfigurationState : public CommonInitializationState {
 public:
  static constexpr const char* PERFORMANCE_SCENE_NAME_FOR_ANDROID = "PerformanceSceneAndroid";
  static constexpr double LONGEST_LOAD = 10;  // seconds
  bool GraphicConfigurationDone = false;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void Interrupt() override;

 private:
  Routine Measure();
  void CloseTestScene();
  std::shared_ptr<const SceneLoad> load_;
  RoutineHandle measuring_;
};

// Whatever forbids to play stops the start here, until it has passed.
class CheckCanPlayState : public CommonInitializationState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};

// What the server sends for this run: corrected texts, the league's season.
class DownloadContentState : public CommonInitializationState {
 public:
  static constexpr double LONGEST_DOWNLOAD = 5;  // seconds
  void Enter(const FSMParameters& parameters) override;
  void Interrupt() override;

 private:
  Routine DownloadContent();
  Routine DownloadTexts();
  void DoSegmentationAndInitializeCampaigns();
  RoutineHandle downloading_;
};

// What needs the saved game, the server and its time.
class FinalInitCallBeforePlayingState : public CommonInitializationState {
 public:
  void Enter(const FSMParameters& parameters) override;
};
