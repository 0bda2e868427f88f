#include "flow/SignInAgain.h"

#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"

DESCRIBE(SignInAgain) { type.Base<Component>(); }

bool SignInAgain::IsNeeded() {
  const QevOnlineManager* online = QevOnlineManager::Instance;
  return online && online->onlineActivated && !online->IsReady() && QevOnlineManager::InternetAvailable();
}

void SignInAgain::OnFrame() {
  bool isConnected = QevOnlineManager::InternetAvailable();
  if (isConnected && !wasConnected_) wait_ = 0;
  wasConnected_ = isConnected;
  wait_ = std::max(0.0f, wait_ - Step());
  // Windows may be open: those that need the server wait for this.
  if (wait_ > 0 || !IsNeeded() || !GameFSM::Instance->IsAtRest()) return;
  wait_ = AFTER_A_FAILURE;
  GameFSM::Instance->startUp.PartialInitBoostrap("Internet Connection Found");
}
