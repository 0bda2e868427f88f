/*
 * Shows how many rewards wait and opens the first of them. The gifts flag picks the count, the
 * reward and the window alike. A change in the pending rewards leads to Refresh, which hides the
 * button at zero and brings it back later.
 */
#include "windows/rewards/PendingRewardsButton.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "rules/rewards/RewardsManager.h"
#include "windows/rewards/PendingRewardsWindow.h"

DESCRIBE(PendingRewardsButton) {
  type.Base<Component>();
  FIELDS(gifts);
}

void PendingRewardsButton::OnStart() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &PendingRewardsButton::OnClick);
  // Without game data there is nothing to listen to, and Refresh counts 0 and hides the button.
  if (CurrentGame::gameData)
    CurrentGame::Belongings().OnPendingRewardsModified.Add(this, &PendingRewardsButton::OnPendingRewardsModified);
  Refresh();
}

void PendingRewardsButton::Refresh() {
  int count = CurrentGame::gameData ? RewardsManager::CountPendingRewards(gifts) : 0;
  if (Badge* badge = object->GetInChildren<Badge>(true)) badge->text = std::to_string(count);
  object->SetActive(count > 0);
}

void PendingRewardsButton::OnClick(Object&) {
  auto rewards = RewardsManager::GetFirstPendingReward(gifts);
  // Nothing is waiting any more, so the count is brought up to date instead.
  if (!rewards) return Refresh();
  auto& window = gifts ? QevWindow::Of<PendingGiftRewardsWindow>() : QevWindow::Of<PendingRewardsWindow>();
  window.Open(rewards);
}
