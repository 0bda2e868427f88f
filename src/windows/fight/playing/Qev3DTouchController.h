#pragma once
#include "engine/world/component.h"

// How hard the player presses, from 0 to 1. A mouse has no pressure: its second button presses as hard as can be.
class Qev3DTouchController : public Component {
 public:
  static constexpr float MIN_PRESSURE_THRESHOLD = 0.05f;
  DESCRIBED_CLASS(Qev3DTouchController)
  static bool IsSupported();
  bool IsPressed() const { return pressure > MIN_PRESSURE_THRESHOLD; }
  float Pressure() const { return pressure; }

 protected:
  void OnFrame() override;

 private:
  float pressure = 0;
};
