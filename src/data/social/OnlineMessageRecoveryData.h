#pragma once
#include "engine/base/type.h"

struct GameData;
struct UserInfo;

// A player's game at some moment, short enough for a message, with figures that tell one from the other. Its names are
// those that travel.
struct OnlineMessageRecoveryData {
  std::string d;   // the game, as CompactSave writes it
  int l = 0;       // the headquarters' level
  int f = 0;       // fame
  int a = 0;       // prestige
  int b = 0;       // power
  int c = 0;       // stars of the campaign
  int e = 0;       // the city's level; below 0: a game that begins anew
  int64_t t = 0;   // when, in milliseconds since 1970
  std::string id;  // whose
  std::vector<std::string> changeLog;
  bool wasSent = false;

  static OnlineMessageRecoveryData Of(const GameData& game, const UserInfo& user);  // without the game itself
  bool IsReset() const { return d.empty() && e < 0; }
  bool CanBeSent() const { return !d.empty() || IsReset(); }
  bool HasChanges() const { return !changeLog.empty(); }
  std::string ToString() const;
  DESCRIBED(OnlineMessageRecoveryData)
};
