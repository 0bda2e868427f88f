/*
 * Makes the object for a manager, as a copy of its template where that asset exists and empty
 * otherwise.
 */
#include "core/Singleton.h"

#include "engine/files/assets.h"

Object& MakeManager(const std::string& name, Object* parent) {
  std::string path = "managers/" + name;
  const Object* original = Assets::Exists(path) ? Assets::Template(path) : nullptr;
  Object& made = original ? World::Get().Instantiate(*original, parent) : World::Get().Create(name, parent);
  made.name = name;
  return made;
}
