/*
 * Holds the one Blackboard: Instance finds or makes it, and OnCreate registers it and has Scenes
 * keep its object.
 */
#include "core/Blackboard.h"

#include "core/Singleton.h"
#include "engine/world/scenes.h"

DESCRIBE(Blackboard) {
  type.Base<Component>();
  FIELDS(cityCamPos, mapCamPos);
}

namespace {
Ref<Blackboard> instance;
}  // namespace

Blackboard* Blackboard::Instance() { return FindOrMake(instance, "Blackboard"); }

void Blackboard::OnCreate() {
  instance = this;
  Scenes::Keep(*object);
}
