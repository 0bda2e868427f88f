/*
 * Loads scenes and preloads assets by label. For the city the HUD event goes out and two labels
 * are loaded before the scene itself is asked for.
 */
#include "core/scenes/AddressablesTools.h"

#include "engine/base/plain_text.h"
#include "engine/files/assets.h"

namespace Code {
Event<>& AddressablesTools::OnCloseAllHud() {
  static Event<> event;
  return event;
}

std::shared_ptr<const SceneLoad> AddressablesTools::LoadSceneAsync(const std::string& scene, bool additive) {
  if (scene == "City") {
    OnCloseAllHud().Raise();
    for (const char* label : {"BuildingIcons", "HireGladiators"}) LoadObjectsByLabel(label);
  }
  return Scenes::Load(scene, additive);
}

std::vector<std::string> AddressablesTools::GetObjectsByLabel(const std::string& label) {
  std::vector<std::string> keys;
  std::string text = Assets::ReadText("labels/" + label + ".txt").value_or("");
  for (std::string_view rest = text; !rest.empty();) {
    // Without a further newline find gives npos, which min turns into the length left.
    size_t end = std::min(rest.find('\n'), rest.size());
    if (std::string_view key = Trim(rest.substr(0, end)); !key.empty()) keys.emplace_back(key);
    // The newline goes too; after a last line without one, end + 1 would exceed what is left.
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return keys;
}

void AddressablesTools::LoadObjectsByLabel(const std::string& label) {
  for (const std::string& key : GetObjectsByLabel(label)) Assets::Template(key);
}
}  // namespace Code
