#pragma once
#include "engine/base/type.h"

// The scenes that a player can choose between or is told of, with their pictures: assets/scenes/list.csv.
class ScenesInfo {
 public:
  struct Scene {
    std::string sceneName;
    std::string sceneSprite;
    std::string nameKey;
    DESCRIBED(Scene)
  };
  static const Scene* GetSceneInfo(std::string_view sceneName);  // none, and an error, for a name that is not listed
  static const std::vector<Scene>& All();
};
