/*
 * Fills an empty school with fighters drawn from owned statues, and lets passing time heal the
 * fighters who have no task.
 */
#include "flow/HomeLife.h"

#include "data/player/GameData.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/HealingTable.h"
#include "rules/rewards/StatueSO.h"

namespace {
constexpr size_t BEDS = 3;  // of a residence of the first level
}

bool HomeLife::WelcomeNewcomers(GameData& game) {
  if (!game.fighters.empty() || game.ThereIsAPendingFighterToHire()) return false;
  bool hasCome = false;
  for (auto& [id, quantity] : game.statuesOwned) {
    const StatueSO* statue = Assets::Load<StatueSO>("Statues/" + id);
    // Every fighter uses up one statue. With two statues of one kind and two of the next, two
    // fighters come from the first kind and one from the second, and then the beds are full.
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

void HomeLife::HealWounds(const GameData& game, double seconds) {
  for (auto& fighter : game.fighters) {
    double needed = HealingTable::GetHealingTime(*fighter) * FighterSettings::Get().healingAtHome;
    if (needed <= 0 || game.GetFighterCurrentTask(*fighter) != TaskTypes::NONE) continue;
    // With 100 seconds needed and 25 passed the share is 0.25, so health 0.5 becomes 0.625. The
    // clamp stops a long absence at full health.
    float share = float(std::clamp(seconds / needed, 0.0, 1.0));
    FighterManager::Instance().levels.ModifyHealth(*fighter, std::lerp(fighter->normalizedHealth, 1.0f, share));
  }
}
