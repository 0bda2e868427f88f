#include "windows/clan_wars/ClanWarsScore.h"

#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "windows/clans/ClanWindow.h"

DESCRIBE(ClanWarsScore) {
  type.Base<Component>();
  FIELDS(myTeamName, myTeamScore, myTeamCurrentScoreAdd, enemyName, enemyScore, enemyCurrentScoreAdd, myTeamFlag,
         enemyFlag, myTeamLaurel, enemyLaurel);
  FIELDS(timeLeftTitle, timeLeft, myTeamGoToClanButton, enemyTeamGoToClanButton);
}

void ClanWarsScore::OpenClanWindow(const std::string& teamId) {
  Clan::FindClanById(teamId, [](bool, const std::vector<ClanInfoData>& clans) {
    if (!clans.empty()) QevWindow::Of<ClanWindow>().ClanWarsVisitor(clans.front());
  });
}

void ClanWarsScore::OnCreate() {
  if (myTeamGoToClanButton) myTeamGoToClanButton->OnClickEvent.Add(this, [this](Object&) { OpenClanWindow(mine_); });
  if (enemyTeamGoToClanButton)
    enemyTeamGoToClanButton->OnClickEvent.Add(this, [this](Object&) { OpenClanWindow(enemy_); });
}

void ClanWarsScore::ShowTeams(const Team& mine, const Team& enemy) {
  mine_ = mine.teamId, enemy_ = enemy.teamId;
  myTeamName->text = mine.teamName;
  enemyName->text = enemy.teamName;
  myTeamFlag->RefreshContent(mine.bannerBase64);
  enemyFlag->RefreshContent(enemy.bannerBase64);
}

void ClanWarsScore::RefreshScore(int mine, int theirs) {
  myTeamScore->text = Grouped(mine);
  enemyScore->text = Grouped(theirs);
  if (myTeamLaurel) myTeamLaurel->object->SetActive(mine > theirs);
  if (enemyLaurel) enemyLaurel->object->SetActive(theirs > mine);
}

void ClanWarsScore::Initialize() {
  ticks_.Stop();
  ticks_ = Every(1, [this] {
    const ClanWarsManager* wars = ClanWarsManager::Instance;
    if (!wars || !wars->MyTeam()) return;
    ShowTeams(*wars->MyTeam(), *wars->EnemyTeam());
    RefreshScore(wars->MyTeamScore, wars->EnemyTeamScore);
    for (auto [text, isMine] : {std::pair{&myTeamCurrentScoreAdd, true}, {&enemyCurrentScoreAdd, false}}) {
      if (!*text) continue;
      int gain = wars->GetScoresPerSampleTime(isMine);
      (*text)->object->SetActive(gain != 0);
      (*text)->text = Signed(gain);
    }
    ConfigureTimer();
  });
}

void ClanWarsScore::ConfigureTimer() {
  if (!timeLeft || !timeLeftTitle) return;
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  bool isPreview = wars.GetState() == ClanWarState::InPreview;
  float seconds = isPreview ? wars.TimePreviewLeftInSeconds() : wars.TimeLeftInSeconds();
  bool isShown = (isPreview || wars.GetState() == ClanWarState::InWar) && seconds >= 1;
  timeLeftTitle->text =
      isShown ? Words::Key(isPreview ? "CLAN_WAR_TIME_START_TITLE" : "CLAN_WAR_TIME_END_TITLE") : Words();
  timeLeft->text = isShown ? Words(Veltrin::TaskManaging::Task::GetFormatedDate(seconds)) : Words();
}

void ClanWarsScore::InitializePastWarScore(const ClanWarsData& past) {
  ticks_.Stop();
  auto& war = const_cast<ClanWarsData&>(past);
  const Team *first = war.GetTeamData(true), *second = war.GetTeamData(false);
  if (!first || !second) return;
  bool isFirst = Clan::HasClan() && first->teamId == Clan::Current()->teamId;
  const Team &mine = isFirst ? *first : *second, &enemy = isFirst ? *second : *first;
  ShowTeams(mine, enemy);
  RefreshScore(mine.warPoints, enemy.warPoints);
}
