#pragma once
#include "core/scenes/SceneSignals.h"
#include "flow/states/GameState.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

// Between the wish to fight another player and the arena: somebody is looked for. Ends there or in the city.
class MultiplayerCombatHandshakeState : public GameState {
 public:
  struct Entry {
    Ref<MultiplayerEvent> event;
    OpponentWish wish;
  };
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};
