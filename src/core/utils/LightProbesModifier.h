#pragma once
#include "engine/render/light.h"

// Makes what shadows get from sky and ground brighter or darker, for the whole scene.
class LightProbesModifier : public Component {
 public:
  float probresIntensityModifier = 1;
  DESCRIBED_CLASS(LightProbesModifier)
  void ModifyLightprobes();  // from the scene's own light, however often

 protected:
  void OnEnable() override { ModifyLightprobes(); }

 private:
  LightRig* FindLight();
  std::optional<std::pair<vec3, vec3>> originalProbes;  // from the sky, and from the ground
};
