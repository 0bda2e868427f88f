/*
 * Shows the texts it is given and leads to the system's settings, with an error message if they
 * cannot be opened. The action handed to Open is kept until Close, which runs it.
 */
#include "windows/common/notifications/AndroidPermissionWindow.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "services/Device.h"
#include "services/Services.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(AndroidPermissionWindow) {
  type.Base<QevWindow>();
  FIELDS(msgLabel, goToSettingsButton, doneButton);
}

void AndroidPermissionWindow::OnCreate() {
  QevWindow::OnCreate();
  doneButton->OnClickEvent.Add(this, [this](Object&) { Close(true); });
  goToSettingsButton->OnClickEvent.Add(this, [](Object&) {
    if (!Services::Get().device.OpenSettingsPage()) ErrorMessageManager::Tell({"SETTINGS_NOT_FOUND"});
  });
}

void AndroidPermissionWindow::Open(const std::string& localizedTitle, const std::string& localizedBody,
                                   std::function<void()> whenClosed) {
  Get<Panel>()->title = localizedTitle;
  msgLabel->text = localizedBody;
  closedCallback = std::move(whenClosed);
  QevWindow::Open();
}

void AndroidPermissionWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // Taken out before it is called: a second Close does not run it again, and the action may itself
  // open this window with a new one.
  if (auto callback = std::exchange(closedCallback, nullptr)) callback();
}
