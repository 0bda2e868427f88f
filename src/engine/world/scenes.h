#pragma once
#include "engine/world/object.h"

// Scenes are templates in assets/scenes/. A change happens between two frames: what does not stay across scenes ends,
// and all objects of the new scene exist before the first of their hooks runs.
class SceneLoad {
 public:
  std::string name;
  bool isDone = false;
  bool hasFailed = false;  // there is no such scene; the old one goes on
  Ref<Object> scene;
};

namespace Scenes {
// In the order of the requests. An additive scene joins those that are there.
std::shared_ptr<const SceneLoad> Load(std::string name, bool additive = false);
std::string Active();  // the one that was last loaded alone; none at first
// Takes the object out of its scene, so that it outlives it.
void Keep(Object& object);
}  // namespace Scenes
