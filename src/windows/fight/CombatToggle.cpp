/*
 * Keeps a switch's state and fills the tile beside it to match, if there is one.
 */
#include "windows/fight/CombatToggle.h"

#include "engine/ui/button.h"

DESCRIBE(CombatToggle) {
  type.Base<Component>();
  FIELDS(toggleOn, toggleOff, isOn);
}

void CombatToggle::Toggle(bool on) {
  isOn = on;
  if (Tile* tile = Get<Tile>()) tile->fill = on ? toggleOn : toggleOff;
}
