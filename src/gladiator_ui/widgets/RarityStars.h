#pragma once
#include "data/enums/Rarity.h"
#include "engine/world/component.h"

// As many lit stars as something is rare, beside the rows that they are.
class RarityStars : public Component {
 public:
  static constexpr int MOST = 5;
  void SetRarity(Rarity rarity);
  DESCRIBED_CLASS(RarityStars)
};
