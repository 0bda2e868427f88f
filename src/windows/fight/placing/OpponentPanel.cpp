#include "windows/fight/placing/OpponentPanel.h"

#include "data/matches/MatchSnapshot.h"
#include "engine/base/figures.h"
#include "rules/league/LeagueEvent.h"
#include "rules/matches/MatchRewards.h"

DESCRIBE(OpponentPanel) {
  type.Base<Component>();
  FIELDS(nextButton, searches, playerDivision, divisionIcon, playerNameLabel, playerPower, enemyNameLabel, enemyPower,
         enemyClanName, chestReward, fameGain, fameLoss, playerBanner, enemyBanner, fameParent, victoryRewards);
}

namespace {
void ShowBanner(UIClanBanner& banner, const MatchPlayerInfo& side) {
  banner.object->SetActive(side.HasClan());
  banner.RefreshContent(side.clanBanner);
}
}  // namespace

void OpponentPanel::Show(const MatchSnapshot& match, const MultiplayerEvent* event) {
  const LeagueEvent& league = LeagueEvent::Get();
  if (const MatchPlayerInfo* player = match.playerInfo.get()) {
    playerNameLabel->text = player->name;
    ShowBanner(*playerBanner, *player);
    playerDivision->icon = league.GetDivisionInfoAtIndex(player->division).divisionSmallIcon;
  }
  if (const MatchPlayerInfo* enemy = match.enemyInfo.get()) {
    enemyNameLabel->text = enemy->name;
    divisionIcon->icon = league.GetDivisionInfoAtIndex(enemy->division).divisionSmallIcon;
    ShowBanner(*enemyBanner, *enemy);
    enemyClanName->text = enemy->clanName;
  }
  victoryRewards.Show(MatchRewards::LoadAllFixedRewards(match)->GetAllRewards(),
                      [](QevResourceIconPair& pair, const RewardsRegistry::Line& line) { pair.SetReward(*line); });
  chestReward->object->SetActive(event);
  fameParent->SetActive(event);
  if (!event) return;
  chestReward->text = event->GetLootMetaLevelQuality(match);
  ShowFame(match, *event);
}

void OpponentPanel::ShowPowers(int player, int enemy) {
  playerPower->text = Grouped(player);
  enemyPower->text = Grouped(enemy);
}

// As if the best of both sides fought.
void OpponentPanel::ShowFame(const MatchSnapshot& match, const MultiplayerEvent& event) {
  auto dataOf = [](const MatchPlayerInfo& side) {
    int power = side.bestThreeFightersPowerSum;
    return BaseMatch::PlayerCombatDataForFameAndXp{power, power / 3, power, side.fame};
  };
  if (!match.playerInfo || !match.enemyInfo) return;
  auto own = dataOf(*match.playerInfo), other = dataOf(*match.enemyInfo);
  fameGain->text = Signed(event.GetFame(match.difficulty, own, other, true));
  fameLoss->text = Signed(event.GetFame(match.difficulty, own, other, false));
}
