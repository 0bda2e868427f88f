#pragma once
#include "data/social/OnlineMessage.h"
#include "engine/files/database.h"

// What the server has to tell the caller now.
struct GetOnlineMessages {
  struct Answer {
    std::vector<OnlineMessage> messages;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetOnlineMessages)
};

// The caller acts on a message: a present is his from then on. Asked again by him it says so again, so that a game that
// was killed in between can still give what it promised.
struct ConsumeMessage {
  std::string messageId;
  struct Answer {
    OnlineMessage message;
    DESCRIBED(Answer)
  };
  DESCRIBED(ConsumeMessage)
};

// The caller wants to see that message no more.
struct DiscardMessage {
  std::string messageId;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(DiscardMessage)
};

// For the server's other rooms: a message to one player, or to everybody without one.
namespace ServerMessages {
void Send(Database& data, const std::string& player, const OnlineMessage& message);
}
