#pragma once
#include "engine/base/event.h"

// Where more hard coins are to be had. The shop listens.
class HardCoinStore {
 public:
  static Event<const std::string&> OnAsked;  // what they are for
  // Without a shop the player is told that there is none.
  static void Open(const std::string& context);
};
