/*
 * Scales the sky and bounce light of the scene's LightRig. The first change stores the unscaled
 * values in an OriginalProbes beside the rig, and every change starts from those, so several
 * modifiers don't pile up: the last one counts.
 */
#include "core/utils/LightProbesModifier.h"

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

DESCRIBE(OriginalProbes) { type.Base<Component>(); }
DESCRIBE(LightProbesModifier) {
  type.Base<Component>();
  FIELDS(probresIntensityModifier);
}

// A scene without a light of its own has that of its land.
LightRig* LightProbesModifier::FindLight() {
  if (LightRig* rig = World::Get().Find<LightRig>()) return rig;
  SceneryView* view = World::Get().Find<SceneryView>();
  if (!view || !view->GetScenery()) return nullptr;
  // The new rig sits on this object, and the search above can find it the next time.
  auto& rig = object->Add<LightRig>();
  rig.light = view->GetScenery()->light;
  return &rig;
}

void LightProbesModifier::ModifyLightprobes() {
  LightRig* rig = FindLight();
  if (!rig) return;
  auto* originalProbes = rig->Get<OriginalProbes>();
  // Stored once only. Were it renewed each time, a modifier of 0.5 applied twice would leave a
  // quarter instead of half.
  if (!originalProbes) {
    originalProbes = &rig->object->Add<OriginalProbes>();
    originalProbes->sky = rig->light.sky, originalProbes->bounce = rig->light.bounce;
  }
  rig->light.sky = originalProbes->sky * probresIntensityModifier;
  rig->light.bounce = originalProbes->bounce * probresIntensityModifier;
}
