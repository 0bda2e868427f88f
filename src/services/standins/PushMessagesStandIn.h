/*
 * Both requests are answered through the queue, and a successful start also hands out the token.
 */
#pragma once
#include "services/PushMessages.h"
#include "services/standins/StandIn.h"

// Gives this device a token; messages are sent by raising onMessage.
class PushMessagesStandIn final : public PushMessages, public StandIn {
 public:
  using StandIn::StandIn;
  void Start(Reply<bool> available) override {
    WriteDown("Start");
    Answer([this, available](bool works) {
      available(works);
      // The caller hears that messages are available before the token is raised.
      if (works) onToken.Raise(token);
    });
  }
  void AskPermission(Reply<bool> allowed) override {
    WriteDown("AskPermission");
    Answer([allowed](bool works) { allowed(works); });
  }

  std::string token = "this-machine";
};
