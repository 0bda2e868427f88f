#include "windows/clan_wars/ClanWarsRankingWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/clans/Clan.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(ClanWarsPlayerScoreInfo) {
  type.Base<Component>();
  FIELDS(position, playerName, numberOfCombats, score);
}
DESCRIBE(ClanWarsTeamPlayerScoreInfo) {
  type.Base<Component>();
  FIELDS(teamFlag, teamName, noFights, players);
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
  Get<Surface>()->look = player.id == Services::Get().backend.PlayerId() ? SurfaceLook::Placed : SurfaceLook::Row;
}

void ClanWarsTeamPlayerScoreInfo::Initialize(const ClanWarDetails::WarTeamData& team,
                                             const std::vector<ClanWarDetails::WarAttackerEntry>& all) {
  teamFlag->RefreshContent(team.bannerBase64);
  teamName->text = team.teamName;
  players.Show(all, [place = 0](auto& row, const ClanWarDetails::WarAttackerEntry& player) mutable {
    row.Initialize(player, ++place);
  });
  noFights->object->SetActive(all.empty());
}

void ClanWarsRankingWindow::Open() {
  QevWindow::Open();
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  ClanWarsData* war = wars.GetClanWarData() ? wars.GetClanWarData() : wars.GetPreviousClanWarsData();
  if (!war || !Clan::HasClan() || !war->GetTeamData(true)) return Close(false);
  bool isFirst = Clan::IsCurrent(war->GetTeamData(true)->teamId);
  myTeamRanking->Initialize(*war->GetTeamData(isFirst), ClanWarsManager::GetParticipationDetails(*war, true));
  enemyTeamRanking->Initialize(*war->GetTeamData(!isFirst), ClanWarsManager::GetParticipationDetails(*war, false));
}

void ClanWarsRankingWindow::Open(const ClanWarHistory& war) {
  QevWindow::Open();
  if (war.teams.size() < 2) return Close(false);
  bool isFirst = Clan::IsCurrent(war.teams[0].teamId);
  std::vector<ClanWarDetails::WarAttackerEntry> mine, theirs;
  for (auto& player : war.attackers) (player.isYourTeam ? mine : theirs).push_back(player);
  myTeamRanking->Initialize(war.teams[isFirst ? 0 : 1], mine);
  enemyTeamRanking->Initialize(war.teams[isFirst ? 1 : 0], theirs);
}
