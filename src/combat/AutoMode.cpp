/*
 * A chosen action passes at once, except in SEMI_AUTO, where CombatInput::secondaryPressed must
 * hold as well.
 */
#include "combat/AutoMode.h"

#include "combat/CombatInput.h"

bool MayAct(AUTO_MODE mode, bool chosen) {
  return chosen && (mode != AUTO_MODE::SEMI_AUTO || CombatInput::secondaryPressed);
}
