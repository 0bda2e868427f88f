#include "data/pvp_events/MatchResultSummary.h"

#include "data/player/CurrentGame.h"

DESCRIBE(MatchResultSummary::UserDetails) {
  type.Name("MatchResultSummary.UserDetails");
  FIELDS(playerId, name, cityLevel, metalevel, fame, totalPower, playerPower, combatPowerMean, remainingLifePercentage,
         gameDataUploadId);
}

DESCRIBE(MatchResultSummary) {
  FIELDS(attacker, defender, matchDate, attackerFameDiff, rewardClaimed, revengeTaken, revengeSuccesful, winnerId,
         uploadId, eventId, gameVersion, compatibilityVersion, matchSnapshotId, difficulty);
}

std::string MatchResultSummary::GetId() const {
  return attacker.playerId + "_" + defender.playerId + "_" + matchDate.Format("dd/MM/yyyy HH:mm:ss");
}

bool MatchResultSummary::IAmTheWinner() const { return winnerId == CurrentGame::UserId(); }

bool MatchResultSummary::IAmTheAvenger() const { return IsAvenged() && revengeTaken == CurrentGame::UserId(); }

void MatchResultSummary::SetAsAvenged(const std::string& attackerId, bool attackerWon) {
  revengeTaken = attackerId;
  revengeSuccesful = attackerWon;
}

bool MatchResultSummary::IsCompatibleWithCurrentVersion() const {
  return compatibilityVersion == CurrentGame::compatibilityVersion;
}
