#pragma once
#include "engine/world/component.h"

class HeroFigtherSO;
class Image;
class Text;

// Stands beside the button with a price that unlocks a hero; hidden when there is nothing to unlock.
class HeroUnlockButton : public Component {
 public:
  DESCRIBED_CLASS(HeroUnlockButton)
  void Show(const HeroFigtherSO& hero);
};

// How many of the tokens that a hero comes for the player has; hidden when he has the hero.
class HeroTokens : public Component {
 public:
  DESCRIBED_CLASS(HeroTokens)
  void Show(const HeroFigtherSO& hero);

 private:
  Ref<Image> icon;
  Ref<Text> count;
};
