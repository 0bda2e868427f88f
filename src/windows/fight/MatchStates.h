#pragma once
#include "windows/fight/HudState.h"

// What the HUD is like outside the preparation of a fight. Who steers the fight and who shows its end follow the
// director by themselves.
namespace HudStates {

// The fighters are presented; matches of several rounds also by their kind.
class IntroState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;

 private:
  void CombatModeIntro(bool withAnimation);
  void OnIntroEnds() { CombatModeIntro(false); }
};

class CombatState : public HudState {
 public:
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  void AutoButtonClicked(Object& source);
  void OnAutoModeModified(bool enabled);
};

class NextRoundState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};

// Before a later round the player takes something into it.
class SelectPowerUpState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  void GoOn();
};

// A stored match is loaded, then plays.
class ReplayIdleState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override { HearPressedEnemies(); }
};
class ReplayState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};

class GameOverState : public HudState {
 public:
  void Enter(const FSMParameters& parameters) override;
};

// The fight has been left.
class EmptyState : public HudState {};

}  // namespace HudStates
