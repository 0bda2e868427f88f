#pragma once
#include "engine/world/component.h"

struct PushMessage;

// Messages that the server sends to the device, also while the game is closed. The device shows them; they change
// nothing in the game.
class FireBaseMessage : public Component {
 public:
  static FireBaseMessage& Instance();
  void Initialize();  // once the player is signed in; later calls register the device for whoever is signed in then
  const std::string& GetToken() const { return token_; }  // empty until the device has one
  DESCRIBED_CLASS(FireBaseMessage)

 private:
  void RegisterForPush();
  void OnTokenReceived(const std::string& token);
  void OnMessageReceived(const PushMessage& message);
  std::string token_;
  bool hasStarted_ = false;
};
