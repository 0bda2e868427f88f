#include "core/utils/LightProbesModifier.h"

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

DESCRIBE(LightProbesModifier) {
  type.Base<Component>();
  FIELDS(probresIntensityModifier);
}

void LightProbesModifier::ModifyLightprobes() {
  LightRig* rig = World::Get().Find<LightRig>();
  for (SceneryView* view : World::Get().FindAll<SceneryView>())
    if (const Scenery* land = rig ? nullptr : view->GetScenery()) (rig = &object->Add<LightRig>())->light = land->light;
  if (!rig) return;
  if (!originalProbes) originalProbes.emplace(rig->light.sky, rig->light.bounce);
  rig->light.sky = originalProbes->first * probresIntensityModifier;
  rig->light.bounce = originalProbes->second * probresIntensityModifier;
}
