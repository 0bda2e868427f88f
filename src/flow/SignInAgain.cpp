#include "flow/SignInAgain.h"

#include "data/player/CurrentGame.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"

DESCRIBE(SignInAgain) { type.Base<Component>(); }

bool SignInAgain::IsNeeded() {
  const QevOnlineManager* online = QevOnlineManager::Instance;
  return online && online->onlineActivated && !online->IsReady() && QevOnlineManager::InternetAvailable();
}

// Windows may be open: those that need the server wait for this.
bool SignInAgain::Fits() {
  const GameFSM& game = *GameFSM::Instance;
  const FSM::FSMState* state = game.fsm ? game.fsm->GetCurrentState() : nullptr;
  bool isPlacing = CityManager::Instance && CityManager::Instance->selection.IsPlacing();
  return (state == &game.cityState || state == &game.mapState) && !isPlacing && !game.startUp.InitBoostrapRunning() &&
         !CurrentGame::isSpectator && !SceneOperations::IsTransitionAcitve() && !GameFSM::IsTutorialActive();
}

void SignInAgain::OnFrame() {
  bool isConnected = QevOnlineManager::InternetAvailable();
  if (isConnected && !wasConnected_) wait_ = 0;
  wasConnected_ = isConnected;
  wait_ = std::max(0.0f, wait_ - Step());
  if (wait_ > 0 || !IsNeeded() || !Fits()) return;
  wait_ = AFTER_A_FAILURE;
  GameFSM::Instance->startUp.PartialInitBoostrap("Internet Connection Found");
}
