#pragma once
#include "rules/fight/states/CommonFighterState.h"

class Arena;

namespace FighterStates {

// Waiting for the next step. Enemies watch who comes and goes.
class IdleState : public CommonFighterState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  DESCRIBED(IdleState)

 private:
  void HandleOnFighterAdded(AbstractFighter& fighter, bool isPlayer);
  void CombatManager_OnCombatStarted(Arena& arena);
};

class IntroState : public CommonFighterState {
 public:
  void Enter(const FSMParameters& parameters) override;
  DESCRIBED(IntroState)
};

class SurrenderState : public CommonFighterState {
 public:
  std::string surrenderAnimationState = "Surrender";
  void Enter(const FSMParameters& parameters) override;
  DESCRIBED(SurrenderState)
};

// Lined up after the match, as a winner or a loser.
class SowingResultsState : public CommonFighterState {
 public:
  struct Entry {
    bool win = false;
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
  };
  std::vector<std::string> loseAnimations = {"IdleWaitingExecutionLooser", "IdleStunned"};
  void Enter(const FSMParameters& parameters) override;
  void WinAnimation();
  void LoseAnimation();
  DESCRIBED(SowingResultsState)
};

// Stands stunned for a while that whoever enters it counts down.
class StunnedState : public CommonFighterState {
 public:
  struct Entry {
    float stunTime = 0;
  };
  float currentStunTime = 0;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  DESCRIBED(StunnedState)
};

// A fallen body sinks into the sand, or goes at once.
class DissapearingState : public CommonFighterState {
 public:
  struct Entry {
    bool inmediate = false;
  };
  static constexpr float DISSAPEAR_SPEED = 1.5f;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void ToggleOff();
  DESCRIBED(DissapearingState)

 private:
  bool moving_ = true;
};

}  // namespace FighterStates
