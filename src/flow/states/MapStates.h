#pragma once
#include "flow/states/GameState.h"

// The world map with its missions.
class MapState : public GameState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};

// The map on which clans fight their wars.
class ClanWarsState : public GameState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
};

// Where developers try things out.
class DeveloperSceneState : public GameState {
 public:
  void Enter(const FSMParameters& parameters) override;
};
