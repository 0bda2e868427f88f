#pragma once
#include "data/social/OnlineMessageRecoveryData.h"

// Games as they were, which the server keeps so that a broken or wrongly changed one can be put back.

// The caller's own, every few hours.
struct KeepSnapshot {
  OnlineMessageRecoveryData snapshot;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(KeepSnapshot)
};

// The staff's: those of any player, the latest first, and one more before his game is changed.
struct GetRecoveryData {
  std::string playerId;
  struct Answer {
    std::vector<OnlineMessageRecoveryData> snapshots;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetRecoveryData)
};
struct KeepPlayerSnapshot {
  std::string playerId;
  OnlineMessageRecoveryData snapshot;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(KeepPlayerSnapshot)
};
