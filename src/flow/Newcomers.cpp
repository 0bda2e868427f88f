#include "flow/Newcomers.h"

#include "data/player/GameData.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/rewards/StatueSO.h"

namespace {
constexpr size_t BEDS = 3;  // of a residence of the first level
}

bool WelcomeNewcomers(GameData& game) {
  if (!game.fighters.empty() || game.ThereIsAPendingFighterToHire()) return false;
  bool hasCome = false;
  for (auto& [id, quantity] : game.statuesOwned) {
    const StatueSO* statue = Assets::Load<StatueSO>("Statues/" + id);
    while (statue && quantity > 0 && game.fighters.size() < BEDS) {
      auto fighter =
          FighterManager::Instance().recruits.GetRandomStatueFighter(*statue, std::max(1, game.GetHqLevel()));
      if (!fighter) break;
      game.AddFighter(fighter);
      --quantity;
      hasCome = true;
    }
  }
  if (hasCome) game.SetFightersName();
  return hasCome;
}
