#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"

// How much a win would teach the team on the arena, with a warning where that is nothing, between the powers of both
// sides.
class DifficultyBar : public Component {
 public:
  DESCRIBED_CLASS(DifficultyBar)
  void Show(int player, int enemy, int xp);
  void ToggleOff();          // nobody is fought
  void Toggle(bool isSeen);  // the bar itself
  void UpdateBar(float combatXPMultiplier);
  bool TeachesNothing() const { return noXPObject->IsActiveSelf(); }

 protected:
  void OnCreate() override;

 private:
  Ref<Text> playerPower, enemyPower;
  Ref<Bar> bar;
  Ref<Object> powers, noXPObject;
};
