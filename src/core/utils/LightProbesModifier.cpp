#include "core/utils/LightProbesModifier.h"

#include "engine/world/world.h"

DESCRIBE(LightProbesModifier) {
  type.Base<Component>();
  FIELDS(probresIntensityModifier);
}

void LightProbesModifier::ModifyLightprobes() {
  LightRig* rig = World::Get().Find<LightRig>();
  if (!rig) return;
  if (!originalProbes) originalProbes.emplace(rig->light.sky, rig->light.bounce);
  rig->light.sky = originalProbes->first * probresIntensityModifier;
  rig->light.bounce = originalProbes->second * probresIntensityModifier;
}
