#pragma once
#include "engine/base/date.h"

class Database;

// Accounts and what the server keeps for each player.

// What the staff has decided about a player. He can read it and not change it.
struct PlayerStanding {
  bool maintenance = false;  // somebody works on his city
  bool takeOnline = false;   // the city that the server keeps replaces the one on his device
  std::string ban;           // a BanInfo as JSON; none: he may play
  bool quarantine = false;   // he has cheated: in rankings he meets only his like, and others don't see him
  static PlayerStanding Read(Database& data, const std::string& player);
  DESCRIBED(PlayerStanding)
};

// Signs in with an id of the device's own. Unknown ids get an account when asked for.
struct LoginWithCustomID {
  static constexpr bool BEFORE_CITY = true;
  std::string customId;
  bool createAccount = true;
  std::string visit;  // the same when he tries again because no answer came: that is no further login
  struct Answer {
    std::string playerId;
    std::string userName;
    bool newlyCreated = false;
    DateTime created, lastLogin;  // the login before this one
    int64_t session = 0;          // the number of this one,
    DateTime time;                // and when it was, by the server's clock
    PlayerStanding standing;
    std::map<std::string, std::string> userData;
    DESCRIBED(Answer)
  };
  DESCRIBED(LoginWithCustomID)
};

// Signs in with an account that the player has elsewhere (SignIn.h). It must be linked already.
struct LoginWithAccount {
  static constexpr bool BEFORE_CITY = true;
  std::string token;
  std::string visit;
  using Answer = LoginWithCustomID::Answer;
  DESCRIBED(LoginWithAccount)
};

// From now on the account leads to the caller, unless it leads to somebody already.
struct LinkAccount {
  std::string token;
  struct Answer {
    std::string playerId;  // to whom it leads
    DESCRIBED(Answer)
  };
  DESCRIBED(LinkAccount)
};

// The account leads nowhere any more, nor does any device's id that stood in for it (it ends with the player's).
struct UnlinkAccount {
  std::string accountId;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(UnlinkAccount)
};

// From now on this id leads to the caller as well. Whoever knows it is this player, so it holds a secret.
struct LinkCustomID {
  static constexpr bool BEFORE_CITY = true;
  std::string customId;
  bool forceLink = false;  // also where it leads to somebody else
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(LinkCustomID)
};

// Named texts of one player, such as the profile "UserInfo" and the save "NGD".
struct GetUserData {
  static constexpr bool BEFORE_CITY = true;
  std::string playerId;           // none: the caller's own
  std::vector<std::string> keys;  // none: all
  struct Answer {
    std::map<std::string, std::string> data;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetUserData)
};

struct UpdateUserData {
  static constexpr size_t MOST_BYTES = 64 << 20;
  std::map<std::string, std::string> data;
  std::vector<std::string> removed;
  int64_t session = 0;  // refused where the player has signed in anew since, maybe on another device; 0: never
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(UpdateUserData)
};

// The city on the player's device is the server's by now.
struct OnlineCityTaken {
  static constexpr bool BEFORE_CITY = true;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(OnlineCityTaken)
};

struct WritePlayerEvent {
  static constexpr bool BEFORE_CITY = true;
  std::string name;
  std::map<std::string, std::string> body;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(WritePlayerEvent)
};
