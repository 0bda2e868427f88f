#include "windows/rewards/consumables/HUDActiveBoostersComponent.h"

#include "windows/common/QevWindow.h"

DESCRIBE(HUDActiveBoostersComponent) {
  type.Base<Component>();
  FIELDS(activeBoosterParticles);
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
  BoosterManager::ForgetEnded();
  object->SetActive(!BoosterManager::GetActiveBoosters().empty());
}
