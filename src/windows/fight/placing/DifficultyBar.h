#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"

// How the team on the arena compares with the enemy and what a win would teach each of it, with a warning where that is
// nothing.
class DifficultyBar : public Component {
 public:
  DESCRIBED_CLASS(DifficultyBar)
  void Show(int player, int enemy, int xp);
  void ToggleOff();  // nobody is fought
  void UpdateBar(float combatXPMultiplier);

 protected:
  void OnCreate() override;

 private:
  Ref<Text> playerPower, enemyPower;
  Ref<Bar> bar;
  Ref<Object> powers, noXPObject;
};
