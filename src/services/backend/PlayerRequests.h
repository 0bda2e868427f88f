#pragma once
#include "engine/base/date.h"

// Accounts and what the server keeps for each player.

// Signs in with an id of the device's own. Unknown ids get an account when asked for.
struct LoginWithCustomID {
  std::string customId;
  bool createAccount = true;
  struct Answer {
    std::string playerId;
    std::string userName;
    bool newlyCreated = false;
    DateTime created, lastLogin;  // the login before this one
    std::map<std::string, std::string> userData;
    DESCRIBED(Answer)
  };
  DESCRIBED(LoginWithCustomID)
};

// Named texts of one player, such as the profile "UserInfo", the save "NGD" and the ban record "BanInfo".
struct GetUserData {
  std::string playerId;           // none: the caller's own
  std::vector<std::string> keys;  // none: all
  struct Answer {
    std::map<std::string, std::string> data;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetUserData)
};

struct UpdateUserData {
  std::map<std::string, std::string> data;
  std::vector<std::string> removed;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(UpdateUserData)
};

struct WritePlayerEvent {
  std::string name;
  std::map<std::string, std::string> body;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(WritePlayerEvent)
};
