#pragma once
#include "engine/world/component.h"

class HeroFigtherSO;

// Stands beside the button with a price that unlocks a hero; hidden when there is nothing to unlock.
class HeroUnlockButton : public Component {
 public:
  DESCRIBED_CLASS(HeroUnlockButton)
  void Show(const HeroFigtherSO& hero);
};
