#pragma once
#include "data/items/OrbCollection.h"
#include "engine/base/colour.h"
#include "engine/files/assets.h"

// How orbs look, by colour and size: "Orbs/Definition".
class OrbsDefinition : public DataAsset {
 public:
  struct ColorSizePair {
    OrbColor color = OrbColor::NONE;
    OrbSize size = OrbSize::NONE;
    std::string sprite;
    Colour rgbColor;
    DESCRIBED(ColorSizePair)
  };
  std::vector<ColorSizePair> orbIcons;

  static const OrbsDefinition& Get();
  const ColorSizePair* GetOrbIcon(OrbColor color, OrbSize size) const;  // none, with an error, for orbs that nobody has
  std::string GetSprite(OrbColor color, OrbSize size) const;
  Colour GetRgbColor(OrbColor color, OrbSize size) const;
  static std::string GetNameKey(OrbColor color, OrbSize size);
  static std::string GetLocalizedName(OrbColor color, OrbSize size);
  DESCRIBED_CLASS(OrbsDefinition)
};
