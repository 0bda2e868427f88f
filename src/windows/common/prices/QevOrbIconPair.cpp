/*
 * Writes a number of orbs as "x3" beside their picture, and marks it as a loss when
 * checkEnoughOrbs is set and too few are held.
 */
#include "windows/common/prices/QevOrbIconPair.h"

#include "core/trade/OrbManager.h"

DESCRIBE(QevOrbIconPair) {
  type.Base<Component>();
  FIELDS(checkEnoughOrbs, icon, label);
}

void QevOrbIconPair::Set(const OrbCollection& orb) {
  label->text = "x" + std::to_string(orb.quantity);
  icon->icon = OrbManager::GetSprite(orb.orbColor, orb.orbSize);
  label->tone = checkEnoughOrbs && !OrbManager::HasEnoughOrbs(orb) ? Tone::Loss : Tone::Plain;
  object->SetActive(true);
}
