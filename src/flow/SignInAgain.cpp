#include "flow/SignInAgain.h"

#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"

DESCRIBE(SignInAgain) { type.Base<Component>(); }

bool SignInAgain::IsNeeded() {
  const QevOnlineManager* online = QevOnlineManager::Instance;
  if (!online || !online->onlineActivated || !QevOnlineManager::InternetAvailable()) return false;
  // Without a connection nobody could be asked when he came back.
  bool wasAsked = PlayFabCore::Instance && PlayFabCore::Instance->authRequest.LoginSucceded;
  return !wasAsked || !online->IsReady();
}

void SignInAgain::OnFrame() {
  wait_ = std::max(0.0f, wait_ - Step());
  if (!IsNeeded()) pause_ = AFTER_A_FAILURE;
  bool mayWait = wait_ > 0 && !GameFSM::Instance->account.IsChanging();
  // Windows may be open: those that need the server wait for this.
  if (mayWait || !IsNeeded() || !GameFSM::Instance->IsAtRest()) return;
  wait_ = pause_;
  // He was let in and only his city did not come. It may be one that can never be read.
  if (PlayFabCore::Instance && PlayFabCore::Instance->authRequest.LoginSucceded) pause_ *= 2;
  GameFSM::Instance->startUp.PartialInitBoostrap("Nobody is signed in");
}
