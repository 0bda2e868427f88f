#pragma once
#include <gtest/gtest.h>

#include "app/Game.h"
#include "rules/fight/hex/HexCoord.h"

class CombatManager;

// A person before the fight of the fifth mission, with a team of six to choose from: four sound ones, a hurt one and a
// fallen one. Everything is done on the screen, as in the game.
class InArena : public testing::Test {
 protected:
  InArena();
  ~InArena() override;
  CombatManager& Combat();
  void Pass(float seconds);
  std::string Do(const std::string& line);  // a step of a script; empty when it went well
  static std::string PlaceOf(HexCoord cell, float height = 0);
  void GoToFight();                                    // with the team as it stands
  void Place(const std::string& name, HexCoord cell);  // and waits until the gladiator stands there

  Game game;
};
