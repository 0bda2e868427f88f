/*
 * Shows how far the clan has come with its weekly chest, and lets the player finish it. Refresh
 * does the drawing: the controller's state decides which parts are visible, and goals and bar are
 * filled only while the challenge is in progress. It runs when the display is enabled and whenever
 * the controller reports a change. A repeating task has the controller initialize itself again.
 */
#include "windows/clans/ClanChestChallengeUI.h"

#include "engine/base/figures.h"
#include "windows/rewards/PendingRewardsWindow.h"

DESCRIBE(ClanChestTier) {
  type.Base<Component>();
  FIELDS(goalText, check);
}
DESCRIBE(ClanChestChallengeUI) {
  type.Base<Component>();
  FIELDS(tiers, m_bar, message, plate, barContainer, m_getRewardButton, m_noRewardButton);
}

void ClanChestTier::Initialize(int goal, int score, bool isNext) {
  bool isReached = score >= goal;
  check->SetActive(isReached);
  goalText->object->SetActive(!isReached);
  // For a goal of 500 and a score of 320, the next goal reads "320/500" and a later one just
  // "500".
  goalText->text = isNext ? Grouped(score) + "/" + Grouped(goal) : Grouped(goal);
}

// Each goal has its own stretch of the bar, filled evenly. With goals 100, 300 and 600, a score of
// 200 is halfway through the second: 0.33 + 100 * 0.33 / 200 = 0.495. STARTS has room for three
// goals, no more.
float ClanChestChallengeUI::CalculatePercentageOfBar(int score, const ClanChestChallengeController::Goals& goals) {
  constexpr float STARTS[] = {0, 0.33f, 0.66f, 1};
  int from = 0;
  for (size_t i = 0; i < goals.size(); from = goals[i++])
    if (score < goals[i]) return STARTS[i] + float(score - from) * (STARTS[i + 1] - STARTS[i]) / float(goals[i] - from);
  return 1;
}

void ClanChestChallengeUI::OnCreate() {
  m_getRewardButton->OnClickEvent.Add(this, &ClanChestChallengeUI::OnGetRewardButtonClicked);
  // Without a reward the week still has to be finished, so both buttons do the same.
  m_noRewardButton->OnClickEvent.Add(this, &ClanChestChallengeUI::OnGetRewardButtonClicked);
}

// Mates have scored meanwhile, or the week is over.
void ClanChestChallengeUI::OnEnable() {
  constexpr float SECONDS_BETWEEN_LOOKS = 60;
  auto* controller = ClanChestChallengeController::Instance.Get();
  if (!controller) return;
  controller->onRefresChallenge.Add(this, &ClanChestChallengeUI::Refresh);
  Refresh();
  Every(SECONDS_BETWEEN_LOOKS, [] { ClanChestChallengeController::Instance->Initialize(); });
}

void ClanChestChallengeUI::Refresh() {
  using State = ClanChestChallengeState;
  const ClanChestChallengeController& controller = *ClanChestChallengeController::Instance;
  State state = controller.GetState();
  m_getRewardButton->object->SetActive(state == State::WaitingForConsume);
  m_noRewardButton->object->SetActive(state == State::NoRewardEarned);
  plate->SetActive(state != State::WaitingForConsume && state != State::NoRewardEarned);
  barContainer->SetActive(state == State::InProgress);
  message->object->SetActive(state != State::InProgress);
  message->text = state == State::NoClan                        ? Words::Key("CLAN_WARS_MUST_HAVE_CLAN_ERROR")
                  : state == State::ClanWithInsufficientMembers ? Words::Key("CLAN_CHEST_NEEDS_MEMBERS")
                                                                : Words();
  // The challenge is read only past this line, in the one state that draws it.
  if (state != State::InProgress) return;
  int score = controller.GetChallenge()->GetChallengeScore();
  auto goals = ClanChestChallengeController::GetGoals(*controller.GetChallenge());
  tiers.Resize(int(goals.size()));
  // Next is the goal whose forerunner is reached. At 200 of 100, 300 and 600 the first is ticked,
  // the second reads "200/300" and the third "600".
  for (size_t i = 0; i < goals.size(); ++i) tiers[int(i)].Initialize(goals[i], score, i == 0 || score >= goals[i - 1]);
  m_bar->value = CalculatePercentageOfBar(score, goals);
}

void ClanChestChallengeUI::OnGetRewardButtonClicked(Object&) {
  // No chest comes back when there is nothing to open; then no window follows.
  if (auto chest = ClanChestChallengeController::Instance->FinishClanChest())
    QevWindow::Of<PendingGiftRewardsWindow>().Open(chest);
}
