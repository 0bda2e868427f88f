/*
 * Gives out the scene list loaded from a table: All holds the one copy in a static, and
 * GetSceneInfo searches it.
 */
#include "core/scenes/ScenesInfo.h"

#include "engine/base/log.h"
#include "engine/files/from_files.h"

DESCRIBE(ScenesInfo::Scene) {
  type.Name("SceneInfo");
  FIELDS(sceneName, sceneSprite, nameKey);
}

const std::vector<ScenesInfo::Scene>& ScenesInfo::All() {
  static FromFiles<std::vector<Scene>> scenes([] { return Assets::LoadTable<Scene>("scenes/list"); });
  return *scenes;
}

const ScenesInfo::Scene* ScenesInfo::GetSceneInfo(std::string_view sceneName) {
  // The first match wins, and the pointer returned points into the shared list.
  for (const Scene& scene : All())
    if (scene.sceneName == sceneName) return &scene;
  Log::Error("[ERROR] Scene {0} not found in scene list", sceneName);
  return nullptr;
}
