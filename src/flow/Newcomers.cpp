/*
 * Gives a player without fighters one drawn from a fixed statue asset, taking nothing from his own
 * statues; a missing asset or failed draw returns false before anybody is added.
 */
#include "flow/Newcomers.h"

#include "data/player/GameData.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/rewards/StatueSO.h"

bool WelcomeNewcomers(GameData& game) {
  if (!game.fighters.empty() || game.ThereIsAPendingFighterToHire()) return false;
  const StatueSO* statue = Assets::Load<StatueSO>("Statues/Fighter_Statue_Wood");
  auto fighter =
      statue ? FighterManager::Instance().recruits.GetRandomStatueFighter(*statue, std::max(1, game.GetHqLevel()))
             : nullptr;
  if (!fighter) return false;
  game.AddFighter(fighter);
  game.SetFightersName();
  return true;
}
