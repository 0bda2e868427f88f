#pragma once
#include "engine/render/light.h"

// Sets the sun of the scene's light.
class ScenarioLightChange : public Component {
 public:
  Colour newColor;
  float newIntensity = 1.5f;
  DESCRIBED_CLASS(ScenarioLightChange)

 protected:
  void OnStart() override {
    if (auto* rig = Get<LightRig>()) rig->light.sun = vec3(newColor.Vec()) * newIntensity;
  }
};
