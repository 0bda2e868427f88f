#pragma once
#include "core/FSM.h"
#include "engine/base/date.h"

class GameFSM;

// The steps of a start, in order.
ENUM(GameFsmInitBoostrap, int, None, AndroidRequestPermission, LocalInit, ConfigureGameGraphics, OnlineInit,
     CheckCanPlay, DownloadContent, FinalInitCallBeforePlaying, Finished)

// Leads the game through its start-up, and through a shorter one whenever it comes back from the background. Each step
// is a state of the game's machine and reports through ContinueInitBoostrap when it is done.
class InitBoostrap {
 public:
  static constexpr int MAX_INITIALIZATION_STEPS = 5;
  explicit InitBoostrap(GameFSM& game) : game_(game) {}

  void CompleteInitBoostrap();
  // A return from the background may find everything as it was; whoever signs in or out starts in any case.
  void PartialInitBoostrap(const std::string& reason, bool isReturn = false);
  // A step that replaced the saved game has the game start anew; one that must not be passed stops here, behind the
  // window that it opened.
  void ContinueInitBoostrap(FSM::FSMState* currentState, bool userIsAllowedToPlay, bool saveGameOverriden);
  void IncreaseInitializationStep(bool reset);
  void ChoosePropperGameState(const std::function<void()>& callback, const std::string& sceneName);

  // Before the screen is lent to a store or an advert, whose return is no new start.
  void SkipInitializationWhenReturningFromBackground(float maxSecondsInBackground);
  void ToggleSkipInitializationWhenReturningFromBackground(bool toggle) { skipInitializationAfterBackground = toggle; }
  void DoRestartWhenReturnFromBackground() { m_doRestartWhenReturnFromBackground = true; }
  void Interrupt();  // the app goes to the background, or the player to another scene
  void RestartGame(const std::string& nextScene = "", std::function<void()> between = nullptr);

  GameFsmInitBoostrap currentInitBoostrapState = GameFsmInitBoostrap::None;  // the last step reached
  std::optional<DateTime> dateTimeToSkipInitialization;
  bool skipInitializationAfterBackground = false;
  bool m_doRestartWhenReturnFromBackground = false;
  bool JustOpened = false;  // a start from the first step, until the scene has been chosen
  bool IsInitializationDone = false;
  int InitCount = 0;
  float InitializationProgress() const { return float(initializationStep_) / MAX_INITIALIZATION_STEPS; }
  bool InitBoostrapRunning() const;

  static Event<float> OnInitializationProgressChange;  // the share that is done
  static Event<> OnOnlineInitialized;                  // the last step was reached

 private:
  void Begin(GameFsmInitBoostrap after);
  GameFsmInitBoostrap ChooseStart(const std::string& reason, bool isReturn);
  void EnterStep();
  bool OwesFirstFight() const;
  void Finish();
  Routine ChooseScene();
  void EndAction();
  bool IsOnTheWay() const;  // the player, to another scene

  GameFSM& game_;
  int initializationStep_ = 0;
  RoutineHandle choosing_;
};
