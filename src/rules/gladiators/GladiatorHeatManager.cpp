/*
 * Raises a gladiator's heat by one per call, up to mostHeat, and lowers everyone's by lessADay for
 * each day since the last check.
 */
#include "rules/gladiators/GladiatorHeatManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

DESCRIBE(GladiatorHeatManager) {
  type.Base<Component>();
  FIELDS(mostHeat, lessADay);
}

void GladiatorHeatManager::IncreaseHeatInFighter(const std::string& fighterDataID) {
  // Cooling comes first: after one day 10 becomes 7, then 8. The other order would end at 7.
  CoolDown();
  auto fighter = CurrentGame::gameData->GetFighter(fighterDataID);
  if (fighter) fighter->SetCurrentHeat(std::min(mostHeat, fighter->CurrentHeat + 1));
}

void GladiatorHeatManager::CoolDown() {
  GameData& game = *CurrentGame::gameData;
  int days =
      game.lastDailyHeatCheck.IsSet() ? (CurrentGame::ServerTime().Date() - game.lastDailyHeatCheck.Date()).Days() : 0;
  // Without an earlier date, days is 0 and no heat is lost.
  if (days < 1 && game.lastDailyHeatCheck.IsSet()) return;
  for (auto& fighter : game.fighters) fighter->SetCurrentHeat(fighter->CurrentHeat - lessADay * days);
  game.UpdateDateFromDailyHeatCheck();
}
