#pragma once
#include "engine/world/component.h"

class Bar;

// Has the bar on its object show how far the start of the game has come.
class GameInitializationLoadingBar : public Component {
 public:
  DESCRIBED_CLASS(GameInitializationLoadingBar)

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Show(float progress);
  Ref<Bar> mySlider;
};
