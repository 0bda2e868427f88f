#include "windows/clans/ClanChestChallengeUI.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "online/QevOnlineManager.h"
#include "windows/rewards/PendingRewardsWindow.h"

DESCRIBE(ClanChestTier) {
  type.Base<Component>();
  FIELDS(chest, goalText, check);
}
DESCRIBE(ClanChestScore) {
  type.Base<Component>();
  FIELDS(place, playerName, score);
}
DESCRIBE(ClanChestChallengeUI) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(tiers, scores, scoreBoard, m_bar, whatCounts, message, challengeRoot, m_getRewardButton, m_noRewardButton);
}

DESCRIBE(ClanChestBadge) { type.Base<CountingBadge>(); }
DESCRIBE(ClanChestSign) {
  type.Base<Component>();
  FIELDS(points);
}

using ChestState = ClanChestChallengeState;

int ClanChestBadge::Count() const {
  const ClanChestChallengeController* controller = ClanChestChallengeController::Instance;
  return controller && controller->GetState() == ChestState::WaitingForConsume;
}

void ClanChestSign::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) {
    auto& window = QevWindow::Of<ClanWindow>();
    window.Open();
    window.Turn(ClanWindow::WindowState::CHESTSTATE);
  });
  Clan::OnChanged.Add(this, [this] { object->SetActive(Clan::HasClan()); });
  object->SetActive(Clan::HasClan());
}

void ClanChestSign::OnEnable() {
  Every(1, [this] { Refresh(); });
}

void ClanChestSign::Refresh() {
  const ClanChestChallengeController* controller = ClanChestChallengeController::Instance;
  const ClanChestChallenge* challenge = controller ? controller->GetRunning() : nullptr;
  points->text = "-";
  points->value = 0;
  if (!challenge) return;
  int score = challenge->GetChallengeScore();
  auto goals = ClanChestChallengeController::GetGoals(*challenge);
  auto next = std::ranges::upper_bound(goals, score);
  bool isFull = next == goals.end();
  points->text = isFull ? Grouped(score) : Grouped(score) + "/" + Grouped(*next);
  points->value = isFull ? 1 : float(score) / float(*next);
}

void ClanChestTier::Initialize(int number, int goal, int score, bool isNext) {
  constexpr const char* CHESTS[] = {"chest", "chest-silver", "chest-gold"};
  chest->icon = CHESTS[std::min(size_t(number), std::size(CHESTS) - 1)];
  bool isReached = score >= goal;
  goalText->text = isReached ? "" : isNext ? Grouped(score) + "/" + Grouped(goal) : Grouped(goal);
  check->SetActive(isReached);
  Get<Surface>()->look = isReached ? SurfaceLook::Placed : isNext ? SurfaceLook::New : SurfaceLook::Card;
}

void ClanChestScore::Initialize(const ClanChestChallengeLeaderBoardEntry& entry) {
  bool isPlayer = entry.m_userID == CurrentGame::UserId();
  place->text = std::to_string(entry.m_position);
  playerName->text = entry.m_playerName;
  score->text = Grouped(entry.m_score);
  Get<Surface>()->look = isPlayer ? SurfaceLook::Placed : SurfaceLook::Row;
}

float ClanChestChallengeUI::CalculatePercentageOfBar(int score, const ClanChestChallengeController::Goals& goals) {
  int from = 0;
  for (size_t i = 0; i < goals.size(); from = goals[i++])
    if (score < goals[i])
      return (float(i) + float(score - from) / float(std::max(1, goals[i] - from))) / float(goals.size());
  return 1;
}

void ClanChestChallengeUI::OnCreate() {
  m_getRewardButton->OnClickEvent.Add(this, &ClanChestChallengeUI::OnGetRewardButtonClicked);
  m_noRewardButton->OnClickEvent.Add(this, &ClanChestChallengeUI::OnGetRewardButtonClicked);
}

void ClanChestChallengeUI::Show() {
  auto* controller = ClanChestChallengeController::Instance.Get();
  if (!controller) return;
  if (!controller->onRefresChallenge.HasHandlers())
    controller->onRefresChallenge.Add(this, [this] {
      if (object->IsActive()) Refresh();
    });
  Refresh();
  seconds_.Stop();
  seconds_ = Every(1, [this, passed = 0]() mutable {
    if (IsActiveAndEnabled()) OnSecond(passed++);
  });
}

// Mates go on scoring while he looks, and with the week's end his chest is there.
void ClanChestChallengeUI::OnSecond(int passed) {
  constexpr int SECONDS_BETWEEN_QUESTIONS = 10;
  auto& controller = *ClanChestChallengeController::Instance;
  const ClanChestChallenge* challenge = controller.GetChallenge();
  if (challenge) ShowTime(*challenge);
  bool hasJustEnded =
      controller.GetState() == ChestState::InProgress && challenge->m_endDate <= CurrentGame::ServerTime();
  if (hasJustEnded || passed % SECONDS_BETWEEN_QUESTIONS == 0) controller.Initialize();
}

void ClanChestChallengeUI::Refresh() {
  const ClanChestChallengeController& controller = *ClanChestChallengeController::Instance;
  ChestState state = controller.GetState();
  const ClanChestChallenge* challenge = controller.GetChallenge();
  challengeRoot->SetActive(challenge != nullptr);
  message->object->SetActive(!challenge);
  bool isOnline = QevOnlineManager::IsOnline();
  message->text = Words::Key(state == ChestState::ClanWithInsufficientMembers ? "CLAN_CHEST_NEEDS_MEMBERS"
                             : state == ChestState::NoClan                    ? "CLAN_WARS_MUST_HAVE_CLAN_ERROR"
                             : isOnline                                       ? "LEAGUE_LOADING"
                                                                              : "GENERAL_CONNECTION_ERROR");
  m_bar->object->SetActive(state == ChestState::InProgress);
  m_getRewardButton->object->SetActive(state == ChestState::WaitingForConsume);
  m_noRewardButton->object->SetActive(state == ChestState::NoRewardEarned);
  if (challenge) ShowChallenge(*challenge);
}

void ClanChestChallengeUI::ShowChallenge(const ClanChestChallenge& challenge) {
  auto goals = ClanChestChallengeController::GetGoals(challenge);
  int score = challenge.GetChallengeScore();
  tiers.Resize(int(goals.size()));
  for (size_t i = 0; i < goals.size(); ++i)
    tiers[int(i)].Initialize(int(i), goals[i], score, i == 0 || score >= goals[i - 1]);
  m_bar->value = CalculatePercentageOfBar(score, goals);
  ShowTime(challenge);
  scoreBoard->SetActive(!challenge.m_leaderBoard.empty());
  scores.Show(challenge.m_leaderBoard, [](ClanChestScore& row, auto& entry) { row.Initialize(entry); });
}

void ClanChestChallengeUI::ShowTime(const ClanChestChallenge& challenge) {
  whatCounts->text = challenge.m_endDate > CurrentGame::ServerTime()
                         ? Words::Key("CLAN_CHEST_RUNS", {CurrentGame::TimeUntil(challenge.m_endDate)})
                         : Words::Key("CLAN_CHEST_OVER");
}

void ClanChestChallengeUI::OnGetRewardButtonClicked(Object&) {
  if (auto chest = ClanChestChallengeController::Instance->FinishClanChest())
    QevWindow::Of<PendingGiftRewardsWindow>().Open(chest);
}
