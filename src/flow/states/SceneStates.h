#pragma once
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
  struct Entry {
    GameState* nextState = nullptr;
    FSMParameters handedOver;       // to the next state
    bool toInitialization = false;  // the change that the start-up had interrupted goes on
  };
  GameState* nextState = nullptr;
  std::string PreviousScene;  // where the last change began
  LoadingState();
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  void BeginChange(Entry entry);
  void OnPreLoad();
  void OnLoaded();
  void OnFailed(const std::string& scene);
  FSMParameters newStateParameters_;
  bool toInitializationBeacuseOfInterruption_ = false;
};

class CityState : public GameState {
 public:
  struct Entry {
    std::shared_ptr<GameData> city;  // another player's, with its user; none: one's own
    std::shared_ptr<::UserInfo> user;
  };
  std::shared_ptr<::UserInfo> UserInfo;  // whose city is shown
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  static void ShowCity(const std::shared_ptr<GameData>& shown);
  Routine Continue();
};

class CombatState : public GameState {
 public:
  // One of three: a match, a replay, or a stage of a single-player event.
  struct Entry {
    std::shared_ptr<MatchSnapshot> matchSnapshot;
    bool exploreMode = false;
    std::shared_ptr<MatchResult> matchResultReplay;
    std::shared_ptr<SerializableChainedMatch> singlePlayerEvent;
    int stageIndex = 0;
  };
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
  struct Entry {
    std::string nextScene;
    std::function<void()> between = nullptr;  // when nothing of the old game runs any more, and nothing of the next
  };
  static constexpr float LONGEST_SAVE = 10;   // seconds
  static inline std::string sceneAfterStart;  // instead of the city
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;

 private:
  void TearDown();
  bool waitingSaveGameEnds_ = false;
  float m_timeSaving_ = 0;
};
