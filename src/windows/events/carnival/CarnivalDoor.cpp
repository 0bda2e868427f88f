/*
 * Checks every second whether no window is open, and only then ends a forgotten game.
 */
#include "windows/events/carnival/CarnivalDoor.h"

#include "rules/events/carnival/SpinController.h"
#include "windows/common/QevWindow.h"

DESCRIBE(CarnivalDoor) { type.Base<Component>(); }

void CarnivalDoor::OnEnable() {
  Every(1, [] {
    if (QevWindow::GetOpenedWindows() == 0) SpinController::EndForgottenGame();
  });
}
