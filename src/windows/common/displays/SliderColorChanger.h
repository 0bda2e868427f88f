#pragma once
#include "engine/world/component.h"
#include "windows/common/displays/GradientSO.h"

class Bar;

// Beside a bar: its colour tells how full it is.
class SliderColorChanger : public Component {
 public:
  AssetRef<GradientSO> gradientSO;
  DESCRIBED_CLASS(SliderColorChanger)

 protected:
  void OnCreate() override { OnLateFrame(); }
  void OnLateFrame() override;
};
