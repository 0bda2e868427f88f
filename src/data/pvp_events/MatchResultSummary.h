#pragma once
#include "data/enums/MatchDifficulties.h"
#include "engine/base/date.h"
#include "engine/files/json.h"

struct MatchResult;

// What remains of one finished match against another player.
struct MatchResultSummary {
  struct UserDetails {
    std::string playerId;
    std::string name;
    int cityLevel = 0;
    int metalevel = 0;  // mean of the side's fighters
    int fame = 0;
    int totalPower = 0;  // of the fighters in the first round
    int playerPower = 0;
    int combatPowerMean = 0;
    float remainingLifePercentage = 0;  // 0 to 1
    std::string gameDataUploadId;       // with which the player can be fought again

    bool DataIsValidForRevenge() const { return !gameDataUploadId.empty(); }
    DESCRIBED(UserDetails)
  };

  UserDetails attacker;
  UserDetails defender;
  DateTime matchDate;  // UTC
  int attackerFameDiff = 0;
  bool rewardClaimed = false;
  std::string revengeTaken;  // by whom; "null" is nobody too
  bool revengeSuccesful = false;
  std::string winnerId;
  std::string uploadId;
  std::string eventId;
  std::string gameVersion;
  int compatibilityVersion = 0;
  std::string matchSnapshotId;
  MatchDifficulties difficulty = MatchDifficulties::NONE;

  static MatchResultSummary CreateInstance(const MatchResult& match, const std::string& eventName);
  // From a record of the earlier backend.
  static MatchResultSummary CreateInstance(const OrderedMap<std::string, AnyJson>& record);

  std::string GetId() const;  // the same for the same match everywhere
  bool IAmTheWinner() const;
  bool IsAvenged() const { return !revengeTaken.empty() && revengeTaken != "null"; }
  bool IAmTheAvenger() const;
  void SetAsAvenged(const std::string& attackerId, bool attackerWon);
  const UserDetails& GetWinner() const { return attacker.playerId == winnerId ? attacker : defender; }
  const UserDetails& GetLoser() const { return attacker.playerId == winnerId ? defender : attacker; }
  bool IsCompatibleWithCurrentVersion() const;
  DESCRIBED(MatchResultSummary)
};
