#pragma once
#include "engine/world/component.h"

// Lays the HUD over an arena, unless the computer fights there for nobody to see.
class ArenaHud : public Component {
 public:
  std::string layout = "layouts/CombatHud";
  std::string news = "layouts/ArenaNews";  // over what floats from the fighters
  DESCRIBED_CLASS(ArenaHud)

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  static constexpr int ORDER = 10, NEWS_ORDER = 13;  // below windows
  void Lay(const std::string& what, int order);
  std::vector<Ref<Object>> canvases_;
};
