#pragma once
#include "engine/base/date.h"
#include "services/SignIn.h"

struct BanInfo;
struct UserInfo;

// What came of the last sign-in.
struct AuthenticateRequest {
  bool LoginFinished = false;
  bool LoginSucceded = false;
  bool NewUser = false;         // the server keeps no city of this player yet
  bool UserSwitched = false;    // the city on the device belongs to somebody else
  bool ForceDataCheck = false;  // the staff wants the online city to replace the one on the device
  bool Maintenance = false;
  bool Banned = false;
  bool Quarantined = false;           // he has cheated
  std::shared_ptr<BanInfo> banInfo;   // of whoever is banned
  std::optional<SignInKind> account;  // that the player has elsewhere and was signed in by; none: by the device
  std::string UserID;
  DateTime created;                        // the account, by the server's clock
  DateTime lastLogin;                      // before this one; unset for new players
  std::shared_ptr<UserInfo> savedProfile;  // as last uploaded; none for new players, or when it can't be read
  std::string uploader;                    // of that (Uploader.h); empty: it came from an older version of the game
};
