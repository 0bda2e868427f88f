/*
 * Shows two clans side by side with their scores and a laurel for the leader. For a past war the
 * caller fills it once through InitializePastWarScore. The running score fills itself instead:
 * from OnEnable on, a repeating task reads ClanWarsManager and writes timer, teams, scores and
 * gains anew. Both ways go through ShowTeams and RefreshScore, which expect the player's side
 * first.
 */
#include "windows/clan_wars/ClanWarsScore.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWarsScore) {
  type.Base<Component>();
  FIELDS(myTeamName, myTeamScore, enemyName, enemyScore, myTeamFlag, enemyFlag, myTeamLaurel, enemyLaurel);
}
DESCRIBE(ClanWarsRunningScore) {
  type.Base<ClanWarsScore>();
  FIELDS(myTeamCurrentScoreAdd, enemyCurrentScoreAdd, timeLeftTitle, timeLeft, myTeamGoToClanButton,
         enemyTeamGoToClanButton);
}

// Where the language reads from the right, 480 and 205 give "205 : 480", so the player's own
// figure stands at the right.
std::string ScoreLine(int mine, int theirs) {
  if (Language::IsRightToLeft()) std::swap(mine, theirs);  // figures run from the left in every language
  return Grouped(mine) + " : " + Grouped(theirs);
}

void ClanWarsScore::OpenClanWindow(const std::string& teamId, Object& pressed) {
  // The answer comes later. An empty list has two causes, which works tells apart: the search
  // succeeded but found no such clan, or the request itself failed.
  Clan::FindClanById(teamId, AwaitedAnswer::To(pressed, [](bool works, const std::vector<ClanInfoData>& clans) {
                       if (!clans.empty()) return QevWindow::Of<ClanWindow>().ClanWarsVisitor(clans.front());
                       ErrorMessageManager::Tell({works ? ClanRefusals::UNKNOWN : "GENERAL_CONNECTION_ERROR"});
                     }));
}

void ClanWarsScore::ShowTeams(const Team& mine, const Team& enemy) {
  myTeamName->text = mine.teamName;
  enemyName->text = enemy.teamName;
  UIClan::ShowBanner(*myTeamFlag, mine.bannerBase64, mine.xp);
  UIClan::ShowBanner(*enemyFlag, enemy.bannerBase64, enemy.xp);
}

void ClanWarsScore::RefreshScore(int mine, int theirs) {
  myTeamScore->text = Grouped(mine);
  enemyScore->text = Grouped(theirs);
  // Two strict comparisons, so a draw shows no laurel at all.
  myTeamLaurel->object->SetActive(mine > theirs);
  enemyLaurel->object->SetActive(theirs > mine);
}

void ClanWarsScore::InitializePastWarScore(ClanWarsData& war) {
  const Team *first = war.GetTeamData(true), *second = war.GetTeamData(false);
  if (!first || !second) return;
  // The war keeps its teams in its own order; the swap brings the player's clan to the front.
  if (Clan::IsCurrent(second->teamId)) std::swap(first, second);
  InitializePastWarScore(*first, *second);
}
void ClanWarsScore::InitializePastWarScore(const Team& mine, const Team& enemy) {
  ShowTeams(mine, enemy);
  RefreshScore(mine.warPoints, enemy.warPoints);
}

void ClanWarsRunningScore::OnCreate() {
  myTeamGoToClanButton->OnClickEvent.Add(this, [](Object& pressed) {
    // The team is looked up at the press, not when the handler is added, so the button follows
    // whichever war runs by then.
    if (auto* team = ClanWarsManager::Instance->MyTeam()) OpenClanWindow(team->teamId, pressed);
  });
  enemyTeamGoToClanButton->OnClickEvent.Add(this, [](Object& pressed) {
    if (auto* team = ClanWarsManager::Instance->EnemyTeam()) OpenClanWindow(team->teamId, pressed);
  });
}

void ClanWarsRunningScore::OnEnable() {
  Every(1, [this] {
    const ClanWarsManager* wars = ClanWarsManager::Instance;
    if (!wars) return;
    // Comes before the check for a team, so that title and time are also cleared when there is no
    // team to show.
    ConfigureTimer();
    if (!wars->MyTeam()) return;
    ShowTeams(*wars->MyTeam(), *wars->EnemyTeam());
    RefreshScore(wars->MyTeamScore, wars->EnemyTeamScore);
    // The pairs hold addresses of the fields, so one loop serves both sides. A gain of 0 hides its
    // label.
    for (auto [text, isMine] : {std::pair{&myTeamCurrentScoreAdd, true}, {&enemyCurrentScoreAdd, false}}) {
      int gain = wars->GetScoresPerSampleTime(isMine);
      (*text)->object->SetActive(gain != 0);
      (*text)->text = Signed(gain);
    }
  });
}

void ClanWarsRunningScore::ConfigureTimer() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  bool isPreview = wars.GetState() == ClanWarState::InPreview;
  // Before the war the clock runs towards its start, afterwards towards its end. The title follows
  // the same choice.
  float seconds = isPreview ? wars.TimePreviewLeftInSeconds() : wars.TimeLeftInSeconds();
  // Once the time has run out both texts are emptied, so neither zero nor a negative time is
  // shown.
  bool isShown = wars.IsAtWar() && seconds > 0;
  const char* title = isPreview ? "CLAN_WAR_TIME_START_TITLE" : "CLAN_WAR_TIME_END_TITLE";
  timeLeftTitle->text = isShown ? Words::Key(title) : Words();
  timeLeft->text = isShown ? Words(CurrentGame::TimeLeft(seconds)) : Words();
}
