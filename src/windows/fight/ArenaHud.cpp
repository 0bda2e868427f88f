/*
 * Creates the arena's floor and two canvases filled from layout templates, and destroys the
 * canvases when it goes itself.
 */
#include "windows/fight/ArenaHud.h"

#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/world.h"
#include "rules/matches/ArenaFight.h"
#include "windows/fight/ArenaFloor.h"

DESCRIBE(ArenaHud) {
  type.Base<Component>();
  FIELDS(layout, news);
}

void ArenaHud::OnCreate() {
  if (ArenaFight::IsOpeningArena()) return;
  World::Get().Create("Floor", object).Add<ArenaFloor>();
  Lay(layout, ORDER);
  Lay(news, NEWS_ORDER);
}

void ArenaHud::Lay(const std::string& what, int order) {
  const Object* original = Assets::Template(what);
  // A layout without a template gets no canvas.
  if (!original) return;
  canvases_.push_back(Canvas::Make(original->name, order).object);
  World::Get().Instantiate(*original, canvases_.back());
}

void ArenaHud::OnDestroy() {
  // A canvas may be gone before the HUD is.
  for (auto& canvas : canvases_)
    if (canvas) canvas->Destroy();
}
