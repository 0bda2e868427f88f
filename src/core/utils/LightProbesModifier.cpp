#include "core/utils/LightProbesModifier.h"

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

DESCRIBE(LightProbesModifier) {
  type.Base<Component>();
  FIELDS(probresIntensityModifier);
}

// A scene without a light of its own has that of its land.
LightRig* LightProbesModifier::FindLight() {
  if (LightRig* rig = World::Get().Find<LightRig>()) return rig;
  SceneryView* view = World::Get().Find<SceneryView>();
  if (!view || !view->GetScenery()) return nullptr;
  auto& rig = object->Add<LightRig>();
  rig.light = view->GetScenery()->light;
  return &rig;
}

void LightProbesModifier::ModifyLightprobes() {
  LightRig* rig = FindLight();
  if (!rig) return;
  // Another one may have changed them already.
  for (LightProbesModifier* other : World::Get().FindAll<LightProbesModifier>())
    if (!originalProbes && other->originalProbes) originalProbes = other->originalProbes;
  if (!originalProbes) originalProbes.emplace(rig->light.sky, rig->light.bounce);
  rig->light.sky = originalProbes->first * probresIntensityModifier;
  rig->light.bounce = originalProbes->second * probresIntensityModifier;
}
