/*
 * Gives HUD states a typed pointer to their owner, which must be a NewCombatHud as the cast is
 * unchecked.
 */
#include "combat_hud/HudState.h"

#include "combat_hud/NewCombatHud.h"

void HudState::Init() { myOwner = static_cast<NewCombatHud*>(owner); }
