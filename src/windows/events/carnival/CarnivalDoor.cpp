#include "windows/events/carnival/CarnivalDoor.h"

#include "rules/events/carnival/CarnivalGround.h"
#include "rules/events/carnival/SpinController.h"
#include "windows/events/carnival/SeasonEventMerchantWindow.h"
#include "windows/events/carnival/SeasonEventSpinWindow.h"

DESCRIBE(CarnivalDoor) { type.Base<Component>(); }

void CarnivalDoor::OnCreate() {
  CarnivalBuilding::OnTapped.Add(this, [](CarnivalBuilding& tapped) {
    if (dynamic_cast<SeasonEventMerchant*>(&tapped)) return QevWindow::Of<SeasonEventMerchantWindow>().Open();
    QevWindow::Of<SeasonEventSpinWindow>().Open();
  });
}

void CarnivalDoor::OnEnable() {
  Every(1, [] {
    if (QevWindow::GetOpenedWindows() == 0) SpinController::EndForgottenGame();
  });
}
