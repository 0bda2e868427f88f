/*
 * Finds an orb's sprite and colour in a loaded asset, and its name in the localization. Get
 * supplies the asset, GetOrbIcon searches its list, and the two getters turn a miss into an empty
 * sprite or white, so callers needn't handle null.
 */
#include "core/trade/OrbsDefinition.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"

DESCRIBE(OrbsDefinition::ColorSizePair) { FIELDS(color, size, sprite, rgbColor); }
DESCRIBE(OrbsDefinition) {
  type.Base<DataAsset>();
  FIELDS(orbIcons);
}

const OrbsDefinition& OrbsDefinition::Get() {
  // Static, because a reference to it is returned when the asset can't be loaded. Its list is
  // empty, so each lookup then ends in the error below.
  static const OrbsDefinition none;
  const OrbsDefinition* definition = Assets::Load<OrbsDefinition>("Orbs/Definition");
  return definition ? *definition : none;
}

const OrbsDefinition::ColorSizePair* OrbsDefinition::GetOrbIcon(OrbColor color, OrbSize size) const {
  // The first match wins where a pair is listed twice. The pointer leads into the list and is good
  // only as long as that stays unchanged.
  for (const ColorSizePair& orb : orbIcons)
    if (orb.color == color && orb.size == size) return &orb;
  Log::Error("[ERROR] No orb found for color:{0} and  size:{1}", EnumName(color), EnumName(size));
  return nullptr;
}

std::string OrbsDefinition::GetSprite(OrbColor color, OrbSize size) const {
  const ColorSizePair* orb = GetOrbIcon(color, size);
  return orb ? orb->sprite : "";
}

Colour OrbsDefinition::GetRgbColor(OrbColor color, OrbSize size) const {
  const ColorSizePair* orb = GetOrbIcon(color, size);
  return orb ? orb->rgbColor : Colour(1, 1, 1);
}

std::string OrbsDefinition::GetNameKey(OrbColor color, OrbSize size) {
  // GREEN and SMALL give "GREEN_SMALL_ORB".
  return EnumName(color) + "_" + EnumName(size) + "_ORB";
}
std::string OrbsDefinition::GetLocalizedName(OrbColor color, OrbSize size) {
  return VeltrinLocalization::Get(GetNameKey(color, size));
}
