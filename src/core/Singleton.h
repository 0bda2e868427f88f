#pragma once
#include "engine/world/world.h"

// For components of which a run or a scene has one: the one held, else one in the loaded scenes, else a new one on an
// object of that name.
template <class T>
T* FindOrMake(Ref<T>& held, const char* name) {
  if (!held) held = World::Get().Find<T>();
  if (!held) held = World::Get().Create(name).template Add<T>();
  return held;
}
