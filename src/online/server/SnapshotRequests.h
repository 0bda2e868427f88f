#pragma once
#include "data/social/OnlineMessageRecoveryData.h"

class Database;
struct BackendCall;

// Games as they were, which the server keeps so that a broken or wrongly changed one can be put back.

// The caller's own, every few hours.
struct KeepSnapshot {
  static constexpr bool BEFORE_CITY = true;
  static constexpr size_t MOST_BYTES = 5 << 20;
  OnlineMessageRecoveryData snapshot;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(KeepSnapshot)
};

// The staff's: those of any player, the latest first.
struct GetRecoveryData {
  std::string playerId;
  struct Answer {
    std::vector<OnlineMessageRecoveryData> snapshots;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetRecoveryData)
};

// The staff's: no snapshot of the player is kept any longer. His city stays.
struct PurgeUploadedFiles {
  std::string playerId;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(PurgeUploadedFiles)
};

// For the server, which has sent the player this one in a letter.
void MarkSnapshotSent(Database& data, const std::string& player, const OnlineMessageRecoveryData& snapshot);

// Plugged in by the clans and their wars: a city has moved from the first player, who is locked, to the second.
using MoveMember = void (*)(BackendCall&, const std::string& from, const std::string& to);
inline constinit MoveMember MoveClanMember = nullptr, MoveWarrior = nullptr;

// The staff gives a player another city once he is signed in again. All of it happens or nothing: his game as it was is
// kept as a snapshot, and when he has played since it was read, his own stays.
struct ReplaceCity {
  std::string playerId;
  std::map<std::string, std::string> data;  // his named texts, as in UpdateUserData
  std::vector<std::string> profiles;        // he still has one of these: read with his city, or sent since, unanswered
  OnlineMessageRecoveryData before;         // none: it could not be read
  bool letsHimIn = false;                   // nobody works on it any longer
  std::string movedFrom;                    // a locked player whose city it was: nobody meets him any more
  std::string requestId;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(ReplaceCity)
};
