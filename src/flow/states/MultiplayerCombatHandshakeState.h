#pragma once
#include "flow/states/GameState.h"

// Between the wish to fight another player and the arena: somebody is looked for. Ends there or in the city.
class MultiplayerCombatHandshakeState : public GameState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};
