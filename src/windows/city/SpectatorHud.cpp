/*
 * Connects the two buttons of the visitor's screen to their actions and hides both while windows
 * are open, by listening to the open and close events of QevWindow. Leaving goes through
 * VisitCityManager, and the other button looks up the gladiator residence at the moment of the
 * click.
 */
#include "windows/city/SpectatorHud.h"

#include "rules/city/CityManager.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevWindow.h"
#include "windows/common/visits/VisitCityManager.h"

DESCRIBE(SpectatorHud) {
  type.Base<AbstractHud>();
  FIELDS(goBackButton, viewGladiatorsButton);
}

void SpectatorHud::OnCreate() {
  AbstractHud::OnCreate();
  Instance = this;
  goBackButton->OnClickEvent.Add(this, &SpectatorHud::OnGoBack);
  viewGladiatorsButton->OnClickEvent.Add(this, &SpectatorHud::ViewGladiatorsButton_OnClickEvent);
  QevWindow::OnWindowsOpen.Add(this, &SpectatorHud::HandleOnWindowsOpen);
  QevWindow::OnWindowsClose.Add(this, &SpectatorHud::HandleOnWindowsClose);
}

void SpectatorHud::OnGoBack(Object&) { VisitCityManager::LeaveCity(); }

void SpectatorHud::ViewGladiatorsButton_OnClickEvent(Object&) {
  CityManager* city = CityManager::Instance;
  Building* residence = city ? city->entities.FindBuilding(UniqueBuildingTypes::GLADIATOR_RESIDENCE) : nullptr;
  // Nothing opens when there is no city, no residence in it, or one still at level 0.
  if (residence && residence->GetLevel() > 0) OpenSpecialBuildingWindow(*residence);
}

void SpectatorHud::ShowButtons(bool on) {
  for (auto& button : {goBackButton, viewGladiatorsButton}) button->object->SetActive(on);
}
