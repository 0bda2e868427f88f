#pragma once
#include "data/social/OnlineMessage.h"

// The staff writes to the players that the message names, to a clan, to those whose profile fits a query such as
// "lvl>=5 country=ES", or to everybody when it says so itself. Nothing is sent when one of them does not exist.
struct SendOnlineMessage {
  OnlineMessage message;
  std::string requestId;  // the same again is sent once
  struct Answer {
    int players = 0;  // 0: everybody
    DESCRIBED(Answer)
  };
  DESCRIBED(SendOnlineMessage)
};
