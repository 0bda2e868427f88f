#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"

#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "rules/clans/Clan.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/clan_wars/ClanWarsScore.h"

DESCRIBE(ClanWarsLastWarInfoSection) {
  type.Base<Component>();
  FIELDS(resultText, enemyFlag, enemyName, when, points, currentExpEarned, currentFameEarned);
}
DESCRIBE(ClanWarsPreviousInfoWindows) {
  type.Base<QevWindow>();
  FIELDS(wars, noWars);
}

void ClanWarsLastWarInfoSection::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<ClanWarsRankingWindow>().Open(war_); });
}

void ClanWarsLastWarInfoSection::Initialize(const ClanWarHistory& war) {
  war_ = war;
  if (war.teams.size() < 2) return;
  bool isFirst = Clan::IsCurrent(war.teams[0].teamId);
  const auto &mine = war.teams[isFirst ? 0 : 1], &enemy = war.teams[isFirst ? 1 : 0];
  bool won = mine.warPoints > enemy.warPoints, drawn = mine.warPoints == enemy.warPoints;
  resultText->text = Words::Key(won ? "BATTLE_WON_TITLE" : drawn ? "CLAN_WARS_DRAW" : "BATTLE_LOST_TITLE");
  resultText->fill = won ? "green" : drawn ? "stone" : "red";
  enemyFlag->RefreshContent(enemy.bannerBase64);
  enemyName->text = enemy.teamName;
  float ago = float((CurrentGame::ServerTime() - war.time()).TotalSeconds());
  when->text = Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(std::max(0.0f, ago))});
  points->text = ScoreLine(mine.warPoints, enemy.warPoints);
  currentExpEarned->text = Signed(war.xp);
  currentFameEarned->text = Signed(war.fame);
}

void ClanWarsPreviousInfoWindows::Open() {
  QevWindow::Open();
  wars.Clear();
  noWars->text = Words::Key("LEAGUE_LOADING");
  noWars->object->SetActive(true);
  ClanWarsManager::Instance->GetMatchHistory(
      {this, [this](bool works, const std::vector<ClanWarHistory>& all) {
         noWars->object->SetActive(all.empty());
         noWars->text = Words::Key(works ? "CLAN_WARS_NONE_YET" : "MP_BUTTON_CONNECTION_ERROR");
         wars.Show(all, [](auto& row, const ClanWarHistory& war) { row.Initialize(war); });
       }});
}
