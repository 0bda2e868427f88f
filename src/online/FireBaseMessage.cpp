/*
 * Connects the device's push service with the backend. The first Initialize subscribes to messages
 * and tokens and starts the service; a new token is kept and registered for the current player at
 * once. Later calls of Initialize skip the start and only register again, which ties the token to
 * whoever is signed in by then.
 */
#include "online/FireBaseMessage.h"

#include "core/Singleton.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "online/PlayFabCore.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/PushMessages.h"
#include "services/Services.h"
#include "services/backend/PushRequests.h"

DESCRIBE(FireBaseMessage) { type.Base<Component>(); }

FireBaseMessage& FireBaseMessage::Instance() {
  static Ref<FireBaseMessage> instance;
  FireBaseMessage* found = FindOrMake(instance, "FireBaseMessage");
  found->object->staysAcrossScenes = true;
  return *found;
}

void FireBaseMessage::Initialize() {
  // Marked as started before the service has answered, so that a second call in the meantime
  // doesn't subscribe again.
  if (std::exchange(hasStarted_, true)) return RegisterForPush();
  PlayFabCore::SendEvent("FirebaseInit", {{"token", token_}, {"device", Services::Get().device.GetFacts().model}});
  PushMessages& service = Services::Get().push;
  // Subscribed before the start, so that a token that arrives during it is not missed.
  service.onMessage.Add(this, &FireBaseMessage::OnMessageReceived);
  service.onToken.Add(this, &FireBaseMessage::OnTokenReceived);
  service.Start({this, [this](bool available) {
                   // Without the service the mark is taken back, and the next Initialize tries the
                   // start again.
                   hasStarted_ = available;
                   if (!available) return Log::Warning("[WARNING] This device takes no messages from the server");
                   Log::Info("Firebase Messaging Initialized");
                   Services::Get().push.AskPermission({});
                 }});
}

void FireBaseMessage::RegisterForPush() {
  std::map<std::string, std::string> about{{"Token", token_}, {"PlayerId", CurrentGame::UserId()}};
  // Without a token nothing is asked of the backend. OnTokenReceived registers once there is one.
  if (token_.empty()) return PlayFabCore::SendEvent("PushRegistrationFailed", about);
  Services& outside = Services::Get();
  // Holds a copy, so the events name the player who asked even if another has signed in since.
  auto tell = [about](const BackendResult<::RegisterForPush::Answer>& result) {
    if (result.IsSuccess()) return PlayFabCore::SendEvent("PushRegistrationSuccessful", about);
    auto failure = about;
    failure["Error"] = result.error.message;
    failure["ErrorCode"] = std::to_string(int(result.error.code));
    PlayFabCore::SendEvent("PushRegistrationFailed", failure);
  };
  outside.backend.Ask(::RegisterForPush{token_, outside.device.GetFacts().model}, tell);
}

void FireBaseMessage::OnTokenReceived(const std::string& token) {
  token_ = token;
  RegisterForPush();
}

void FireBaseMessage::OnMessageReceived(const PushMessage& message) {
  Log::Info("Received a new message from: {0}, with {1} values", message.sender, message.data.size());
}
