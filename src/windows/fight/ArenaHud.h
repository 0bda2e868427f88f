#pragma once
#include "engine/world/component.h"

// Lays the HUD over an arena, unless the computer fights there for nobody to see.
class ArenaHud : public Component {
 public:
  std::string layout = "layouts/CombatHud";
  DESCRIBED_CLASS(ArenaHud)

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  static constexpr int ORDER = 10;  // below windows
  Ref<Object> canvas_;
};
