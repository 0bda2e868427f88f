#include "windows/fight/ArenaHud.h"

#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/world.h"
#include "rules/matches/ArenaFight.h"
#include "windows/fight/ArenaFloor.h"

DESCRIBE(ArenaHud) {
  type.Base<Component>();
  FIELDS(layout);
}

void ArenaHud::OnCreate() {
  if (ArenaFight::IsOpeningArena()) return;
  const Object* original = Assets::Template(layout);
  if (!original) return;
  World::Get().Create("Floor", object).Add<ArenaFloor>();
  canvas_ = Canvas::Make("CombatHud", ORDER).object;
  World::Get().Instantiate(*original, canvas_);
}

void ArenaHud::OnDestroy() {
  if (canvas_) canvas_->Destroy();
}
