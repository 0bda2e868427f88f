/*
 * Lets a chosen action through at once, except in semi-automatic mode, where the secondary button
 * must also be pressed.
 */
#include "rules/fight/AutoMode.h"

#include "rules/fight/CombatInput.h"

bool MayAct(AUTO_MODE mode, bool chosen) {
  return chosen && (mode != AUTO_MODE::SEMI_AUTO || CombatInput::secondaryPressed);
}
