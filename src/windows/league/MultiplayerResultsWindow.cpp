/*
 * Shows the log of online fights. Open takes in the new results, puts them above the older ones
 * and starts a task that fills in the opponents' teams row by row. A row keeps its summary and
 * asks whether the player was the attacker, since this decides who the opponent is, the sign of
 * the fame, and whether there is a reward or a revenge. Revenge and replay close all windows and
 * raise a signal, while a claim is settled in the row itself.
 */
#include "windows/league/MultiplayerResultsWindow.h"

#include "core/scenes/SceneSignals.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveSoon.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/surface.h"
#include "rules/league/LeagueReplays.h"
#include "rules/league/OnlineMatches.h"
#include "rules/rivals/OtherPlayer.h"
#include "windows/city/CityHud.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/league/MultiplayerEventsWindow.h"

DESCRIBE(MultiplayerResultInfo) {
  type.Base<Component>();
  FIELDS(wonOrLostTitle, direction, userNameLabel, dateAgoLabel, userLevelLabel, fameLabel, userPowerLabel, fameOffset,
         gameOffsetGroup, revenge, revengeText, replayButton, revengeButton, claimRewardsButton, enemyInfos);
}
DESCRIBE(MultiplayerResultsWindow) {
  type.Base<QevWindow>();
  FIELDS(fameParent, fameDifference, noResultsError, currentFameLabel, fameDifferenceLabel, scroll, results);
}
DESCRIBE(NewAttacksBadge) { type.Base<CountingBadge>(); }

namespace {
bool IsOwnAttack(const MatchResultSummary& result) { return result.attacker.playerId == CurrentGame::UserId(); }
}  // namespace

int MultiplayerResultInfo::RewardOf(const MatchResultSummary& result) {
  // Only a defence brings a reward; for an own attack the 0 also keeps the claim button locked.
  return IsOwnAttack(result) ? 0 : OnlineMatches::GetHardsCoindsForOnlineMatchs(result);
}

std::string MultiplayerResultInfo::RevengeOf(const MatchResultSummary& result) {
  if (IsOwnAttack(result) || !result.IsAvenged()) return "";
  // The player struck back himself: revengeSuccesful tells how that went. If he had already won
  // this defence, there is nothing to tell.
  if (result.IAmTheAvenger())
    return result.IAmTheWinner()     ? ""
           : result.revengeSuccesful ? "DEFENDER_SUCCESS_REVENGE"
                                     : "DEFENDER_FAILED_REVENGE";
  // The avenger is not the player here, so this fight's own result decides: if the player won, the
  // attacker's revenge failed.
  return result.IAmTheWinner() ? "ATTACKER_FAILED_REVENGE" : "ATTACKER_SUCCESS_REVENGE";
}

void MultiplayerResultInfo::OnCreate() {
  replayButton->OnClickEvent.Add(this, [this](Object&) { OnReplay(); });
  revengeButton->OnClickEvent.Add(this, [this](Object&) { OnRevenge(); });
  claimRewardsButton->OnClickEvent.Add(this, [this](Object&) { OnClaim(); });
}

void MultiplayerResultInfo::Initialize(const Summary& result, bool isNew) {
  // Kept before anything else, because RefreshClaimedStatus at the end reads it.
  resultSummary = result;
  bool isOwn = IsOwnAttack(*result), won = result->IAmTheWinner();
  const MatchResultSummary::UserDetails& other = isOwn ? result->defender : result->attacker;
  Get<Surface>()->look = isNew ? SurfaceLook::New : SurfaceLook::Card;
  wonOrLostTitle->text = Words::Key(won ? "BATTLE_WON_TITLE" : "BATTLE_LOST_TITLE");
  wonOrLostTitle->fill = won ? "green" : "red";
  direction->icon = isOwn ? "attack" : "defence";
  userNameLabel->text = other.name;
  // The match date can lie slightly ahead of the server time; the negative span is then shown as
  // 0.
  float ago = float((CurrentGame::ServerTime() - result->matchDate).TotalSeconds());
  dateAgoLabel->text =
      Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetSpecialFormatedTime(std::max(0.0f, ago))});
  // City levels count from 0, so level 0 is shown as 1.
  userLevelLabel->text = std::to_string(other.cityLevel + 1);
  fameLabel->text = Grouped(other.fame);
  // Without a total power the player power stands in.
  userPowerLabel->text = Grouped(other.totalPower > 0 ? other.totalPower : other.playerPower);
  // The difference is stored from the attacker's side: 12 points won by an attacker show as a loss
  // of 12 to the player who defended.
  int fame = isOwn ? result->attackerFameDiff : -result->attackerFameDiff;
  fameOffset->text = Signed(fame);
  fameOffset->tone = fame < 0 ? Tone::Loss : Tone::Gain;
  gameOffsetGroup->SetActive(isNew);
  RefreshClaimedStatus();
}

const std::string& MultiplayerResultInfo::GetOpponentId() const {
  // The reference points into the summary, so it holds only as long as that summary does.
  return (IsOwnAttack(*resultSummary) ? resultSummary->defender : resultSummary->attacker).playerId;
}

std::vector<std::shared_ptr<FighterData>> MultiplayerResultInfo::GetTeamOfFilm() const {
  std::vector<std::shared_ptr<FighterData>> team;
  auto fight = LeagueReplays::Load(resultSummary->uploadId);
  // Each link may be absent; the team then stays empty, and ShowTeams asks for the opponent's game
  // instead.
  if (fight && fight->matchSnapshot && fight->matchSnapshot->enemyInfo)
    for (auto& [id, fighter] : fight->matchSnapshot->enemyInfo->fighters) team.push_back(fighter);
  return team;
}

void MultiplayerResultInfo::ShowTeam(const std::vector<std::shared_ptr<FighterData>>& team) {
  constexpr int PLACES = 3;
  // There are three places whatever the size of the team: a fourth gladiator is left out, and an
  // empty team switches all three off.
  enemyInfos.Resize(PLACES);
  for (int i = 0; i < PLACES; ++i)
    if (size_t(i) < team.size())
      enemyInfos[i].Initialize(team[size_t(i)]);
    else
      enemyInfos[i].Toggle(false);
}

// Runs when the row is filled and again after a claim, so all that depends on the claim is set
// here.
void MultiplayerResultInfo::RefreshClaimedStatus() {
  const MatchResultSummary& result = *resultSummary;
  const MultiplayerEventsController* events = MultiplayerEventsController::Instance;
  bool isOwn = IsOwnAttack(result);
  std::string outcome = RevengeOf(result);
  replayButton->object->SetActive(!result.uploadId.empty());
  // A fight from an incompatible version keeps its button, but it can't be pressed.
  replayButton->SetInteractable(result.IsCompatibleWithCurrentVersion());
  revenge->SetActive(!isOwn);
  revengeText->object->SetActive(!outcome.empty());
  revengeText->text = Words::Key(outcome, {result.attacker.name});
  revengeButton->SetInteractable(events && events->CanBeAvenged(result));
  int reward = RewardOf(result);
  Button& claim = *claimRewardsButton->Get<Button>();
  claim.object->SetActive(!isOwn);
  claim.icon = result.rewardClaimed ? "check" : "hard-coin";
  claim.label = result.rewardClaimed ? Words() : Words(Signed(reward));
  claimRewardsButton->SetInteractable(reward > 0 && !result.rewardClaimed);
}

void MultiplayerResultInfo::OnRevenge() {
  const MultiplayerEventsController* events = MultiplayerEventsController::Instance;
  const MultiplayerEvent* event = events->Find(resultSummary->eventId);
  // CanBePlayed gives the key of what stands in the way, empty if nothing does. An event that is
  // no longer found counts as ended.
  std::string reason = event ? event->CanBePlayed(CurrentGame::ServerTime()) : MultiplayerEvent::HAS_ENDED_ERROR;
  if (!reason.empty()) return ErrorMessageManager::Tell({reason});
  // The wish names the attacker and this fight's id, so that the combat is against him, at the
  // same difficulty and tied to this result.
  MultiplayerEventsWindow::EnterCombat({resultSummary->eventId, resultSummary->difficulty,
                                        resultSummary->attacker.playerId, resultSummary->GetId(), true});
}

void MultiplayerResultInfo::OnClaim() {
  MultiplayerEventsController::ClaimOnlineMatchReward(*resultSummary);
  SaveAndUploadSoon();
  // Comes after the claim, since it reads rewardClaimed afresh to lock the button.
  RefreshClaimedStatus();
}

void MultiplayerResultInfo::OnReplay() {
  auto result = LeagueReplays::Load(resultSummary->uploadId);
  if (!result || !result->matchSnapshot || !result->HasReplay()) return ErrorMessageManager::Tell({"REPLAY_GONE"});
  // By other rules it would become another fight.
  if (result->matchSnapshot->rules != MatchSnapshot::RULES) return ErrorMessageManager::Tell({"REPLAY_OF_OTHER_RULES"});
  // The event is looked up by its id and put into the snapshot before the signal; without it no
  // replay starts.
  result->matchSnapshot->match = MultiplayerEventsController::Instance->Find(resultSummary->eventId);
  if (!result->matchSnapshot->match) return ErrorMessageManager::Tell({"REPLAY_GONE"});
  QevWindow::CloseAll();
  SceneSignals::WantsReplay.Raise(result);
}

void MultiplayerResultsWindow::Open() {
  QevWindow::Open();
  auto* controller = MultiplayerEventsController::Instance.Get();
  MultiplayerEventsController::Summaries log, all;
  int fame = 0;
  if (controller) all = controller->ProcessAndRetrieveNewMultiplayerResults(true, log, fame);
  // Must be taken before the log is appended, as it marks where the new results end: with 2 new
  // and 5 older ones, rows 0 and 1 get the look of new ones.
  size_t arrived = all.size();
  all.insert(all.end(), log.begin(), log.end());
  fameParent->SetActive(arrived > 0);
  currentFameLabel->text = Grouped(CurrentGame::User()->GetFame());
  fameDifferenceLabel->text = Signed(fame);
  fameDifferenceLabel->tone = fame < 0 ? Tone::Loss : Tone::Gain;
  fameDifference->SetActive(fame != 0);
  noResultsError->SetActive(all.empty());
  results.Resize(int(all.size()));
  for (size_t i = 0; i < all.size(); ++i) results[int(i)].Initialize(all[i], i < arrived);
  scroll->SetOffset(0);
  // The city's display may still show the fame from before these results.
  if (CityHud* hud = CityHud::Instance) hud->RefreshFame();
  // A task from an earlier opening would go on filling rows that now belong to other fights.
  teams_.Stop();
  teams_ = StartTask(ShowTeams());
}

void MultiplayerResultsWindow::OnPause(bool paused) {
  // Results are fetched only in Open, so closing here makes the player's next look a fresh one.
  if (paused && IsOpened()) Close(false);
}

void MultiplayerResultsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  teams_.Stop();
}

// One after the other, from the top. Without a film the opponent's game must be asked for, once: his best of today.
Routine MultiplayerResultsWindow::ShowTeams() {
  using Team = std::vector<std::shared_ptr<FighterData>>;
  // After this the task goes on to the next row. A later answer still lands in the shared team, so
  // further rows of the same opponent can show it.
  constexpr float LONGEST_ANSWER = 5;  // seconds
  std::map<std::string, std::shared_ptr<Team>> known;
  // Rows are used again, and would show the teams of earlier fights until their turn came.
  for (int i = 0; i < results.Count(); ++i) results[i].ShowTeam({});
  for (int i = 0; i < results.Count(); ++i) {
    if (Team met = results[i].GetTeamOfFilm(); !met.empty()) {
      results[i].ShowTeam(met);
      // One film a frame, so that a long log doesn't load all of them at once.
      co_await NextFrame();
      continue;
    }
    const std::string id = results[i].GetOpponentId();
    if (!known.contains(id)) {
      // Shared with the callback, which may come when this task has long been stopped; the flag
      // and the team must still exist then.
      auto isDone = std::make_shared<bool>(false);
      auto team = known[id] = std::make_shared<Team>();
      OtherPlayer::Load(id, [isDone, team](std::shared_ptr<GrownPlayer> player) {
        if (player) *team = player->game->GetBest3Fighters(false);
        *isDone = true;
      });
      Wait answered = Until([isDone] { return *isDone; }, LONGEST_ANSWER);
      co_await answered;
    }
    results[i].ShowTeam(*known[id]);
  }
}

int NewAttacksBadge::Count() const {
  const MultiplayerEventsController* events = MultiplayerEventsController::Instance;
  return events ? events->CountNewMatchResults() : 0;
}
