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
  if (CurrentGame::gameData)
    CurrentGame::Belongings().OnPendingRewardsModified.Add(this, &PendingRewardsButton::OnPendingRewardsModified);
  Refresh();
}

// What is used or spent makes room.
void PendingRewardsButton::OnFrame() {
  constexpr float LOOKS = 2;  // seconds
  if ((sinceLook_ += Step()) < LOOKS) return;
  sinceLook_ = 0;
  Refresh();
}

// What there is no room for calls nobody: its way stays open.
void PendingRewardsButton::Refresh() {
  int count = CurrentGame::gameData ? RewardsManager::CountPendingRewards(gifts) : 0;
  if (Badge* badge = object->GetInChildren<Badge>(true))
    badge->text = count > 0 && RewardsManager::CanTakeSome(gifts) ? std::to_string(count) : "";
  object->SetActive(count > 0);
}

void PendingRewardsButton::OnClick(Object&) {
  auto rewards = RewardsManager::GetFirstPendingReward(gifts);
  if (!rewards) return Refresh();
  auto& window = gifts ? QevWindow::Of<PendingGiftRewardsWindow>() : QevWindow::Of<PendingRewardsWindow>();
  window.Open(rewards);
}
