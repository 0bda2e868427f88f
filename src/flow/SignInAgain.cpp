#include "flow/SignInAgain.h"

#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/QevOnlineManager.h"
#include "windows/common/QevWindow.h"

DESCRIBE(SignInAgain) { type.Base<Component>(); }

bool SignInAgain::IsNeeded() {
  const QevOnlineManager* online = QevOnlineManager::Instance;
  return online && online->onlineActivated && !online->IsReady() && QevOnlineManager::InternetAvailable();
}

// At home or on the map, with no window open: the start-up steps may have something to ask.
bool SignInAgain::IsGoodMoment() {
  GameFSM& game = *GameFSM::Instance;
  const FSM::FSMState* state = game.fsm ? game.fsm->GetCurrentState() : nullptr;
  return (state == &game.cityState || state == &game.mapState) && !game.InitBoostrapRunning() &&
         !SceneOperations::IsTransitionAcitve() && QevWindow::GetOpenedWindows() == 0 && !GameFSM::IsTutorialActive();
}

void SignInAgain::OnFrame() {
  bool isConnected = QevOnlineManager::InternetAvailable();
  if (isConnected && !wasConnected_) wait_ = 0;
  wasConnected_ = isConnected;
  wait_ = std::max(0.0f, wait_ - Step());
  if (wait_ > 0 || !IsNeeded() || !IsGoodMoment()) return;
  wait_ = AFTER_A_FAILURE;
  GameFSM::Instance->PartialInitBoostrap("Internet Connection Found");
}
