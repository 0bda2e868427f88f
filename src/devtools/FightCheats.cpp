// Cheats for the fight that runs.
#include "devtools/Cheats.h"
#include "rules/fight/LifeModule.h"
#include "rules/matches/CombatManager.h"

namespace {
CombatManager& TheFight() {
  if (!CombatManager::Instance || !CombatManager::Instance->Initialized) throw Cheats::Fault{"nobody fights"};
  return *CombatManager::Instance;
}

// The fight begins at once when it has not yet, and ends by the side's last death.
void Strike(bool isPlayer) {
  CombatManager& fight = TheFight();
  if (!fight.IsInCombat()) {
    if (fight.GetFighters(true).empty()) throw Cheats::Fault{"no gladiator stands in the arena"};
    fight.StartCombat();
  }
  for (AbstractFighter* fighter : fight.GetFighters(isPlayer))
    if (!fight.IsIn(fight.lastDeathState)) fighter->MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

const Cheats::Entry win{"Win", "", [](Cheats::Words&) { Strike(false); }};
const Cheats::Entry lose{"Lose", "", [](Cheats::Words&) { Strike(true); }};
}  // namespace
