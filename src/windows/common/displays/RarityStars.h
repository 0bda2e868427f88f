#pragma once
#include "data/enums/Rarity.h"
#include "engine/base/colour.h"
#include "engine/world/component.h"

// How rare something is, as stars: <Stars name="stars"/>.
class RarityStars : public Component {
 public:
  static constexpr int MOST = 5;
  std::optional<Rarity> rarity;  // to begin with
  DESCRIBED_CLASS(RarityStars)

  void SetRarity(Rarity rarity);                // so many lit ones of all
  void SetRarities(Rarity least, Rarity most);  // from so many to so many, with a dash between
  void SetColor(Colour color);

 protected:
  void OnCreate() override;

 private:
  void Show(int index, const char* icon, bool isLit);
  Colour color_;
};
