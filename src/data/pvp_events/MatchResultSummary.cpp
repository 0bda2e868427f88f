/*
 * Builds the short record of a fight, either from a match just played or from a flat record of
 * named values, and answers questions about it for the current user. Both ways fill the same two
 * sides, attacker and defender. From a match, the figures of a side are worked out from its
 * fighters; from a record, they are read as they stand. Winner and avenger are kept as player ids
 * and compared with CurrentGame.
 */
#include "data/pvp_events/MatchResultSummary.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"

namespace {
// Name, fame and the like come from the side itself, while power, level and health are worked out
// from the fighters that took part.
MatchResultSummary::UserDetails DetailsOf(const MatchPlayerInfo& side, const MatchResult::FighterResults& fighters) {
  MatchResultSummary::UserDetails details;
  details.playerId = side.id;
  details.name = side.name;
  details.cityLevel = side.cityLevel;
  details.fame = side.fame;
  details.playerPower = side.bestThreeFightersPowerSum;
  // Leaves the computed figures at their defaults and keeps the divisions below from dividing by
  // zero.
  if (fighters.empty()) return details;
  float count = float(fighters.size()), levels = 0;
  for (auto& [id, fighter] : fighters) {
    // Adding each share gives the mean: two fighters with health 1.0 and 0.5 add 0.5 and 0.25,
    // which makes 0.75.
    details.remainingLifePercentage += fighter.normalizedHealth / count;
    details.totalPower += fighter.power;
    levels += float(fighter.level);
  }
  details.combatPowerMean = RoundToEven(details.totalPower / count);
  // The mean level is cut and not rounded: levels 7 and 8 give 7.5 and so 7.
  details.metalevel = int(levels / count);
  return details;
}

// That backend wrote most numbers as texts.
template <class T>
bool Read(const OrderedMap<std::string, AnyJson>& record, const std::string& key, T& value) {
  // A missing key gives false and leaves the value untouched, so the caller's default stands.
  auto found = record.find(key);
  return found != record.end() && FromJson(found->second.text, TypeOf<T>(), &value, nullptr, JsonSource::People);
}
}  // namespace

DESCRIBE(MatchResultSummary::UserDetails) {
  type.Name("MatchResultSummary.UserDetails");
  FIELDS(playerId, name, cityLevel, metalevel, fame, totalPower, playerPower, combatPowerMean, remainingLifePercentage,
         gameDataUploadId);
}

DESCRIBE(MatchResultSummary) {
  FIELDS(attacker, defender, matchDate, attackerFameDiff, rewardClaimed, revengeTaken, revengeSuccesful, winnerId,
         uploadId, eventId, gameVersion, compatibilityVersion, matchSnapshotId, difficulty);
}

// The snapshot and both of its player infos must be set, as they are dereferenced unchecked. Only
// the winner may be null, and then winnerId keeps its default.
MatchResultSummary MatchResultSummary::CreateInstance(const MatchResult& match, const std::string& eventName) {
  const MatchSnapshot& snapshot = *match.matchSnapshot;
  MatchResultSummary summary;
  summary.attacker = DetailsOf(*snapshot.playerInfo, match.GetAttackerFighterResults(0));
  summary.defender = DetailsOf(*snapshot.enemyInfo, match.GetDefenderFighterResults(0));
  if (match.winner) summary.winnerId = match.winner->id;
  summary.matchDate = snapshot.date.ToUtc();
  // In a revenge fight the attacker is the one who takes revenge.
  if (snapshot.IsRevenge()) summary.revengeTaken = summary.attacker.playerId;
  summary.eventId = eventName;
  summary.gameVersion = snapshot.gameVersion;
  summary.compatibilityVersion = snapshot.compatibilityVersion;
  summary.matchSnapshotId = snapshot.id;
  summary.difficulty = snapshot.difficulty;
  // The fame change is the attacker's: the winner's total if he won, otherwise the loser's.
  summary.attackerFameDiff = match.IsWinner(snapshot.playerInfo->id) ? match.totalWinnerFame : match.totalLoserFame;
  return summary;
}

MatchResultSummary MatchResultSummary::CreateInstance(const OrderedMap<std::string, AnyJson>& record) {
  MatchResultSummary summary;
  for (auto [side, details] : {std::pair{"attacker", &summary.attacker}, {"defender", &summary.defender}}) {
    // Keys are the side followed by the field, such as "attackerId" or "defenderFame". The side is
    // turned into a std::string because two plain character pointers cannot be added.
    auto read = [&record, side = std::string(side)](const char* key, auto& value) { Read(record, side + key, value); };
    read("Id", details->playerId);
    read("Name", details->name);
    read("CityLevel", details->cityLevel);
    read("Metalevel", details->metalevel);
    read("Fame", details->fame);
    read("TotalPower", details->totalPower);
    read("PlayerPower", details->playerPower);
    read("CombatPowerMean", details->combatPowerMean);
    read("RemainingLifePercentage", details->remainingLifePercentage);
    read("GameDataUploadId", details->gameDataUploadId);
  }
  int64_t milliseconds = 0;
  // Read as a number first; whatever is not 0 counts as claimed.
  int rewardClaimed = 0;
  Read(record, "matchDate", milliseconds);
  Read(record, "rewardClaimed", rewardClaimed);
  // The date comes in milliseconds since the Unix epoch. 1700000000123 splits into 1700000000
  // whole seconds and 123 milliseconds, which are scaled to TimeSpan's own unit. Without a date in
  // the record the result is the epoch itself.
  summary.matchDate =
      DateTime::FromUnix(milliseconds / 1000) + TimeSpan{milliseconds % 1000 * (TimeSpan::PER_SECOND / 1000)};
  summary.rewardClaimed = rewardClaimed != 0;
  Read(record, "matchSnapshotId", summary.matchSnapshotId);
  Read(record, "eventId", summary.eventId);
  Read(record, "revengeTaken", summary.revengeTaken);
  Read(record, "uploadId", summary.uploadId);
  Read(record, "winnerId", summary.winnerId);
  Read(record, "gameVersion", summary.gameVersion);
  Read(record, "compatibilityVersion", summary.compatibilityVersion);
  Read(record, "attackerFameDiff", summary.attackerFameDiff);
  // A record without a readable difficulty is still used, as a NORMAL one. The error is logged
  // here, after the ids and the date are filled, because GetId is made of them.
  if (!Read(record, "matchDifficulty", summary.difficulty)) {
    summary.difficulty = MatchDifficulties::NORMAL;
    Log::Error("[ERROR] Match result: {0} sumary doesn't have the field matchDifficulty", summary.GetId());
  }
  return summary;
}

std::string MatchResultSummary::GetId() const {
  // The date goes in to the second only, so milliseconds do not tell two fights apart. Changing
  // the format changes the ids of existing summaries.
  return attacker.playerId + "_" + defender.playerId + "_" + matchDate.Format("dd/MM/yyyy HH:mm:ss");
}

bool MatchResultSummary::IAmTheWinner() const { return winnerId == CurrentGame::UserId(); }

bool MatchResultSummary::IAmTheAvenger() const { return IsAvenged() && revengeTaken == CurrentGame::UserId(); }

// A lost revenge is recorded as taken too; only revengeSuccesful tells the outcome.
void MatchResultSummary::SetAsAvenged(const std::string& attackerId, bool attackerWon) {
  revengeTaken = attackerId;
  revengeSuccesful = attackerWon;
}

bool MatchResultSummary::IsCompatibleWithCurrentVersion() const {
  // Versions must be equal: a summary from a newer version is as incompatible as one from an
  // older.
  return compatibilityVersion == CurrentGame::compatibilityVersion;
}
