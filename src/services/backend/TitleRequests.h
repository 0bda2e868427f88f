#pragma once
#include "engine/base/date.h"

// What the server tells every player alike.

struct GetServerTime {
  static constexpr bool BEFORE_CITY = true;
  struct Answer {
    DateTime time;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetServerTime)
};

// The game's configuration from outside, as named texts. Those that the server was never given come from
// assets/backend/title/, one file a key; keys that nobody knows are missing from the answer.
struct GetTitleData {
  static constexpr bool BEFORE_CITY = true;
  std::vector<std::string> keys;
  struct Answer {
    std::map<std::string, std::string> data;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetTitleData)
};

// For staff tools and tests.
struct SetTitleData {
  std::string key;
  std::string value;  // none: back to the game's own
  // What it may be by now, for all that the sender knows: whoever has changed it meanwhile is not written over.
  std::vector<std::string> known;
  std::string versionKey;  // under which devices learn that it is another one; none: they ask for it at each start
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(SetTitleData)
};
