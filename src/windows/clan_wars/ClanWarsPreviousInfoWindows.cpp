/*
 * Shows how the clan's last war ended and what it brought. Open puts up a loading text and asks
 * the manager for the history; the answer goes through Show, which fills both sections or leaves a
 * text in their place. After a failed answer the question is repeated once the player is online.
 * Both sections take the outcome from the same ResultOf, which relies on TeamsOf to put the
 * player's clan first.
 */
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"

#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "rules/clans/Clan.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/clan_wars/CwRewardsPopup.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/AskAgain.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWarsLastWarInfoSection) {
  type.Base<Component>();
  FIELDS(resultText, score, ownClan, enemyClan, when);
}
DESCRIBE(ClanWarShare) {
  type.Base<Component>();
  FIELDS(bronzeRewardText, silverRewardText, goldRewardText, userClanExpEarned, userClanFameEarned, currentExpEarned);
  FIELDS(currentWinningBonusExpEarned, currentTotalExp, currentFameEarned, currentWinningBonusFameEarned);
  FIELDS(currentTotalFame, lastWarRanking);
}
DESCRIBE(ClanWarsPreviousInfoWindows) {
  type.Base<QevWindow>();
  FIELDS(tutorial, lastWarInfo, share, noWars);
}

namespace {
// The player's clan first.
using Teams = std::pair<const ClanWarDetails::WarTeamData&, const ClanWarDetails::WarTeamData&>;
Teams TeamsOf(const ClanWarHistory& war) {
  // If the first team isn't the player's clan, the second is taken to be. Needs two teams, which
  // AskForWars makes sure of, and the references returned live only as long as the war passed in.
  bool isFirst = Clan::IsCurrent(war.teams[0].teamId);
  return {war.teams[isFirst ? 0 : 1], war.teams[isFirst ? 1 : 0]};
}
}  // namespace

ClanWarsManager::Result ClanWarsLastWarInfoSection::ResultOf(const ClanWarHistory& war) {
  using Result = ClanWarsManager::Result;
  // Seen from the player's clan: 120 points against 95 is a lead of 25 and a victory, equal points
  // are a draw.
  int lead = TeamsOf(war).first.warPoints - TeamsOf(war).second.warPoints;
  return lead > 0 ? Result::Victory : lead < 0 ? Result::Defeat : Result::Draw;
}

void ClanWarsLastWarInfoSection::OnCreate() {
  ownClan->OnClickEvent.Add(this, [this](Object& pressed) { ClanWarsScore::OpenClanWindow(ownId_, pressed); });
  enemyClan->OnClickEvent.Add(this, [this](Object& pressed) { ClanWarsScore::OpenClanWindow(enemyId_, pressed); });
}

void ClanWarsLastWarInfoSection::Initialize(const ClanWarHistory& war) {
  // Indexed by the numeric value of Result, so the order must follow that enum.
  static constexpr const char* TITLES[] = {"_DEFEAT", "_DRAW", "_VICTORY"};
  auto [mine, enemy] = TeamsOf(war);
  auto result = ResultOf(war);
  resultText->text = Words::Key(TITLES[int(result)]);
  // A draw shares the tone of a defeat.
  resultText->tone = result == ClanWarsManager::Result::Victory ? Tone::Gain : Tone::Loss;
  ownId_ = mine.teamId;
  enemyId_ = enemy.teamId;
  score->InitializePastWarScore(mine, enemy);
  float ago = float((CurrentGame::ServerTime() - war.time()).TotalSeconds());
  // A war time slightly ahead of the server's clock counts as 0 seconds ago instead of a negative
  // time.
  when->text = Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(std::max(0.0f, ago))});
}

void ClanWarShare::OnCreate() {
  lastWarRanking->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<ClanWarsRankingWindow>().Open(war_); });
}

void ClanWarShare::Initialize(const ClanWarHistory& war) {
  // Kept as a copy because the ranking button needs the war at a later press, when the answer it
  // came from may be gone.
  war_ = war;
  auto ofMost = [](int number, int most) { return Grouped(number) + "/" + Grouped(most); };
  bronzeRewardText->text = std::to_string(war.yourPrize.reward1);
  silverRewardText->text = std::to_string(war.yourPrize.reward2);
  goldRewardText->text = std::to_string(war.yourPrize.reward3);
  userClanExpEarned->text = Grouped(war.yourXP);
  userClanFameEarned->text = Grouped(war.yourFame);
  auto result = ClanWarsLastWarInfoSection::ResultOf(war);
  auto bonus = CwRewardsPopup::Bonus::Of(result);
  // Stands in where no bonus was earned. A defeat shows the victory bonus with 0, only a draw has
  // its own wording.
  Words none = Words::Key(result == ClanWarsManager::Result::Draw ? "DRAW_BONUS" : "VICTORY_BONUS", {"0"});
  currentExpEarned->text = ofMost(war.xpOfBattles, war.maxXP);
  // A bonus was paid only if the total exceeds what the battles gave: 1200 against 1000 shows it,
  // 1000 against 1000 shows the 0.
  currentWinningBonusExpEarned->text = war.xp > war.xpOfBattles ? bonus.xp : none;
  currentTotalExp->text = Grouped(war.xp);
  currentFameEarned->text = ofMost(war.fameOfBattles, war.maxFame);
  currentWinningBonusFameEarned->text = war.fame > war.fameOfBattles ? bonus.fame : none;
  currentTotalFame->text = Grouped(war.fame);
}

void ClanWarsPreviousInfoWindows::Open() {
  // Asked before the base class opens this window, while the clan's page is still the current one.
  // Opening again while already open keeps the first answer.
  if (!IsOpened()) openedFromClanWindow = dynamic_cast<ClanWindow*>(GetCurrentOpenedWindow());
  QevWindow::Open();
  tutorial->Initialize(ClanWarState::Ended);
  // Hides the war from an earlier opening until the new answer is there.
  Show(nullptr);
  noWars->text = Words::Key("LEAGUE_LOADING");
  AskForWars();
}

// It leads to the present war, and on top of that back to the clan's page where it was opened there.
void ClanWarsPreviousInfoWindows::Close(bool withAnimation) {
  // Resets the flag in any case, so that it holds for one closing only.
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
         // Takes the first entry with two teams, so the order of the history decides which war
         // counts as the last. The pointer passed on leads into the answer's own list, so the
         // sections must copy what they need later.
         auto last = std::ranges::find_if(all, [](const ClanWarHistory& war) { return war.teams.size() > 1; });
         Show(last == all.end() ? nullptr : &*last);
         if (!why.empty()) AskAgain::WhenOnline(*this, [this] { AskForWars(); });
       }});
}

void ClanWarsPreviousInfoWindows::Show(const ClanWarHistory* war) {
  noWars->object->SetActive(!war);
  lastWarInfo->object->SetActive(war);
  share->object->SetActive(war);
  if (!war) return;
  lastWarInfo->Initialize(*war);
  share->Initialize(*war);
  // Noted only when a war is really shown; a loading text or a failed answer leaves the result
  // unseen.
  ClanWarsManager::Instance->TakeNoteOfResult();
}
