/*
 * Answers the league's requests on the server: searching opponents, placing defences, beginning
 * and reporting matches, and reading or forgetting what came of them. A match runs through
 * begunMatches: BeginMatch writes a row with the earliest moment at which it can end, and
 * ReportMatch must find and delete such a row before it adds the score and keeps the summary for
 * the defender. BeginMatch also notes the opponent in metPlayers, which LeaveOutLastMet reads when
 * FindOpponents thins out its candidates. Attacks and season results wait in their tables until
 * the player asks to forget them.
 */
#include "rules/league/server/LeagueRequests.h"

#include "services/backend/BackendServer.h"
#include "services/backend/Statistics.h"

DESCRIBE(FindOpponents) { FIELDS(power, count, except, least, shielded); }
DESCRIBE(FindOpponents::Answer) { FIELDS(players); }
DESCRIBE(PlaceDefence) { FIELDS(eventId, powers, ends); }
DESCRIBE(PlaceDefence::Answer) {}
DESCRIBE(ShieldPlayer) { FIELDS(playerId, shielded); }
DESCRIBE(ShieldPlayer::Answer) {}
DESCRIBE(BeginMatch) { FIELDS(opponent, requestId); }
DESCRIBE(BeginMatch::Answer) {}
DESCRIBE(ReportMatch) { FIELDS(defender, summary, score, requestId); }
DESCRIBE(ReportMatch::Answer) { FIELDS(score); }
DESCRIBE(GetAttacks) {}
DESCRIBE(GetAttacks::Attack) { FIELDS(number, summary); }
DESCRIBE(GetAttacks::Answer) { FIELDS(attacks); }
DESCRIBE(ForgetAttacks) { FIELDS(upTo); }
DESCRIBE(ForgetAttacks::Answer) {}
DESCRIBE(GetLeague) {}
DESCRIBE(GetLeague::EndedSeason) { FIELDS(season, place, score); }
DESCRIBE(GetLeague::Answer) { FIELDS(season, end, elo, score, ended); }
DESCRIBE(ForgetSeason) { FIELDS(season); }
DESCRIBE(ForgetSeason::Answer) {}
DESCRIBE(SetElo) { FIELDS(elo); }
DESCRIBE(SetElo::Answer) {}

namespace {
constexpr int BEST_SCORE = 200, MOST_OPPONENTS = 50, HIGHEST_ELO = 1000, STRONGEST = 50'000;
constexpr size_t LONGEST_SUMMARY = 20'000, MOST_EXCEPTIONS = 500, LONGEST_ID = 100, MOST_LEFT_OUT = 3;

const BackendTable defences(
    "CREATE TABLE IF NOT EXISTS defences (player TEXT NOT NULL, event TEXT NOT NULL, time INTEGER NOT NULL, PRIMARY "
    "KEY (player, event))");
// PlaceDefence doesn't name this column when it inserts, so a new defence starts with 0 and is
// unshielded.
const BackendColumn shieldedUntil("defences", "shieldedUntil", "INTEGER NOT NULL DEFAULT 0");
const BackendColumn nextAttack("defences", "nextAttack", "INTEGER NOT NULL DEFAULT 0");
const BackendColumn defencePowers("defences", "powers", "TEXT NOT NULL DEFAULT '[]'");
const BackendColumn defenceEnds("defences", "ends", "INTEGER NOT NULL DEFAULT 0");
const BackendTable begunMatches(
    "CREATE TABLE IF NOT EXISTS begunMatches (player TEXT NOT NULL, opponent TEXT NOT NULL, ends INTEGER NOT NULL)");
const BackendIndex begunByPlayer("CREATE INDEX IF NOT EXISTS begunByPlayer ON begunMatches (player, opponent, ends)");
const BackendTable metPlayers(
    "CREATE TABLE IF NOT EXISTS metPlayers (player TEXT NOT NULL, opponent TEXT NOT NULL, time INTEGER NOT NULL, "
    "PRIMARY KEY (player, opponent))");
// AUTOINCREMENT keeps SQLite from giving out a number again after its row is deleted.
// ForgetAttacks relies on that: a repeated request up to 7 can't remove an attack that came later.
const BackendTable attacks(
    "CREATE TABLE IF NOT EXISTS attacks (number INTEGER PRIMARY KEY AUTOINCREMENT, defender TEXT NOT NULL, summary "
    "TEXT NOT NULL)");
const BackendTable seasonResults(
    "CREATE TABLE IF NOT EXISTS seasonResults (player TEXT NOT NULL, season INTEGER NOT NULL, place INTEGER NOT NULL, "
    "score INTEGER NOT NULL, PRIMARY KEY (player, season))");

const BackendRow<FindOpponents> find([](BackendCall& call, const FindOpponents& request) {
  std::string text =
      "SELECT accounts.player FROM accounts JOIN statistics ON statistics.player = accounts.player WHERE "
      "statistics.name = 'Power' AND season = 0 AND value > 0 AND value >= ? AND accounts.player <> ? AND (kind = "
      "'rival' OR "
      "accounts.player IN (SELECT player FROM defences WHERE shieldedUntil <= ?))";
  // With shielded set the limit is the largest integer, so a running shield shuts nobody out.
  int64_t shieldsEnd = request.shielded ? std::numeric_limits<int64_t>::max() : call.server.Now().ticks;
  std::vector<Database::Value> values{int64_t(request.least), call.playerId, shieldsEnd};
  for (size_t i = 0; i < std::min(request.except.size(), MOST_EXCEPTIONS); ++i) {
    text += " AND accounts.player <> ?";
    values.push_back(request.except[i]);
  }
  // A double, so that SQLite divides with fractions, and at least 1, so that nothing is divided by
  // 0. Nearness is a ratio, not a difference: for power 100, opponents of 80 and 125 both give
  // 1.25 and are equally near, while 150 gives 1.5 and comes later.
  double power = std::max(1, request.power);
  size_t count = size_t(std::clamp(request.count, 0, MOST_OPPONENTS));
  // Three more than asked for are read, because LeaveOutLastMet may strike out up to three; the
  // resize below drops what is left over. The values must follow the order of the question marks,
  // so these four come after the exceptions.
  values.insert(values.end(), {power, power, power, int64_t(count + MOST_LEFT_OUT)});
  std::vector<std::string> ids;
  call.data.Each(text + " ORDER BY CASE WHEN value > ? THEN value / ? ELSE ? / value END LIMIT ?", values,
                 [&](const Database::Row& row) { ids.push_back(row.Text(0)); });
  FindOpponents::Answer answer;
  for (const std::string& id : ids) answer.players.push_back(ReadPlayerProfile(call, id));
  LeaveOutLastMet(call, answer.players);
  answer.players.resize(std::min(answer.players.size(), count));
  return answer;
});

const BackendRow<PlaceDefence> place([](BackendCall& call, const PlaceDefence& request) {
  std::vector<int> powers = request.powers;
  powers.resize(std::min(powers.size(), PlaceDefence::MOST_GLADIATORS));
  for (int& power : powers) power = std::clamp(power, 1, STRONGEST);
  // A defence that exists keeps its time and its shield: the conflict branch writes powers and
  // ends alone, so placing it again neither ends a running shield nor lengthens it.
  call.data.Run(
      "INSERT INTO defences (player, event, time, powers, ends) VALUES (?, ?, ?, ?, ?) ON CONFLICT (player, event) DO "
      "UPDATE SET powers = excluded.powers, ends = excluded.ends",
      {call.playerId, request.eventId.substr(0, LONGEST_ID), call.server.Now().ticks, ToJson(powers),
       request.ends.ticks});
  return PlaceDefence::Answer{};
});

// A shield ends by itself, also when its giver passes over the opponent: that match alone is taken back.
const BackendRow<ShieldPlayer> shield([](BackendCall& call, const ShieldPlayer& request) {
  constexpr double LENGTH = 9.6;  // minutes
  if (request.playerId == call.playerId)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Only an attacker shields his opponent"};
  DateTime now = call.server.Now();
  // A shield that still runs is not lengthened: one set at 12:00:00 lasts until 12:09:36, and a
  // request in between matches no row. The player's defences are shielded together, whatever their
  // event.
  if (request.shielded)
    call.data.Run("UPDATE defences SET shieldedUntil = ? WHERE player = ? AND shieldedUntil <= ?",
                  {(now + TimeSpan::Minutes(LENGTH)).ticks, request.playerId, now.ticks});
  else
    call.data.Run("DELETE FROM begunMatches WHERE player = ? AND opponent = ?", {call.playerId, request.playerId});
  return ShieldPlayer::Answer{};
});

// Nobody fights two matches at once: of several that were begun, one can end after the other.
const BackendRow<BeginMatch> begin([](BackendCall& call, const BeginMatch& request) {
  constexpr double DAYS_KEPT = 14;  // a report may be late
  constexpr double FARTHEST = 60;   // minutes
  DateTime now = call.server.Now();
  int64_t old = (now - TimeSpan::Days(DAYS_KEPT)).ticks;
  call.data.Run("DELETE FROM begunMatches WHERE player = ? AND ends < ?", {call.playerId, old});
  call.data.Run("DELETE FROM metPlayers WHERE player = ? AND time < ?", {call.playerId, old});
  DateTime free = now;
  // max() gives one row even when the player has begun nothing, and free must not fall before now.
  // Matches queue up: one begun at 12:00:00 can end at 12:00:30, and a second begun at 12:00:10
  // not before 12:01:00.
  call.data.Each("SELECT max(ends) FROM begunMatches WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) { free = std::max(now, DateTime(row.Integer(0), DateKind::Utc)); });
  // Of matches begun at one instant, the 121st finds free exactly 60 minutes away and still
  // passes; the 122nd finds 60.5 and is refused.
  if ((free - now).TotalMinutes() > FARTHEST)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Nobody begins so many matches"};
  std::string opponent = request.opponent.substr(0, LONGEST_ID);
  call.data.Run("INSERT INTO begunMatches VALUES (?, ?, ?)",
                {call.playerId, opponent, (free + TimeSpan::Seconds(BeginMatch::SHORTEST)).ticks});
  call.data.Run("INSERT OR REPLACE INTO metPlayers VALUES (?, ?, ?)", {call.playerId, opponent, now.ticks});
  return BeginMatch::Answer{};
});

// Throws unless the caller has begun a match with this opponent and its time is up. The row is
// used up, so one begun match carries one report.
void EndMatch(BackendCall& call, const std::string& opponent) {
  std::optional<int64_t> match, ends;
  // Each row overwrites the one before, so with the latest end first, the match that can end
  // earliest remains. Of two against one opponent, ending at 12:00:30 and 12:01:00, a report takes
  // the first and leaves the second.
  call.data.Each("SELECT rowid, ends FROM begunMatches WHERE player = ? AND opponent = ? ORDER BY ends DESC",
                 {call.playerId, opponent}, [&](const Database::Row& row) {
                   match = row.Integer(0);
                   ends = row.Integer(1);
                 });
  if (!match) throw BackendFailure{BackendErrorCode::InvalidRequest, "Nobody has begun that match"};
  if (call.server.Now().ticks < *ends)
    throw BackendFailure{BackendErrorCode::FunctionFailed, "That match can't be over yet"};
  call.data.Run("DELETE FROM begunMatches WHERE rowid = ?", {*match});
}

const BackendRow<ReportMatch> report([](BackendCall& call, const ReportMatch& request) {
  // Checked before EndMatch, so that a malformed report doesn't use up the begun match.
  if (request.score < 0 || request.score > BEST_SCORE || request.summary.size() > LONGEST_SUMMARY)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "No match ends like that"};
  EndMatch(call, request.defender);
  Statistics numbers(call.data, call.server.Now());
  numbers.Add(call.playerId, LEAGUE_SCORES, request.score);
  // The SELECT yields a row only for an account of kind 'player': a rival who defends gets no
  // summary stored, though the score is counted.
  call.data.Run(
      "INSERT INTO attacks (defender, summary) SELECT player, ? FROM accounts WHERE player = ? AND kind = 'player'",
      {request.summary, request.defender});
  return ReportMatch::Answer{int(numbers.Get(call.playerId, LEAGUE_SCORES))};
});

const BackendRow<GetAttacks> getAttacks([](BackendCall& call, const GetAttacks&) {
  GetAttacks::Answer answer;
  call.data.Each("SELECT number, summary FROM attacks WHERE defender = ? ORDER BY number", {call.playerId},
                 [&](const Database::Row& row) {
                   answer.attacks.push_back({row.Integer(0), row.Text(1)});
                 });
  return answer;
});
const BackendRow<ForgetAttacks> forgetAttacks([](BackendCall& call, const ForgetAttacks& request) {
  call.data.Run("DELETE FROM attacks WHERE defender = ? AND number <= ?", {call.playerId, request.upTo});
  return ForgetAttacks::Answer{};
});

const BackendRow<GetLeague> getLeague([](BackendCall& call, const GetLeague&) {
  Statistics numbers(call.data, call.server.Now());
  numbers.Add(call.playerId, LEAGUE_SCORES, 0);  // who looks while a season begins stands in it at once
  Statistics::Season season = Statistics::SeasonOf(LEAGUE_SCORES, call.server.Now());
  GetLeague::Answer answer{int(season.number), season.end, int(numbers.Get(call.playerId, "Elo")),
                           int(numbers.Get(call.playerId, LEAGUE_SCORES)), std::nullopt};
  // The newest comes first and each row overwrites the last, so the oldest result remains. With
  // results for seasons 4 and 5 the player is told of 4, and of 5 once ForgetSeason has removed 4.
  call.data.Each("SELECT season, place, score FROM seasonResults WHERE player = ? ORDER BY season DESC",
                 {call.playerId}, [&](const Database::Row& row) {
                   answer.ended = {int(row.Integer(0)), int(row.Integer(1)), int(row.Integer(2))};
                 });
  return answer;
});
const BackendRow<ForgetSeason> forgetSeason([](BackendCall& call, const ForgetSeason& request) {
  call.data.Run("DELETE FROM seasonResults WHERE player = ? AND season <= ?", {call.playerId, int64_t(request.season)});
  return ForgetSeason::Answer{};
});
const BackendRow<SetElo> setElo([](BackendCall& call, const SetElo& request) {
  Statistics(call.data, call.server.Now())
      .Set(call.playerId, "Elo", std::clamp(request.elo, -HIGHEST_ELO, HIGHEST_ELO));
  return SetElo::Answer{};
});
}  // namespace

void LeaveOutLastMet(BackendCall& call, std::vector<PlayerProfile>& players) {
  size_t leftOut = 0;
  call.data.Each("SELECT opponent FROM metPlayers WHERE player = ? ORDER BY time DESC", {call.playerId},
                 [&](const Database::Row& row) {
                   // Goes backwards from the player met last. Those who aren't among the
                   // candidates don't count towards the three, and the last candidate stays even
                   // if he was met just now: of A and B, both met and B more recently, B goes and
                   // A remains.
                   if (players.size() > 1 && leftOut < MOST_LEFT_OUT)
                     leftOut += std::erase_if(players, [&](auto& player) { return player.playerId == row.Text(0); });
                 });
}
