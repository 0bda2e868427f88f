#pragma once
#include "data/enums/Rarity.h"
#include "engine/base/colour.h"
#include "engine/world/component.h"

// How rare something is, as stars: <Stars name="stars"/>.
class RarityStars : public Component {
 public:
  std::optional<Rarity> rarity;  // to begin with
  DESCRIBED_CLASS(RarityStars)

  void SetRarity(Rarity rarity);
  void SetRarities(Rarity least, Rarity most);  // from so many to so many, with a dash between
  void SetColor(Colour color);

 protected:
  void OnCreate() override;

 private:
  void Show(int quantity, int dash);  // among them, if any
  Colour color_;
};
