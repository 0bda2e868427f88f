#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"

// How the team on the arena compares with the enemy, and a warning where the fight would teach it nothing.
class DifficultyBar : public Component {
 public:
  DESCRIBED_CLASS(DifficultyBar)
  void ShowPowers(int player, int enemy);
  void ToggleOff();  // nobody is fought
  void UpdateBar(float combatXPMultiplier);

 protected:
  void OnCreate() override;

 private:
  Ref<Text> playerPower, enemyPower;
  Ref<Bar> bar;
  Ref<Object> powers, noXPObject;
};
