#pragma once
#include "engine/base/event.h"
#include "engine/world/scenes.h"

namespace Code {
// Scenes with what goes with them, and assets by label. A single asset is loaded by its path through Assets: at once,
// and only once a run.
class AddressablesTools {
 public:
  // "City" closes the windows of the HUD first, and has its pictures at hand afterwards.
  static std::shared_ptr<const SceneLoad> LoadSceneAsync(const std::string& scene, bool additive);
  static Event<>& OnCloseAllHud();

  // A label is a file in assets/labels/ with a key a line.
  static std::vector<std::string> GetObjectsByLabel(const std::string& label);
  static void LoadObjectsByLabel(const std::string& label);
  // What follows the last slash of a key.
  static std::string RegexString(const std::string& key) { return key.substr(key.rfind('/') + 1); }
};
}  // namespace Code
