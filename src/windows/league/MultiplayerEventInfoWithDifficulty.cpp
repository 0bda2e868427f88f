/*
 * Shows the league's week: the table of players with their prizes while the season runs, and the
 * result with its claim button once it has ended. RefreshContent chooses between the two, and runs
 * both on Initialize and whenever MultiplayerManager reports a refresh. OnFrame moves the
 * countdown and lets the score bar grow from the score the player saw last to the present one.
 * Three fields carry that growth: m_lastScore is where it starts and is also kept in the
 * preferences, m_scoreTmp is what the bar shows now, and barStep_ is the share of the way covered.
 * Whoever changes one has to keep the others in step.
 */
#include "windows/league/MultiplayerEventInfoWithDifficulty.h"

#include "data/player/Countdown.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "engine/files/preferences.h"
#include "engine/ui/motion.h"
#include "engine/ui/surface.h"
#include "online/QevOnlineManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/rewards/RewardsRegistry.h"
#include "windows/common/displays/DivisionLogo.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/league/OnlineDifficulty.h"
#include "windows/rewards/PendingRewardsWindow.h"
#include "windows/rivals/PlayerOptionsTooltip.h"

DESCRIBE(MultiplayerRow) {
  type.Base<Component>();
  FIELDS(m_ranking, m_playerName, m_score, m_rewards);
  type.Operation("OnRowClick", &MultiplayerRow::OnRowClick);
}
DESCRIBE(MultiplayerEventInfoWithDifficulty) {
  type.Base<MultiplayerEventInfo>();
  FIELDS(m_leagueIcon, nextDivision, endDivision, m_leagueText, divisionName, m_timeLeftText, m_progressText,
         m_errorMessage, m_noRewardsText, endPlace, endDivisionName, fameBar, m_progressBar, running, season,
         m_endContent, endRewardsParent, m_rowsRoot, m_rows, m_endRewards);
}

namespace {
// REVEAL is the time one row's prizes take to come in; the other two are the pauses from one row
// to the next, longer for the first FIRST_ROWS rows.
constexpr float REVEAL = 0.5f, BETWEEN_FIRST = 0.175f, BETWEEN_OTHERS = 0.05f;
constexpr int FIRST_ROWS = 7;
// The bar's time grows with the gain, within limits: 250 points take 0.75 seconds, 100 would take
// 0.3 and are held at 0.35, and 500 would take 1.5 and are held at 1.25.
constexpr float SECONDS_FOR_250 = 0.75f, SHORTEST = 0.35f, LONGEST = 1.25f;

// Types and amounts are paired by index, so there must be an amount for each type. No prize gives
// an empty list, and ShowParts then shows no icons.
std::vector<QevResourcesCollection> PartsOf(const MultiplayerPrize* prize) {
  std::vector<QevResourcesCollection> parts;
  if (!prize) return parts;
  auto types = prize->GetResourceTypes();
  auto amounts = prize->GetAmounts();
  for (size_t i = 0; i < types.size(); ++i) parts.push_back({types[i], amounts[i]});
  return parts;
}

void ShowParts(RowList<QevResourceIconPair>& list, const MultiplayerPrize* prize) {
  list.Show(PartsOf(prize), [](QevResourceIconPair& pair, const QevResourcesCollection& part) {
    pair.autoCheck = false;
    pair.SetResource(part);
  });
}
}  // namespace

void MultiplayerRow::Initialize(const ShardRowData& row, const MultiplayerPrize* prize) {
  // Places are counted from 0 in the data and from 1 on the screen.
  m_ranking->text = std::to_string(row.m_ranking + 1);
  m_playerId = row.m_playerId;
  bool isPlayer = m_playerId == CurrentGame::UserId();
  // The player's own name comes from his profile and not from the row, so the table shows the one
  // he has on this device.
  m_playerName->text = isPlayer ? CurrentGame::User()->GetUserName() : row.m_playerName;
  m_score->text = Grouped(row.m_score1);
  ShowParts(m_rewards, prize);
  // The player's row stands out; the others alternate by place, so 0 and 2 look alike and 1 and 3
  // do.
  Get<SurfaceButton>()->look = isPlayer                 ? SurfaceLook::Chosen
                               : row.m_ranking % 2 == 0 ? SurfaceLook::Row
                                                        : SurfaceLook::Well;
}

void MultiplayerRow::AnimRewards(float delay) {
  Rect& prizes = *static_cast<Rows*>(m_rewards);
  // The fade takes half as long as the scaling, 0.25 against 0.5, so the prizes are fully visible
  // while they still grow.
  Motion::Fade(prizes, 0, REVEAL / 2).From().Delay(delay);
  Tweens::Scale(*prizes.object, vec3(0.25f), REVEAL).From().Delay(delay).Easing(Ease::OutBounce);
}

void MultiplayerRow::OnRowClick() {
  // The player's own row opens nothing.
  if (m_playerId != CurrentGame::UserId()) PlayerOptionsTooltip::Open(m_playerId, *Get<Rect>(), "MPDetail");
}

namespace {
std::string KeyOfSeenScore() {
  return std::string(MultiplayerEventInfoWithDifficulty::SCORE_KEY) + "_" + CurrentGame::UserId();
}
}  // namespace

// Without the player's name it was kept for the only one of the device.
int MultiplayerEventInfoWithDifficulty::GetSeenScore() {
  return Preferences::GetInt(KeyOfSeenScore(), Preferences::GetInt(SCORE_KEY));
}

// Memory and preferences change together. m_scoreTmp is left to the caller, who sets it too when
// the bar has to start elsewhere.
void MultiplayerEventInfoWithDifficulty::KeepSeenScore(int score) {
  m_lastScore = score;
  Preferences::SetInt(KeyOfSeenScore(), score);
}

void MultiplayerEventInfoWithDifficulty::OnCreate() {
  MultiplayerEventInfo::OnCreate();
  MultiplayerManager::OnRefresh.Add(this, &MultiplayerEventInfoWithDifficulty::RefreshContent);
  for (auto* choice : object->GetAllInChildren<OnlineDifficulty>(true))
    choice->OnDifficultyClicked.Add(this, &MultiplayerEventInfoWithDifficulty::ChooseDifficulty);
  // From the prize on to the new week.
  QevWindow::Of<PendingGiftRewardsWindow>().OnClose.Add(this, [this] {
    // The flag is set only by a claim made here and is used up by this test, so closing the same
    // window after other gifts doesn't open the events.
    if (std::exchange(opensPrize_, false) && !QevWindow::IsClosingAll())
      QevWindow::Of<MultiplayerEventsWindow>().Open();
  });
}

void MultiplayerEventInfoWithDifficulty::Initialize(MultiplayerEvent& event, EventFoot& foot) {
  // Below 0 means that nothing has been read yet. Later calls leave the score alone, so a growth
  // under way isn't thrown back to what was stored.
  if (m_lastScore < 0) m_lastScore = m_scoreTmp = GetSeenScore();
  // Must come before ChooseDifficulty, which uses the event and the foot that are set here.
  MultiplayerEventInfo::Initialize(event, foot);
  ShowDivision();
  ChooseDifficulty(difficulty_);
  RefreshContent();
}

// Stronger opponents cost more, bring better tokens, and there are fewer to choose from.
void MultiplayerEventInfoWithDifficulty::ChooseDifficulty(MatchDifficulties difficulty) {
  difficulty_ = difficulty;
  for (auto* choice : object->GetAllInChildren<OnlineDifficulty>(true)) choice->Initialize(difficulty);
  // Draws the buttons again, so that the fight is offered at the price of the new choice.
  ShowStanding(EventStanding::Of(*multiplayerEvent, CurrentGame::ServerTime()));
}

void MultiplayerEventInfoWithDifficulty::ShowDivision() {
  const LeagueEvent& league = LeagueEvent::Get();
  const UserInfo& user = *CurrentGame::User();
  int division = user.GetDivision();
  const DivisionInfo& info = league.GetDivisionInfoAtIndex(division);
  m_leagueIcon->icon = endDivision->icon = info.divisionSmallIcon;
  divisionName->text = endDivisionName->text = DivisionLogo::GetDivisionName(division, league);
  bool isTop = division >= league.GetMaxDivisions(false);
  nextDivision->object->SetActive(!isTop);
  // At the top there is no division above to ask for, so the icon is left as it is and hidden.
  if (!isTop) nextDivision->icon = league.GetDivisionInfoAtIndex(division + 1).divisionSmallIcon;
  // A fame of 150 with 200 needed fills 0.75 of the bar; at the top it is always full. The lower
  // limit of 1 keeps a division that needs no fame from dividing by zero.
  fameBar->value = isTop ? 1 : float(user.GetFame()) / float(std::max(1, info.fameToAscendDivision));
  fameBar->text =
      isTop ? Grouped(user.GetFame()) : Grouped(user.GetFame()) + " / " + Grouped(info.fameToAscendDivision);
}

void MultiplayerEventInfoWithDifficulty::RefreshContent() {
  const MultiplayerManager* league = MultiplayerManager::Instance;
  // The manager's refresh can come at any time, also before there is an event or while this isn't
  // on the screen; Initialize calls here again.
  if (!league || !multiplayerEvent || !IsActiveAndEnabled()) return;
  bool ended = league->SeasonHasEnded();
  running->SetActive(!ended);
  m_endContent->SetActive(ended);
  ShowStanding(EventStanding::Of(*multiplayerEvent, CurrentGame::ServerTime()));
  if (ended)
    SetupSeasonEndContent();
  else
    RefreshRows();
  GetLeagueRanking();
}

// Among all players. What was known last stays until there is an answer.
void MultiplayerEventInfoWithDifficulty::GetLeagueRanking() {
  QevOnlineManager::Instance->GetPositionInLeaderBoard(
      {this, [this](int fromZero) {
         // A place below 0 is shown as a dash; 0 is the first place.
         m_leagueText->text = fromZero < 0 ? Words("-") : Words::Key("LEAGUE_PLACE", {Grouped(fromZero + 1)});
       }});
}

void MultiplayerEventInfoWithDifficulty::RefreshRows() {
  const MultiplayerManager& league = *MultiplayerManager::Instance;
  const auto& rows = league.Leaderboard();
  m_rows.Show(rows, [&](MultiplayerRow& line, const ShardRowData& row) {
    line.Initialize(row, league.PrizeFor(row.m_score1));
  });
  // An empty table is replaced by a message, which tells waiting for the server from having no
  // answer.
  m_errorMessage->object->SetActive(rows.empty());
  season->SetActive(!rows.empty());
  m_errorMessage->text = Words::Key(league.WaitingForServer() ? "LEAGUE_LOADING" : "MP_BUTTON_CONNECTION_ERROR");
  int score = league.Score();
  // Without this a seen score of 400 would stay on the bar when the new season stands at 20,
  // because UpdateScoreBar only ever goes up.
  if (league.HasData() && score < m_lastScore) KeepSeenScore(m_scoreTmp = score);  // a season that began elsewhere
  barStep_ = 0;
  SetBarScoreValue(m_scoreTmp);
  for (size_t i = 0; i < rows.size(); ++i)  // the player in the middle, until he looks at others
    if (rows[i].m_playerId == CurrentGame::UserId() && rows.size() > 1)
      After(0, [this, share = float(i) / float(rows.size() - 1)] {
        // ownPlace_ is where this code last put the list. Another offset means that the player has
        // scrolled, and he is then left where he is. The share is the row's index over the last
        // index: row 4 of 9 gives 4 / 8, the middle.
        if (m_rowsRoot->Offset() != ownPlace_) return;
        m_rowsRoot->SetShare(share);
        ownPlace_ = m_rowsRoot->Offset();
      });
}

void MultiplayerEventInfoWithDifficulty::SetBarScoreValue(int score) {
  int least = MultiplayerManager::Instance->MinScore();
  m_progressText->text = Words::Key("LEAGUE_POINTS", {Grouped(score)});
  // With 120 points needed, 30 fill a quarter of the bar. From 120 on it stays full and the text
  // changes to the prize.
  m_progressBar->value = std::clamp(float(score) / float(std::max(1, least)), 0.0f, 1.0f);
  m_progressBar->text = score >= least ? Words::Key("LEAGUE_PRIZE_REACHED", {Grouped(least)})
                                       : Words(Grouped(score) + " / " + Grouped(least));
  m_progressBar->Jump();
}

// From what was seen last to what there is.
void MultiplayerEventInfoWithDifficulty::UpdateScoreBar() {
  int score = MultiplayerManager::Instance->Score();
  if (m_lastScore >= score) return;
  int gain = score - m_lastScore;
  barStep_ += Step() / std::clamp(SECONDS_FOR_250 * float(gain) / 250, SHORTEST, LONGEST);
  // From 100 to 350 the gain is 250, so half the way shows 225. The step is capped at 1, so the
  // last frame lands exactly on the score.
  m_scoreTmp = m_lastScore + int(std::lround(float(gain) * std::min(1.0f, barStep_)));
  SetBarScoreValue(m_scoreTmp);
  if (barStep_ < 1) return;
  // True if the goal had not been reached before this gain. It has to be read before KeepSeenScore
  // overwrites m_lastScore.
  bool isReached = m_lastScore < MultiplayerManager::Instance->MinScore();
  KeepSeenScore(score);
  barStep_ = 0;
  // Only a gain that crosses the goal goes on, so the prizes come in once and not at each later
  // gain.
  if (!isReached || score < MultiplayerManager::Instance->MinScore()) return;
  // Before the reveal, which works on the rows as they stand.
  MultiplayerManager::Instance->CallRefresh();
  RevealPrizes();
}

// The goal has been reached before the player's eyes: what he and those around him have won comes in row by row.
void MultiplayerEventInfoWithDifficulty::RevealPrizes() {
  Area list = m_rowsRoot->Get<Rect>()->OnCanvas();
  float delay = 0;
  int shown = 0;
  for (int i = 0; i < m_rows.Count(); ++i) {
    Area row = m_rows[i].Get<Rect>()->OnCanvas();
    // Rows out of sight are left out and cost no time, so the first visible one starts at once.
    if (row.y + row.h < list.y || row.y > list.y + list.h) continue;
    m_rows[i].AnimRewards(delay);
    // The first seven pauses are long: the second row starts at 0.175 and the eighth at 1.225. The
    // ninth follows 0.05 later, which keeps a long list from dragging on.
    delay += shown++ < FIRST_ROWS ? BETWEEN_FIRST : BETWEEN_OTHERS;
  }
}

void MultiplayerEventInfoWithDifficulty::OnClose() {
  // Both go back together, so at the next opening the list counts as untouched and is moved to the
  // player's row again.
  m_rowsRoot->SetOffset(ownPlace_ = 0);
  if (m_scoreTmp == m_lastScore || m_lastScore < 0) return;
  // A growth cut short is kept as far as it was seen: closed at 180 on the way from 100 to 300,
  // the bar goes on from 180 next time.
  KeepSeenScore(m_scoreTmp);
  barStep_ = 0;
}

void MultiplayerEventInfoWithDifficulty::OnFrame() {
  MultiplayerEventInfo::OnFrame();
  const MultiplayerManager* league = MultiplayerManager::Instance;
  // UpdateScoreBar uses the manager without a test of its own and relies on this one.
  if (!league || !multiplayerEvent || league->SeasonHasEnded()) return;
  bool isRunning = league->SeasonEndDate().IsSet() && league->TimeLeft().ticks > 0;
  m_timeLeftText->text = Words(isRunning ? Countdown::Plain(league->SeasonEndDate()) : "-");
  if (league->HasData()) UpdateScoreBar();
}

// ---- The end of a season

void MultiplayerEventInfoWithDifficulty::ShowStanding(const EventStanding& standing) {
  const MultiplayerManager* league = MultiplayerManager::Instance;
  if (!league || !league->SeasonHasEnded()) {
    MultiplayerEventInfo::ShowStanding(standing);
    // Has to follow the common part, whose ShowOnly makes the button usable each time. Without
    // rows in the table no fight can be started.
    return Foot().enterCombatButton->Get<VeltrinButton>()->SetInteractable(league && !league->Leaderboard().empty());
  }
  // An ended season goes before the event's own standing: whatever the phase, the claim is the
  // only way on.
  Foot().ShowOnly(Foot().claimButton);
  Foot().claimButton->OnClickEvent.Add(this, [this](Object&) { OnClaimButtonClicked(); });
}

void MultiplayerEventInfoWithDifficulty::SetupSeasonEndContent() {
  const MultiplayerManager& league = *MultiplayerManager::Instance;
  // Goes by the score of the season that ended, not by Score(), which the running bar uses.
  const MultiplayerPrize* prize = league.PrizeFor(league.EndedScore());
  endPlace->text = Words::Key("LEAGUE_PLACE", {Grouped(league.SeasonRanking())});
  endRewardsParent->SetActive(prize);
  m_noRewardsText->object->SetActive(!prize);
  m_noRewardsText->text = Words::Key("LEAGUE_NO_PRIZE", {Grouped(league.EndedScore()), Grouped(league.MinScore())});
  ShowParts(m_endRewards, prize);
  auto& claim = *Foot().claimButton->Get<Button>();
  // The button is needed without a prize too, as it also leads on to the next season; only its
  // words and icon differ.
  claim.label = Words::Key(prize ? "_CLAIM" : "_NEXT");
  claim.icon = prize ? "gift" : "";
}

void MultiplayerEventInfoWithDifficulty::OnClaimButtonClicked() {
  MultiplayerManager& league = *MultiplayerManager::Instance;
  if (!league.SeasonHasEnded()) return;
  auto prize = league.ClaimPrize();
  // The new season's bar starts from 0. With the old score kept, it would not move until that was
  // passed.
  KeepSeenScore(m_scoreTmp = 0);
  Preferences::Flush();
  RefreshContent();
  league.RefreshServerData();
  // Set before the window opens, for its OnClose handler to find. Without a prize no window opens
  // and the flag stays down.
  opensPrize_ = bool(prize);
  if (prize) QevWindow::Of<PendingGiftRewardsWindow>().Open(prize);
}
