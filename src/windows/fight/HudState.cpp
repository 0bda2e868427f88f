/*
 * Gives the HUD's states their typed owner and passes taps on to the enemy under them.
 */
#include "windows/fight/HudState.h"

#include "windows/fight/ArenaTaps.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/playing/ArenaPointer.h"

// The cast is unchecked, so only a NewCombatHud may own these states.
void HudState::Init() { myOwner = static_cast<NewCombatHud*>(owner); }

void HudState::HearPressedEnemies() {
  if (!myOwner->Taps().WasTapped()) return;
  if (AbstractFighter* enemy = ArenaPointer::FighterUnder(false)) enemy->OnPointerUpDelegate();
}
