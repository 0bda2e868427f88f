#pragma once
#include "engine/render/light.h"

// What a light gave to shadows at first. It stays with that light, whoever changes it.
class OriginalProbes : public Component {
 public:
  vec3 sky{0}, bounce{0};
  DESCRIBED_CLASS(OriginalProbes)
};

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
};
