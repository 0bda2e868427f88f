#include "windows/city/SpectatorHud.h"

#include "core/scenes/SceneSignals.h"
#include "windows/common/QevWindow.h"

DESCRIBE(SpectatorHud) {
  type.Base<AbstractHud>();
  FIELDS(goBackButton);
}

void SpectatorHud::OnCreate() {
  AbstractHud::OnCreate();
  Instance = this;
  goBackButton->OnClickEvent.Add(this, &SpectatorHud::OnGoBack);
  QevWindow::OnWindowsOpen.Add(this, &SpectatorHud::HandleOnWindowsOpen);
  QevWindow::OnWindowsClose.Add(this, &SpectatorHud::HandleOnWindowsClose);
}

void SpectatorHud::OnGoBack(Object&) { SceneSignals::WantsHome.Raise(); }
