#pragma once
#include "rules/city/buildings/ActionBuilding.h"

// What a house can do for one gladiator now, as its list tells it.
struct HouseWork {
  enum class State { Ready, Running, Done, Refused };
  State state = State::Refused;
  std::string refusal;
  QevResourcesCollection cost;
  float seconds = 0;
  std::shared_ptr<Veltrin::TaskManaging::Task> task;  // that runs
  int power = 0, extraPower = 0;                      // that one point more of training would add

  static HouseWork Of(const ActionBuilding& house, const CityFighter& gladiator);
  // Who needs the house most stands first; whom it can't help, last.
  static std::vector<CityFighter*> Order(const ActionBuilding& house, std::vector<CityFighter*> gladiators);
};
