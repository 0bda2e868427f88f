#pragma once
#include "engine/world/world.h"

// For components of which a run or a scene has one: the one held, else one in the loaded scenes, else a new one, from
// the template "managers/NAME" where there is one.
Object& MakeManager(const std::string& name, Object* parent = nullptr);

template <class T>
T* FindOrMake(Ref<T>& held, const char* name) {
  if (!held) held = World::Get().Find<T>();
  if (!held) held = MakeManager(name).template GetOrAdd<T>();
  return held;
}
