/*
 * Gives the water a light of its own during the flight and turns it to its final direction
 * afterwards. If no tagged object named Water has scenery, water_ stays null and IntroEnds changes
 * no light.
 */
#include "windows/fight/stage/intros/ScenarioIntroTemple.h"

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

DESCRIBE(ScenarioIntroTemple) {
  type.Base<ScenarioIntro>();
  FIELDS(m_lightDirIntro, m_lightDirEnd);
}

void ScenarioIntroTemple::InitializeIntro() {
  ScenarioIntro::InitializeIntro();
  for (Object* part : World::Get().FindAllByTag("IntroObject")) {
    auto* land = part->name == "Water" ? part->Get<SceneryView>() : nullptr;
    if (!land || !land->GetScenery()) continue;
    water_ = part->GetOrAdd<LightRig>();
    // Taken over from the scenery first, so that only the direction differs.
    water_->light = land->GetScenery()->light;
    water_->light.from = vec3(m_lightDirIntro);
  }
}

void ScenarioIntroTemple::IntroEnds() {
  ScenarioIntro::IntroEnds();
  if (water_) water_->light.from = vec3(m_lightDirEnd);
}
