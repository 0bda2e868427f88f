/*
 * Keeps the booster mark in step with BoosterManager. A check runs at the start, whenever a
 * booster begins and every second from OnEnable on; it hides the whole object when no booster is
 * left. Opening and closing windows only switches the particles.
 */
#include "windows/rewards/consumables/HUDActiveBoostersComponent.h"

#include "data/player/CurrentGame.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "windows/common/QevWindow.h"

DESCRIBE(HUDActiveBoostersComponent) {
  type.Base<Component>();
  FIELDS(activeBoosterParticles, timeLeft);
}

void HUDActiveBoostersComponent::OnCreate() {
  BoosterManager::OnBoosterActive.Add(this, &HUDActiveBoostersComponent::OnBoosterActive);
  QevWindow::OnWindowsOpen.Add(this, &HUDActiveBoostersComponent::OnWindowOpened);
  QevWindow::OnWindowsClose.Add(this, &HUDActiveBoostersComponent::OnWindowClosed);
}

void HUDActiveBoostersComponent::OnEnable() {
  Every(1, [this] { CheckActiveBoosters(); });
}

void HUDActiveBoostersComponent::CheckActiveBoosters() {
  // Ended boosters are dropped first, so they neither keep the mark visible nor count for the
  // time.
  BoosterManager::ForgetEnded();
  auto active = BoosterManager::GetActiveBoosters();
  object->SetActive(!active.empty());
  // Starts at the largest float so that any real time is smaller: with 300 and 120 seconds left it
  // ends at 120. With no booster it stays there and isn't shown.
  float left = std::numeric_limits<float>::max();
  for (auto* booster : active)
    left = std::min(left, BoosterManager::GetPendingTime(booster->GetBoosterItemDefinition().boosterType));
  if (!active.empty()) timeLeft->text = CurrentGame::TimeLeft(left);
}
