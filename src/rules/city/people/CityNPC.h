#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

class Building;

// Someone who lives in the city. They wander about; where something is built they come and hammer. Nothing of them is
// saved, and no rule asks for them.
class CityNPC : public Component {
 public:
  vec2 timeToBeIdle{2, 7}, timeToChangePosition{6, 14};  // seconds, drawn between the two
  float speed = 1.5f;
  std::string hammer = "items/hammer";  // in the hand while building
  AssetRef<SoundClip> hammerHit;
  std::string particlesOnConstruction;  // an effect
  DESCRIBED_CLASS(CityNPC)

  void GoToBuild(Building* building);  // none: as they please
  void WhatToDo();
  void ConstructionSound();  // with each blow
  Building* BuildingToBuild() const { return buildingToBuild; }
  bool IsBuilding() const { return state_ == State::Building; }
  bool IsIdle() const { return state_ == State::Idle; }

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  enum class State { Idle, Moving, Building };
  void Enter(State state);
  void HeadTo(vec3 place);
  void Walk();
  std::optional<vec3> PlaceAt(const Building& building) const;
  bool IsTaken(vec3 place) const;  // somebody else stands there, or is on his way
  vec3 PlaceAround() const;
  void Face(vec3 place, float share);

  Ref<Building> buildingToBuild;
  State state_ = State::Idle;
  vec3 goal_{0};
  std::vector<vec3> way_;  // what is left of it, the next corner first
  double until_ = 0;       // when they have had enough of it
  bool isFirstTimeWhatToDo = true;
};
