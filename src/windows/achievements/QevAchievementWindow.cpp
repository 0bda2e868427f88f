/*
 * Fills the achievement window and handles claims made in its rows. Open fetches the missions,
 * sorts them by progress and keeps two lists: achievements stays in that first order, while shown_
 * is moved about by RefreshOrder and written into the rows by Refresh. A claim runs from a row's
 * button through OnReclaim to the shared OnClamePrize event, which brings the window back to
 * RefreshOrder.
 */
#include "windows/achievements/QevAchievementWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/rewards/RewardSO.h"
#include "windows/common/popups/ErrorMessageManager.h"

// Static, so that the window hears a claim from whichever row it comes, with a single
// subscription.
Event<> QevAchievementInfo::OnClamePrize;

DESCRIBE(QevAchievementInfo) {
  type.Base<Component>();
  FIELDS(stars, title, desc, sliderHowMany, revenue, btnReclaim, goComplete);
}
DESCRIBE(QevAchievementWindow) {
  type.Base<QevWindow>();
  FIELDS(completedAchievemetns, scroll, achievementsInfo);
}

// A waiting reward is asked for first, because a mission can be completed and still have one
// unclaimed. The pending reward is a level counted from 0; a negative number means that none
// waits.
QevAchievementInfo::States QevAchievementInfo::StateOf(const AchievementMission& mission) {
  if (mission.GetLastPendingReward() >= 0) return States::complete;
  return mission.IsCompleted() ? States::totallyComplete : States::incomplete;
}

void QevAchievementInfo::OnCreate() { btnReclaim->OnClickEvent.Add(this, &QevAchievementInfo::OnReclaim); }

// Keeps a pointer to the mission for OnReclaim, so the mission must outlive its use in this row.
// The level shown is the one whose reward waits, else the current difficulty. With a pending level
// of 1 and three stars, stars 0 and 1 can light up and star 2 stays grey.
void QevAchievementInfo::Initialize(const AchievementMission& mission) {
  myMission = &mission;
  States state = StateOf(mission);
  int pending = mission.GetLastPendingReward(), level = pending < 0 ? mission.GetCurrentDifficulty() : pending;
  stars.Resize(mission.GetMaxDifficulty());
  for (int i = 0; i < stars.Count(); ++i) {
    bool isReached = i <= level && mission.IsCompleted(i);
    stars[i].grey = isReached ? 0 : 1;
    stars[i].alpha = isReached ? 1 : 0.4f;
  }
  title->text = mission.GetTitle();
  desc->text = mission.GetDescription();
  sliderHowMany->value = std::min(1.0f, mission.GetProgress());
  sliderHowMany->text = Decimal(mission.GetCurrentQuantity(), 2) + "/" +
                        Decimal(mission.GetTargetQuantity(mission.GetCurrentDifficulty()), 2);
  revenue->SetReward(mission.GetRewardAt(level));
  sliderHowMany->object->SetActive(state == States::incomplete);
  btnReclaim->object->SetActive(state == States::complete);
  revenue->object->SetActive(state != States::totallyComplete);
  goComplete->object->SetActive(state == States::totallyComplete);
  Get<Surface>()->look = state == States::complete ? SurfaceLook::New : SurfaceLook::Card;
}

// The level is read before ApplyReward, since afterwards the last pending reward may be another
// one. When the reward is refused, neither the message nor the event follows.
void QevAchievementInfo::OnReclaim(Object&) {
  if (!myMission) return;
  int level = myMission->GetLastPendingReward();
  if (!AchievementsManager::ApplyReward(*myMission, revenue->object)) return;
  // No counter that it could fly to is in sight.
  const RewardCollection& reward = myMission->GetRewardAt(level);
  if (const RewardSO* kind = RewardSO::Of(reward))
    ErrorMessageManager::Instance().ShowSuccess(kind->GetLocalizedName() + " " + Signed(reward.quantity));
  OnClamePrize.Raise();
}

void QevAchievementWindow::OnCreate() {
  QevWindow::OnCreate();
  QevAchievementInfo::OnClamePrize.Add(this, &QevAchievementWindow::RefreshOrder);
  // An unlock rewrites the rows but leaves their order alone until the next claim or the next
  // Open.
  AchievementsManager::AchievementUnlockedEvent.Add(this, [this](const AchievementMission&) {
    if (IsOpened()) Refresh();
  });
}

// The nearest first: whatever is further on changes places with what stands before it. The rest keeps its order.
void QevAchievementWindow::GetListSort(std::vector<const AchievementMission*>& list) {
  // Missions without progress stay behind in the order they came in; only those before rest are
  // compared. Progress of 0.2, 0.5, 0.9 becomes 0.9, 0.2, 0.5 after the first round and 0.9, 0.5,
  // 0.2 after the second.
  const auto rest = std::stable_partition(list.begin(), list.end(), [](auto* one) { return one->GetProgress() > 0; });
  for (auto at = list.begin(); at != rest; ++at)
    for (auto later = at + 1; later != rest; ++later)
      if ((*later)->GetProgress() > (*at)->GetProgress()) std::iter_swap(at, later);
}

void QevAchievementWindow::Open() {
  QevWindow::Open();
  achievements = AchievementsManager::GetListByCategory(GlobalDifficulty::BASIC);
  GetListSort(achievements);
  shown_ = achievements;
  RefreshOrder();
  scroll->SetOffset(0);
}

// Each with a reward that waits goes before all others, and each without anything left to reach behind them. Whatever
// else the player has claimed stays before his eyes.
void QevAchievementWindow::RefreshOrder() {
  using States = QevAchievementInfo::States;
  for (const AchievementMission* mission : achievements) {
    const States state = QevAchievementInfo::StateOf(*mission);
    // Always found, because shown_ starts as a copy of achievements and is only rotated. The
    // rotations rely on that: at + 1 would run past the end otherwise.
    const auto at = std::ranges::find(shown_, mission);
    if (state == States::complete) std::rotate(shown_.begin(), at, at + 1);
    if (state == States::totallyComplete) std::rotate(at, at + 1, shown_.end());
  }
  Refresh();
}

void QevAchievementWindow::Refresh() {
  achievementsInfo.Show(shown_,
                        [](QevAchievementInfo& row, const AchievementMission* mission) { row.Initialize(*mission); });
  auto done = std::ranges::count_if(shown_, [](auto* mission) { return mission->IsCompleted(); });
  // An empty list would divide zero by zero.
  completedAchievemetns->value = shown_.empty() ? 0 : float(done) / float(shown_.size());
  completedAchievemetns->text = std::to_string(done) + "/" + std::to_string(shown_.size());
}
