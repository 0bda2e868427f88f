/*
 * Sets title and message before the base opens the window, and a click on the background does not
 * close it. CloseAnywhere searches the world, so its caller needs no pointer to the window.
 */
#include "windows/common/account/SyncWindow.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"

DESCRIBE(SyncWindow) {
  type.Base<QevWindow>();
  FIELDS(msg);
}

SyncWindow::SyncWindow() {
  popUpWindow = staysOnTop = true;
  closeIfBackgroundIsClicked = false;
}

void SyncWindow::Open(const std::string& titleKey, const std::string& msgKey) {
  Get<Panel>()->title = Words::Key(titleKey);
  msg->text = Words::Key(msgKey);
  QevWindow::Open();
}

void SyncWindow::CloseAnywhere() {
  for (SyncWindow* window : World::Get().FindAll<SyncWindow>()) window->Close(true);
}
