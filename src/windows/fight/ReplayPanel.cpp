/*
 * Fills the panel of a stored match from its result: title first, then the opponent's clan, then
 * the same five displays for each side. Both sides go through one helper, so they can't drift
 * apart in format.
 */
#include "windows/fight/ReplayPanel.h"

#include "data/matches/MatchResult.h"
#include "engine/base/figures.h"
#include "rules/league/LeagueEvent.h"
#include "rules/matches/CombatManager.h"
#include "windows/clans/UIClan.h"
#include "windows/fight/NewCombatHud.h"

DESCRIBE(ReplayPanel) {
  type.Base<Component>();
  FIELDS(startReplay, eventName, playerNameLabel, playerFame, playerCityLevel, enemyNameLabel, enemyFame,
         enemyCityLevel, playerWinnerCup, enemyWinnerCup, enemyClanInfo, enemyClanName, playerDivisionIcon,
         enemyDivisionIcon, enemyUiClanBanner);
}

// The result must hold a snapshot, and the HUD must exist, as the title comes from it. If either
// side's info is missing, only the title is set.
void ReplayPanel::ConfigurePlayerAndEnemyInfo(const MatchResult& result) {
  const MatchSnapshot& match = *result.matchSnapshot;
  eventName->text = NewCombatHud::Instance->GetMatchTitle();
  const MatchPlayerInfo *player = match.playerInfo.get(), *enemy = match.enemyInfo.get();
  if (!player || !enemy) return;
  // The stored roles may be the other way round for whoever watches. After the swap everything
  // below, the clan included, speaks of the real opponent.
  if (enemy->ItsMe(CombatManager::localUserId)) std::swap(player, enemy);
  enemyClanInfo->SetActive(enemy->HasClan());
  enemyClanName->text = enemy->clanName;
  UIClan::ShowBanner(*enemyUiClanBanner, enemy->clanBanner, enemy->clanXP);
  Show({playerNameLabel, playerFame, playerCityLevel, playerDivisionIcon, playerWinnerCup}, *player, result);
  Show({enemyNameLabel, enemyFame, enemyCityLevel, enemyDivisionIcon, enemyWinnerCup}, *enemy, result);
}

void ReplayPanel::Show(const Side& side, const MatchPlayerInfo& info, const MatchResult& result) {
  side.name->text = info.name;
  side.fame->text = Grouped(info.fame);
  // Levels are stored from 0, so a stored 4 is shown as 5.
  side.cityLevel->text = Words::Key("CITY_LEVEL", {std::to_string(info.cityLevel + 1)});
  side.division->Initialize(LeagueEvent::Get(), info.division);
  side.winnerCup->SetActive(result.IsWinner(info.id));
}
