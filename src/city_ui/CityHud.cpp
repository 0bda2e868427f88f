/*
 * Creates the city's HUD from its layout when the factory's scene starts, unless one is already
 * registered in Instance.
 */
#include "city_ui/CityHud.h"

#include "engine/base/log.h"
#include "engine/world/world.h"

DESCRIBE(CityHud) { type.Base<ResourceHud>(); }
DESCRIBE(CityHudFactory) { type.Base<Component>(); }

void CityHud::OnCreate() {
  // Set before the base class runs, so code called from there already finds the HUD.
  Instance = this;
  ResourceHud::OnCreate();
}

void CityHudFactory::OnCreate() {
  if (!CityHud::Instance) Create();
}
void CityHudFactory::Create() {
  Object* layout = Assets::Template(std::string("layouts/") + k_prefabName);
  if (!layout) return Log::Error("Prefab not found: {0}", k_prefabName);
  Object& hud = World::Get().Instantiate(*layout);
  hud.name = k_prefabName;
  World::Get().PutOnScreenClock(hud);
}
