/*
 * Ranks the fighters of a clan war under their clan's total. A plain Open picks the running war or
 * else the previous one and hands it to the ClanWarsData overload, while a war from the history
 * has its own overload. Both work out which of the two teams is the player's before they fill a
 * panel. The enemy's panel appears only for the running war. Initialize hides the standing, so
 * ShowStanding has to come after it.
 */
#include "windows/clan_wars/ClanWarsRankingWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/clans/Clan.h"
#include "windows/clans/UIClan.h"

DESCRIBE(ClanWarsPlayerScoreInfo) {
  type.Base<Component>();
  FIELDS(position, playerName, numberOfCombats, score);
}
DESCRIBE(ClanWarsTeamScoreInfo) {
  type.Base<Component>();
  FIELDS(arenasAmount, pointPerMinute);
}
DESCRIBE(ClanWarsTeamPlayerScoreInfo) {
  type.Base<Component>();
  FIELDS(teamFlag, teamName, noFights, players, warPoints, flagLaurel, standing);
}
DESCRIBE(ClanWarsRankingWindow) {
  type.Base<QevWindow>();
  FIELDS(myTeamRanking, enemyTeamRanking);
}

void ClanWarsPlayerScoreInfo::Initialize(const ClanWarDetails::WarAttackerEntry& player, int place) {
  position->text = std::to_string(place);
  playerName->text = player.name;
  numberOfCombats->text = std::to_string(player.attackCount);
  score->text = Grouped(player.score);
  // The player's own row stands out whatever its place. The others alternate: place 2 gets Well,
  // place 3 gets Row.
  Get<Surface>()->look = player.id == CurrentGame::UserId() ? SurfaceLook::Placed
                         : place % 2 == 0                   ? SurfaceLook::Well
                                                            : SurfaceLook::Row;
}

void ClanWarsTeamPlayerScoreInfo::Initialize(const ClanWarDetails::WarTeamData& team,
                                             const std::vector<ClanWarDetails::WarAttackerEntry>& all, int points,
                                             int enemysPoints) {
  warPoints->text = Grouped(points);
  // The comparison is strict, so at 300 to 300 neither side wears the laurel.
  flagLaurel->object->SetActive(points > enemysPoints);
  standing->object->SetActive(false);
  UIClan::ShowBanner(*teamFlag, team.bannerBase64, team.xp);
  teamName->text = team.teamName;
  // The counter lives in the lambda, hence mutable. Places follow the order of the list, so equal
  // scores still get different numbers.
  players.Show(all, [place = 0](auto& row, const ClanWarDetails::WarAttackerEntry& player) mutable {
    row.Initialize(player, ++place);
  });
  noFights->object->SetActive(all.empty());
}

void ClanWarsTeamPlayerScoreInfo::ShowStanding(bool isMyTeam) {
  standing->object->SetActive(true);
  standing->RefreshInfo(isMyTeam);
}

void ClanWarsTeamScoreInfo::RefreshInfo(bool isMyTeam) {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  int held = isMyTeam ? wars.MyTeamCapturePoints : wars.EnemyTeamCapturePoints;
  std::string ofAll = std::to_string(held) + "/" + std::to_string(ClanWarPoint::All().size());
  arenasAmount->text = Words::Key("CLAN_WARS_HELD", {ofAll});
  pointPerMinute->text = "+" + std::to_string(wars.GetScoresPerSampleTime(isMyTeam));
}

void ClanWarsRankingWindow::Open() {
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  // Either pointer may be null; the overload closes the window again in that case.
  Open(wars.GetClanWarData() ? wars.GetClanWarData() : wars.GetPreviousClanWarsData());
}

void ClanWarsRankingWindow::Open(ClanWarsData* war) {
  QevWindow::Open();
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  if (!war || !Clan::HasClan() || !war->GetTeamData(true)) return Close(false);
  bool isFirst = Clan::IsCurrent(war->GetTeamData(true)->teamId);
  // The same object means the running war. Its scores then come from the manager instead of the
  // war's own data.
  bool runs = war == wars.GetClanWarData();
  int mine = runs ? wars.MyTeamScore : war->GetScore(true), theirs = runs ? wars.EnemyTeamScore : war->GetScore(false);
  myTeamRanking->Initialize(*war->GetTeamData(isFirst), ClanWarsManager::GetParticipationDetails(*war, true), mine,
                            theirs);
  enemyTeamRanking->object->SetActive(runs);
  if (!runs) return;
  enemyTeamRanking->Initialize(*war->GetTeamData(!isFirst), ClanWarsManager::GetParticipationDetails(*war, false),
                               theirs, mine);
  myTeamRanking->ShowStanding(true);
  enemyTeamRanking->ShowStanding(false);
}

void ClanWarsRankingWindow::Open(const ClanWarHistory& war) {
  QevWindow::Open();
  if (war.teams.size() < 2) return Close(false);
  bool isFirst = Clan::IsCurrent(war.teams[0].teamId);
  // A copy, since the history is const and the enemy's fighters have to go from the list.
  std::vector<ClanWarDetails::WarAttackerEntry> mine = war.attackers;
  std::erase_if(mine, [](auto& player) { return !player.isYourTeam; });
  // If teams[0] isn't the player's clan, teams[1] is taken for it without a further look.
  const auto &own = war.teams[isFirst ? 0 : 1], &enemy = war.teams[isFirst ? 1 : 0];
  myTeamRanking->Initialize(own, mine, own.warPoints, enemy.warPoints);
  enemyTeamRanking->object->SetActive(false);
}
