/*
 * Supplies the numbers of wars and the table of places. The game's own numbers come from the
 * assets; Take lays the server's over a fresh copy of them and publishes the result through one
 * atomic pointer, which Get reads. Published sets are never freed or altered, so a reference from
 * Get stays good after a later Take.
 */
#include "rules/clan_wars/ClanWarsConfig.h"

#include <atomic>
#include <deque>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"

DESCRIBE(ClanWarsRemoteProperties) {
  FIELDS(EndClanWarCooldownHours, NextAttackArena, minAttackCount, maxPointsPerArena, attackCooldownMins);
  FIELDS(attackCooldownLoss, arenaDeadzoneDefault, maxReward1, maxReward2, maxReward3, maxXpPerPlayer);
  FIELDS(maxFamePerPlayer, warCooldownHours, warDurationDays, xpForWin, fameForWin, xpForDraw, fameForDraw, xpForLoss);
  FIELDS(fameForLoss, xpCap, clanWarsOrderCooldown, participantNextAttack, clanWarsHeartBeatTime, ClanWarsPowerDiff);
  FIELDS(clanWarsCalculateWarResultCooldown);
  FIELDS(clanWarDurationInHours, clanWarPreviewDurationInHours, maxNumberOfOrders, maxNormalDifficulty);
  FIELDS(maxHardDifficulty, victoryBonus, rewardWhenDraw, rewardWhenLoss, mostAttacksAt, leaderLeavesOut, coolingRate);
}
DESCRIBE(ClanWarPoint) {
  FIELDS(index, arenaName, trapPreset, multiplier, difficulty, deadzone, isBase, scoreClamp, neighbours, mirror);
  FIELDS(reward, fighterClassRestrictions, clanFameReward);
}

// 12 members give TIER3; counts outside 6 to 20 end in TIER1.
ClanTier GetClanTier(int members) {
  if (members >= 16 && members <= 20) return ClanTier::TIER4;
  if (members >= 11 && members <= 15) return ClanTier::TIER3;
  if (members >= 6 && members <= 10) return ClanTier::TIER2;
  return ClanTier::TIER1;
}

namespace {
ClanWarsRemoteProperties ReadOwn() {
  auto rows = Assets::LoadTable<ClanWarsRemoteProperties>("Balance/ClanWars");
  return rows.empty() ? ClanWarsRemoteProperties{} : rows.front();
}
std::atomic<const ClanWarsRemoteProperties*>& Current() {
  // Must stand before the pointer that is set to its address.
  static const ClanWarsRemoteProperties own = ReadOwn();
  static std::atomic<const ClanWarsRemoteProperties*> current = &own;
  return current;
}
}  // namespace

const ClanWarsRemoteProperties& ClanWarsRemoteProperties::Get() { return *Current(); }

void ClanWarsRemoteProperties::Take(const std::map<std::string, std::string>& titleData) {
  auto written = titleData.find(KEY);
  if (written == titleData.end()) return;
  // Starts from the game's own numbers, not the current ones, so a field that the staff drops
  // returns to its own value. The strict copy serves the warning alone.
  ClanWarsRemoteProperties numbers = ReadOwn(), strict;
  std::string fault;
  if (!FromJson(written->second, numbers, &fault))
    return Log::Error("[ERROR] The server's {0} can't be read: {1}", KEY, fault);
  if (!FromJson(written->second, TypeOf<ClanWarsRemoteProperties>(), &strict, &fault, JsonSource::People))
    Log::Warning("[WARNING] Not everything in the server's {0} means something: {1}", KEY, fault);
  // Equal numbers add no further set to the deque, which never shrinks.
  if (ToJson(numbers) == ToJson(Get())) return;
  static std::deque<ClanWarsRemoteProperties> all;  // the server may still count by earlier ones, on its own thread
  // A deque leaves its elements in place when it grows at the end; a vector would move them away
  // from under earlier readers.
  Current() = &all.emplace_back(std::move(numbers));
}

const std::vector<ClanWarPoint>& ClanWarPoint::All() {
  static const auto points = Assets::LoadTable<ClanWarPoint>("Balance/ClanWarPoints");
  return points;
}
