#pragma once
#include "core/FSM.h"

class GameFSM;
struct UserInfo;

// A state in which the player is somewhere, or on the way.
class GameState : public FSM::FSMState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Init() override;
  void Exit(FSMState* nextState) override;

 protected:
  // The start-up ran in the same scene in between, such as after a return from the background: it stands as it was.
  bool IsEnteredAgain() const;
  // The scene is ready: it is told to everybody and can be seen from now on.
  static void ShowScene(const UserInfo& whose);
  static void PlayMusic(const std::string& piece);
  GameFSM* myOwner = nullptr;
  bool isLoadingState = false;
};

// A step of the start-up. It ends by reporting, unless it is interrupted.
class CommonInitializationState : public FSM::FSMState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Init() override;
  void Exit(FSMState* nextState) override;
  virtual void Interrupt() { interrupted = true; }

 protected:
  void Report(bool userIsAllowedToPlay = true, bool saveGameOverriden = false);
  GameFSM* myOwner = nullptr;
  bool interrupted = false;
};
