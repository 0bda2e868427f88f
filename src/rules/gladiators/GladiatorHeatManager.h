#pragma once
#include "engine/world/component.h"

// How much a gladiator has fought lately: more with each fight, less with each day.
class GladiatorHeatManager : public Component {
 public:
  static inline Ref<GladiatorHeatManager> Instance;
  int mostHeat = 10;
  int lessADay = 3;
  DESCRIBED_CLASS(GladiatorHeatManager)
  void IncreaseHeatInFighter(const std::string& fighterDataID);
  void CoolDown();  // for the days that have passed

 protected:
  void OnCreate() override { Instance = this; }
};
