#pragma once
#include "engine/world/component.h"

// How a button shows that what it switches is on.
class CombatToggle : public Component {
 public:
  std::string toggleOn = "saffron", toggleOff = "foot";  // fills of the tile beside it
  bool isOn = false;
  DESCRIBED_CLASS(CombatToggle)

  void ToggleOn() { Toggle(true); }
  void ToggleOff() { Toggle(false); }
  void Toggle(bool on);

 protected:
  void OnCreate() override { Toggle(isOn); }
};
