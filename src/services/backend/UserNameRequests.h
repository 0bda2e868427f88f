#pragma once
#include "services/backend/PlayerRequests.h"

// Accounts for whoever signs in with a name and a password. The server keeps no password, only what it can be checked
// with.

// Nobody is signed in by it.
struct RegisterUser {
  static constexpr bool BEFORE_CITY = true;
  std::string userName, password;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(RegisterUser)
};

// Does not tell a wrong password from a name that nobody has.
struct LoginWithUserName {
  static constexpr bool BEFORE_CITY = true;
  std::string userName, password, visit;
  using Answer = LoginWithCustomID::Answer;
  DESCRIBED(LoginWithUserName)
};
