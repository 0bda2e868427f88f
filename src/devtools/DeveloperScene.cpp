#include "devtools/DeveloperScene.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/DeveloperMode.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"

DESCRIBE(DeveloperScene) { type.Base<Component>(); }

void DeveloperScene::OnCreate() {
  DeveloperMode::HomeScene() = NAME;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) {
    QevWindow::Of<DeveloperWindow>().Open();
    hasOpened_ = true;
  });
}

void DeveloperScene::OnFrame() {
  if (!hasOpened_ || QevWindow::GetOpenedWindows() > 0 || SceneOperations::IsTransitionAcitve()) return;
  hasOpened_ = !SceneOperations::GoToCityScene();
}

namespace {
CHEAT("Developer scene", "") { GameFSM::Instance->startUp.RestartGame(DeveloperScene::NAME); }
}  // namespace
