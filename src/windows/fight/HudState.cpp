#include "windows/fight/HudState.h"

#include "windows/fight/NewCombatHud.h"

void HudState::Init() { myOwner = static_cast<NewCombatHud*>(owner); }
