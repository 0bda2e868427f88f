#pragma once
#include "windows/fight/HudState.h"

namespace HudStates {

// The player looks around the arena; whoever can pay may then stay and fight.
class ExploringState : public HudState {
 public:
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override { HearPressedEnemies(); }
  void Exit(FSMState* nextState) override;

 private:
  void HandlePressed(bool affordable);
};

}  // namespace HudStates
