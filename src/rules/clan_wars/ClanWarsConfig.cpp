#include "rules/clan_wars/ClanWarsConfig.h"

#include "engine/files/assets.h"

DESCRIBE(ClanWarsRemoteProperties) {
  FIELDS(clanWarDurationInHours, clanWarPreviewDurationInHours, warCooldownHours);
  FIELDS(attackCooldownMins, participantNextAttack, clanWarsOrderCooldown, maxNumberOfOrders, maxNormalDifficulty);
  FIELDS(clanWarsPowerDiff, maxHardDifficulty, maxRewards, maxXpPerPlayer, maxFamePerPlayer, xpForWin, xpForDraw,
         xpForLoss, fameForWin);
  FIELDS(rewardWhenDraw, rewardWhenLoss, mostAttacksAt, leaderLeavesOut, coolingRate);
}
DESCRIBE(ClanWarPoint) {
  FIELDS(index, arenaName, trapPreset, multiplier, difficulty, deadzone, isBase, scoreClamp, neighbours, mirror);
  FIELDS(reward, fighterClassRestrictions, clanFameReward);
}

ClanTier GetClanTier(int members) {
  if (members >= 16 && members <= 20) return ClanTier::TIER4;
  if (members >= 11 && members <= 15) return ClanTier::TIER3;
  if (members >= 6 && members <= 10) return ClanTier::TIER2;
  return ClanTier::TIER1;
}

const ClanWarsRemoteProperties& ClanWarsRemoteProperties::Get() {
  static const ClanWarsRemoteProperties numbers = [] {
    auto rows = Assets::LoadTable<ClanWarsRemoteProperties>("Balance/ClanWars");
    ClanWarsRemoteProperties read = rows.empty() ? ClanWarsRemoteProperties{} : rows.front();
    read.maxRewards.resize(3);
    return read;
  }();
  return numbers;
}

const std::vector<ClanWarPoint>& ClanWarPoint::All() {
  static const auto points = Assets::LoadTable<ClanWarPoint>("Balance/ClanWarPoints");
  return points;
}
