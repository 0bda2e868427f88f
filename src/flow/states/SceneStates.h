#pragma once
#include "engine/base/date.h"
#include "flow/states/GameState.h"

struct GameData;
struct MatchResult;
struct MatchSnapshot;
struct SerializableChainedMatch;
struct UserInfo;

// Between two scenes: nothing reacts until the next one is there, whose state is then entered with what was handed
// over.
class LoadingState : public GameState {
 public:
  static constexpr const char* GO_TO_INITIALIZATION_PARAMETER = "toInitialization";
  GameState* nextState = nullptr;
  std::string PreviousScene;  // where the last change began
  LoadingState();
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  void BeginChange(const FSMParameters& parameters);
  void OnPreLoad();
  void OnLoaded();
  void OnFailed(const std::string& scene);
  FSMParameters newStateParameters_;
  bool toInitializationBeacuseOfInterruption_ = false;
};

class CityState : public GameState {
 public:
  std::shared_ptr<::UserInfo> UserInfo;  // whose city is shown
  DateTime RestingSince;                 // the gladiators are at home
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;

 private:
  static void ShowCity(const std::shared_ptr<GameData>& shown);
  Routine Continue();
};

class CombatState : public GameState {
 public:
  static constexpr const char* SP_EVENT_PARAMETER = "SinglePlayerEvent";
  static constexpr const char* SP_EVENT_STAGEINDEX_PARAMETER = "SinglePlayerEventStageIndex";
  static constexpr double LONGEST_PREPARATION = 20;  // seconds until both sides stand in the arena
  std::shared_ptr<MatchSnapshot> matchSnapshot;
  std::shared_ptr<MatchResult> matchResultReplay;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  static std::shared_ptr<MatchSnapshot> MakeStage(const SerializableChainedMatch& event, int stageIndex);
  Routine Continue();
};

// The app is in the background.
class GameGoToBackgroundState : public FSM::FSMState {
 public:
  void Enter(const FSMParameters& parameters) override;
};

// Takes the running game down, all but what outlives a restart, and opens the first scene again.
class RestartState : public GameState {
 public:
  static constexpr const char* SCENE_NAME_PARAM_KEY = "NextScene";
  static constexpr float LONGEST_SAVE = 10;  // seconds
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;

 private:
  void TearDown();
  bool waitingSaveGameEnds_ = false;
  float m_timeSaving_ = 0;
};
