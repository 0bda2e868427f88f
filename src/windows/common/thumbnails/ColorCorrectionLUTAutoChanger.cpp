/*
 * Once, on creation, tints the sun, sky and bounce light of a model's rig with the hue of the
 * scene's light; without a scenery or a rig nothing changes.
 */
#include "windows/common/thumbnails/ColorCorrectionLUTAutoChanger.h"

#include "engine/render/light.h"
#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

DESCRIBE(ColorCorrectionLUTAutoChanger) {
  type.Base<Component>();
  FIELDS(strength);
}

void ColorCorrectionLUTAutoChanger::OnCreate() {
  auto* land = World::Get().Find<SceneryView>();
  const Scenery* scenery = land ? land->GetScenery() : nullptr;
  auto* rig = Get<LightRig>();
  if (!scenery || !rig) return;
  // The hue alone: models are as bright everywhere.
  auto tint = [this](vec3& light, vec3 scene) {
    // Dividing by the mean leaves pure hue: (0.6, 0.3, 0.3) gives (1.5, 0.75, 0.75), at strength
    // 0.4 a factor of (1.2, 0.9, 0.9). Black light has none to give.
    float grey = (scene.r + scene.g + scene.b) / 3;
    if (grey > 0) light *= glm::mix(vec3(1), scene / grey, strength);
  };
  tint(rig->light.sun, scenery->light.sun);
  tint(rig->light.sky, scenery->light.sky);
  tint(rig->light.bounce, scenery->light.bounce);
}
