#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"

#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/clans/Clan.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/clan_wars/ClanWarsScore.h"
#include "windows/clan_wars/CwRewardsPopup.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/AskAgain.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWarsLastWarInfoSection) {
  type.Base<Component>();
  FIELDS(resultText, enemyFlag, enemyClan, enemyName, when, points);
}
DESCRIBE(ClanWarShare) {
  type.Base<Component>();
  FIELDS(bronzeRewardText, silverRewardText, goldRewardText, userClanExpEarned, userClanFameEarned, currentExpEarned);
  FIELDS(currentWinningBonusExpEarned, currentTotalExp, currentFameEarned, currentWinningBonusFameEarned);
  FIELDS(currentTotalFame, lastWarRanking);
}
DESCRIBE(ClanWarsPreviousInfoWindows) {
  type.Base<QevWindow>();
  FIELDS(tutorial, wars, share, noWars);
}

namespace {
// The player's clan first.
using Teams = std::pair<const ClanWarDetails::WarTeamData&, const ClanWarDetails::WarTeamData&>;
Teams TeamsOf(const ClanWarHistory& war) {
  bool isFirst = Clan::IsCurrent(war.teams[0].teamId);
  return {war.teams[isFirst ? 0 : 1], war.teams[isFirst ? 1 : 0]};
}
}  // namespace

ClanWarsManager::Result ClanWarsLastWarInfoSection::ResultOf(const ClanWarHistory& war) {
  using Result = ClanWarsManager::Result;
  int lead = TeamsOf(war).first.warPoints - TeamsOf(war).second.warPoints;
  return lead > 0 ? Result::Victory : lead < 0 ? Result::Defeat : Result::Draw;
}

void ClanWarsLastWarInfoSection::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { onChosen(); });
  enemyClan->OnClickEvent.Add(this, [this](Object& pressed) { ClanWarsScore::OpenClanWindow(enemyId_, pressed); });
}

void ClanWarsLastWarInfoSection::Initialize(const ClanWarHistory& war) {
  static constexpr const char* LOOKS[][2] = {{"_DEFEAT", "red"}, {"_DRAW", "red"}, {"_VICTORY", "green"}};
  auto [mine, enemy] = TeamsOf(war);
  auto [title, fill] = LOOKS[int(ResultOf(war))];
  resultText->text = Words::Key(title);
  resultText->fill = fill;
  enemyId_ = enemy.teamId;
  enemyFlag->RefreshContent(enemy.bannerBase64);
  enemyName->text = enemy.teamName;
  float ago = float((CurrentGame::ServerTime() - war.time()).TotalSeconds());
  when->text = Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(std::max(0.0f, ago))});
  points->text = ScoreLine(mine.warPoints, enemy.warPoints);
}

void ClanWarsLastWarInfoSection::Mark(bool isChosen) {
  Get<SurfaceButton>()->look = isChosen ? SurfaceLook::Chosen : SurfaceLook::Card;
}

void ClanWarShare::OnCreate() {
  lastWarRanking->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<ClanWarsRankingWindow>().Open(war_); });
}

void ClanWarShare::Initialize(const ClanWarHistory& war) {
  war_ = war;
  auto ofMost = [](int number, int most) { return Grouped(number) + "/" + Grouped(most); };
  bronzeRewardText->text = std::to_string(war.yourPrize.reward1);
  silverRewardText->text = std::to_string(war.yourPrize.reward2);
  goldRewardText->text = std::to_string(war.yourPrize.reward3);
  userClanExpEarned->text = Grouped(war.yourXP);
  userClanFameEarned->text = Grouped(war.yourFame);
  auto result = ClanWarsLastWarInfoSection::ResultOf(war);
  auto bonus = CwRewardsPopup::Bonus::Of(result);
  Words none = Words::Key(result == ClanWarsManager::Result::Draw ? "DRAW_BONUS" : "VICTORY_BONUS", {"0"});
  currentExpEarned->text = ofMost(war.xpOfBattles, war.maxXP);
  currentWinningBonusExpEarned->text = war.xp > war.xpOfBattles ? bonus.xp : none;
  currentTotalExp->text = Grouped(war.xp);
  currentFameEarned->text = ofMost(war.fameOfBattles, war.maxFame);
  currentWinningBonusFameEarned->text = war.fame > war.fameOfBattles ? bonus.fame : none;
  currentTotalFame->text = Grouped(war.fame);
}

void ClanWarsPreviousInfoWindows::Open() {
  if (!IsOpened()) openedFromClanWindow = dynamic_cast<ClanWindow*>(GetCurrentOpenedWindow());
  QevWindow::Open();
  tutorial->Initialize(ClanWarState::Ended);
  Show({});
  noWars->text = Words::Key("LEAGUE_LOADING");
  AskForWars();
}

// It leads to the present war, and on top of that back to the clan's page where it was opened there.
void ClanWarsPreviousInfoWindows::Close(bool withAnimation) {
  bool wasSeen = IsSeen(), isFromClan = std::exchange(openedFromClanWindow, false);
  QevWindow::Close(withAnimation);
  if (!wasSeen || IsClosingAll() || !Clan::HasClan()) return;
  if (auto& present = Of<ClanWarsInfoWindow>(); !present.IsSeen()) present.Open();
  if (isFromClan) Of<ClanWindow>().Open();
}

// Until there is an answer.
void ClanWarsPreviousInfoWindows::AskForWars() {
  ClanWarsManager::Instance->GetMatchHistory(
      {this, [this](const std::string& why, const std::vector<ClanWarHistory>& all) {
         if (why == WarRefusals::NO_CLAN) {  // he has just been thrown out
           ErrorMessageManager::Tell({why});
           return Close(true);
         }
         noWars->text = Words::Key(why.empty() ? "CLAN_WARS_NONE_YET" : "MP_BUTTON_CONNECTION_ERROR");
         Show(all);
         if (!why.empty()) AskAgain::WhenOnline(*this, [this] { AskForWars(); });
       }});
}

void ClanWarsPreviousInfoWindows::Show(const std::vector<ClanWarHistory>& all) {
  all_ = all;
  std::erase_if(all_, [](const ClanWarHistory& war) { return war.teams.size() < 2; });
  noWars->object->SetActive(all_.empty());
  share->object->SetActive(!all_.empty());
  wars.Show(all_, [this, i = 0](auto& row, const ClanWarHistory& war) mutable {
    row.Initialize(war);
    row.onChosen = [this, index = i++] { Choose(index); };
  });
  if (all_.empty()) return;
  Choose(0);
  ClanWarsManager::Instance->TakeNoteOfResult();
}

void ClanWarsPreviousInfoWindows::Choose(int index) {
  for (int i = 0; i < wars.Count(); ++i) wars[i].Mark(i == index);
  share->Initialize(all_[size_t(index)]);
}
