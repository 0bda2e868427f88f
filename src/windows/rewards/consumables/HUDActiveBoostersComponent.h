#pragma once
#include "engine/ui/display.h"
#include "rules/items/consumables/BoosterManager.h"

// The mark over the city while a booster works.
class HUDActiveBoostersComponent : public Component {
 public:
  void CheckActiveBoosters();
  DESCRIBED_CLASS(HUDActiveBoostersComponent)

 protected:
  void OnCreate() override;
  void OnStart() override { CheckActiveBoosters(); }
  void OnEnable() override;

 private:
  void OnBoosterActive(BoosterType) { CheckActiveBoosters(); }
  void OnWindowOpened() { activeBoosterParticles->object->SetActive(false); }
  void OnWindowClosed() { activeBoosterParticles->object->SetActive(true); }
  Ref<Chip> timeLeft;                // of the first to end
  Ref<Rect> activeBoosterParticles;  // its light, which doesn't shine through windows
};
