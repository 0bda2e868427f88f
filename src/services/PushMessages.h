#pragma once
#include "engine/base/event.h"
#include "services/Reply.h"

struct PushMessage {
  std::string sender;
  std::string title, body;  // when it carries something to show
  std::map<std::string, std::string> data;
};

// Messages that others send to this device.
class PushMessages {
 public:
  virtual ~PushMessages() = default;
  virtual void Start(Reply<bool> available) = 0;  // a token follows through the event
  virtual void AskPermission(Reply<bool> allowed) = 0;

  Event<const std::string&> onToken;
  Event<const PushMessage&> onMessage;
};
