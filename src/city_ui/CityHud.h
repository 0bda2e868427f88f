#pragma once
#include "city_ui/ResourceHud.h"

// The screen over a city: counters, doors to the windows, and the floating layers below them.
class CityHud : public ResourceHud {
 public:
  static inline Ref<CityHud> Instance;
  DESCRIBED_CLASS(CityHud)

  // True shows, false hides.
  void HideCityHud(bool hide) { ToggleCanvasLayer(CanvasLayer::HUD, hide); }
  void HideFloatingBack(bool hide) { ToggleCanvasLayer(CanvasLayer::FLOATING_BACK, hide); }
  void HideFloatingFront(bool hide) { ToggleCanvasLayer(CanvasLayer::FLOATING_FRONT, hide); }

 protected:
  void OnCreate() override;
};

// Lays the HUD over the city of its scene.
class CityHudFactory : public Component {
 public:
  static constexpr const char* k_prefabName = "CityHud";
  static void Create();
  DESCRIBED_CLASS(CityHudFactory)

 protected:
  void OnCreate() override;
};
