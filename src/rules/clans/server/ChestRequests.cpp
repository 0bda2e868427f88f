/*
 * Keeps the clan's weekly chest challenge: finds or begins the running one, takes in the players'
 * scores and builds the ranking. Scores of players are stored, while those of members whom the
 * server plays are computed from their seed and the time passed, each time somebody looks. Both
 * meet in Describe, where a stored score goes before a computed one. KeepPointsOf turns a computed
 * score into a stored one, so that it outlasts the membership.
 */
#include "rules/clans/server/ChestRequests.h"

#include <set>

#include "engine/base/random.h"
#include "rules/clans/server/ClanBook.h"
#include "rules/clans/server/ClanChests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/Rivals.h"

DESCRIBE(ClanChestChallengeLeaderBoardEntry) { FIELDS(m_position, m_playerName, m_score, m_userID); }
DESCRIBE(ClanChestChallenge) { FIELDS(m_id, m_leaderBoard, m_endDate, m_members, m_goals); }
DESCRIBE(GetClanChestChallengeData) { FIELDS(takenPartIn); }
DESCRIBE(GetClanChestChallengeData::Answer) { FIELDS(running, ended, hasLeft); }
DESCRIBE(PostClanChestLeaderBoard) { FIELDS(challengeId, score); }
DESCRIBE(PostClanChestLeaderBoard::Answer) {}

int ClanChestChallenge::GetChallengeScore() const {
  int sum = 0;
  for (auto& entry : m_leaderBoard) sum += entry.m_score;
  return sum;
}
// Somebody who is not on the board has 0, the same as one who won nothing.
int ClanChestChallenge::GetUserScore(const std::string& userId) const {
  for (auto& entry : m_leaderBoard)
    if (entry.m_userID == userId) return entry.m_score;
  return 0;
}

namespace {
constexpr int MOST_SCORE = 20'000;          // that one player can win in a week
constexpr double SCORE_A_DAY = 1490.0 / 7;  // of an average member
const DateTime FIRST_MONDAY(2026, 1, 5);
const TimeSpan WEEK = TimeSpan::Days(7);

const BackendTable chests(
    "CREATE TABLE IF NOT EXISTS clanChests (id TEXT PRIMARY KEY, clan TEXT NOT NULL, week INTEGER NOT NULL, "
    "members INTEGER NOT NULL) WITHOUT ROWID");
const BackendColumn begun("clanChests", "begun", "INTEGER NOT NULL DEFAULT 0");
// Of one that was not begun by the week.
const BackendColumn ends("clanChests", "ends", "INTEGER NOT NULL DEFAULT 0");
const BackendColumn goals("clanChests", "goals", "TEXT NOT NULL DEFAULT '[]'");
const BackendTable scores(
    "CREATE TABLE IF NOT EXISTS clanChestScores (chest TEXT NOT NULL, player TEXT NOT NULL, score INTEGER NOT NULL, "
    "PRIMARY KEY (chest, player)) WITHOUT ROWID");
// Of a member whom the server played and no longer knows.
const BackendColumn names("clanChestScores", "name", "TEXT NOT NULL DEFAULT ''");

// Weeks are counted from FIRST_MONDAY, which is week 0. 14 January 2026 is 9 days later, so it
// falls in week 1, and StartOf(1) is 12 January.
int64_t WeekOf(DateTime time) { return (time - FIRST_MONDAY).ticks / WEEK.ticks; }
DateTime StartOf(int64_t week) { return FIRST_MONDAY + TimeSpan{week * WEEK.ticks}; }

struct ChestRow {
  std::string id, clan;
  int64_t week = 0;
  int members = 0;
  DateTime begun;  // whoever comes later helps from the next week on
  DateTime ends;
  std::vector<int> goals;
  // An end of its own makes the chest run from begun to ends; otherwise it fills its calendar
  // week, even if somebody first looked on a Thursday.
  DateTime Start() const { return ends.IsSet() ? begun : StartOf(week); }
  DateTime End() const { return ends.IsSet() ? ends : StartOf(week + 1); }
  // Joining at the very moment of the beginning still counts. A chest without that moment counts
  // everybody.
  bool CountsMate(DateTime since) const { return !begun.IsSet() || since <= begun; }
  int ScoreOfMate(int64_t seed, DateTime since, DateTime now) const;
};

// Mates fight every day, some more than others, and for the clan since they are in it.
int ChestRow::ScoreOfMate(int64_t seed, DateTime since, DateTime now) const {
  constexpr int64_t STEP = 10;  // that a fight brings at least
  // Seeded by mate and week, the chance is the same at every look, so a score does not jump about
  // but grows with the days.
  Random chance{uint32_t(seed + week)};
  // Counts from joining or the chest's start, whichever is later, until now or its end, whichever
  // is earlier. Somebody who came after the end would get a negative span, which becomes 0.
  double days = std::clamp((std::min(End(), now) - std::max(since, Start())).TotalDays(), 0.0, 7.0);
  // With a chance of 1 and 3.5 days this is 745, rounded down to 740. A full week brings between
  // 740 and 2230.
  return int(int64_t(SCORE_A_DAY * double(chance.Range(0.5f, 1.5f)) * days) / STEP * STEP);
}

ClanChestChallenge Describe(BackendCall& call, const ChestRow& chest) {
  ClanChestChallenge challenge{
      .m_id = chest.id, .m_endDate = chest.End(), .m_members = chest.members, .m_goals = chest.goals};
  ClanBook book(call);
  // Players with a stored score, who must not get a computed one as well.
  std::set<std::string> told;
  call.data.Each(
      "SELECT player, score, name FROM clanChestScores WHERE chest = ?", {chest.id}, [&](const Database::Row& row) {
        std::string player = row.Text(0), name = row.Text(2);
        challenge.m_leaderBoard.push_back({0, name.empty() ? book.NameOf(player) : name, int(row.Integer(1)), player});
        told.insert(player);
      });
  std::map<std::string, DateTime> since;
  call.data.Each("SELECT player, since FROM clanMembers WHERE clan = ?", {chest.clan},
                 [&](const Database::Row& row) { since[row.Text(0)] = DateTime(row.Integer(1)); });
  // Seed 0 means that the server does not play this member, so he is missing from the board until
  // he has a stored score. Those who joined after the beginning are left out too.
  for (const ClanMember& member : book.MembersOf(chest.clan))
    if (DateTime came = since[member.playFabPlayerId];
        member.seed && !told.contains(member.playFabPlayerId) && chest.CountsMate(came))
      challenge.m_leaderBoard.push_back(
          {0, member.name, chest.ScoreOfMate(member.seed, came, call.server.Now()), member.playFabPlayerId});
  auto& board = challenge.m_leaderBoard;
  // Equal scores keep their order, stored ones first, and still get different positions: 500, 500,
  // 300 become 1, 2, 3.
  std::stable_sort(board.begin(), board.end(), [](auto& a, auto& b) { return a.m_score > b.m_score; });
  for (size_t i = 0; i < board.size(); ++i) board[i].m_position = int(i) + 1;
  return challenge;
}

// A column's name cannot be bound like a value, so it becomes part of the statement and must be a
// fixed name from the code, as "id" and "clan" are here.
std::vector<ChestRow> FindAll(Database& data, const std::string& column, const std::string& value) {
  std::vector<ChestRow> chests;
  data.Each("SELECT id, clan, week, members, begun, ends, goals FROM clanChests WHERE " + column + " = ?", {value},
            [&](const Database::Row& row) {
              chests.push_back({row.Text(0), row.Text(1), row.Integer(2), int(row.Integer(3)),
                                DateTime(row.Integer(4), DateKind::Utc), DateTime(row.Integer(5), DateKind::Utc)});
              FromJson(row.Text(6), chests.back().goals);
            });
  return chests;
}
std::optional<ChestRow> Find(BackendCall& call, const std::string& id) {
  auto chests = FindAll(call.data, "id", id);
  return chests.empty() ? std::nullopt : std::optional(chests.front());
}

// Each week has one, which begins when somebody first looks, and then goes on however many are left. One with an end of
// its own goes before it.
std::optional<ChestRow> FindRunning(BackendCall& call, const std::string& clan) {
  int64_t week = WeekOf(call.server.Now());
  // The id is made of clan and week, so everybody who looks in the same week finds the same row.
  // The query below replaces it if a chest with its own end is still running; of several, the one
  // begun last.
  std::string id = clan + "-" + std::to_string(week);
  call.data.Each("SELECT id FROM clanChests WHERE clan = ? AND ends > ? ORDER BY begun DESC LIMIT 1",
                 {clan, call.server.Now().ticks}, [&](const Database::Row& row) { id = row.Text(0); });
  auto running = Find(call, id);
  int members = ClanBook(call).CountMembers(clan);
  // Too few members stop a new chest but not one that exists. The number of members is stored
  // once, at the beginning, and does not follow later changes.
  if (running || members < GetClanChestChallengeData::LEAST_MEMBERS) return running;
  call.data.Run("INSERT INTO clanChests (id, clan, week, members, begun) VALUES (?, ?, ?, ?, ?)",
                {id, clan, week, int64_t(members), call.server.Now().ticks});
  // Read back, so that the columns not named in the insert have their defaults.
  return Find(call, id);
}

GetClanChestChallengeData::Answer Read(BackendCall& call, const GetClanChestChallengeData& request) {
  GetClanChestChallengeData::Answer answer;
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  if (auto running = clan.empty() ? std::nullopt : FindRunning(call, clan)) answer.running = Describe(call, *running);
  auto before = request.takenPartIn.empty() ? std::nullopt : Find(call, request.takenPartIn);
  // An unknown chest counts as neither left nor ended. One of another clan is left, also when the
  // player has no clan now.
  answer.hasLeft = before && before->clan != clan;
  if (before && !answer.hasLeft && before->End() <= call.server.Now()) {
    ClanChestChallenge ended = Describe(call, *before);
    // The result of a finished chest is told just to those who scored in it.
    if (ended.GetUserScore(call.playerId) > 0) answer.ended = ended;
  }
  return answer;
}

// What comes after the end, and was not told before it, is too late.
PostClanChestLeaderBoard::Answer Post(BackendCall& call, const PostClanChestLeaderBoard& request) {
  auto chest = Find(call, request.challengeId);
  // Scores for a chest that is unknown, over or of another clan are dropped, and the answer does
  // not say so.
  if (!chest || chest->End() <= call.server.Now() || chest->clan != ClanBook(call).ClanOf(call.playerId)) return {};
  // The game sends its total, not what was added, and the higher one stays. After 300 a late 250
  // changes nothing, and the same post may come twice. 25000 is stored as 20000.
  call.data.Run(
      "INSERT INTO clanChestScores (chest, player, score) VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET score = "
      "max(score, excluded.score)",
      {chest->id, call.playerId, int64_t(std::clamp(request.score, 0, MOST_SCORE))});
  return {};
}

const BackendRow<GetClanChestChallengeData> readChest(Read);
const BackendRow<PostClanChestLeaderBoard> postChest(Post);
}  // namespace

// Reads the membership, so it must be called while the player's row in clanMembers is still there;
// without it nothing is kept.
void ClanChests::KeepPointsOf(Database& data, const std::string& player, DateTime now) {
  std::string clan, name;
  int64_t seed = 0;
  DateTime since;
  // Who leaves the rankings has a successor there already.
  data.Each(
      "SELECT clan, m.since, coalesce(mate.seed, rivals.seed, next.seed - ?, 0), coalesce(mate.name, a.name, '') "
      "FROM clanMembers AS m LEFT JOIN clanMates AS mate ON mate.player = m.player LEFT JOIN accounts AS a ON a.player "
      "= m.player LEFT JOIN rivals ON rivals.player = m.player LEFT JOIN rivals AS next ON next.number = m.rival WHERE "
      "m.player = ?",
      {Rivals::BETWEEN_SEEDS, player}, [&](const Database::Row& row) {
        clan = row.Text(0), since = DateTime(row.Integer(1)), seed = row.Integer(2), name = row.Text(3);
      });
  // Either there was no such member or the server does not play him, and then his scores are
  // stored already.
  if (seed == 0) return;
  // Goes through all chests of the clan, old ones too: those that ended before he came give 0 and
  // are skipped. A score that is already stored stays. The name is stored with it, since Describe
  // may have no other source for it later.
  for (const ChestRow& chest : FindAll(data, "clan", clan))
    if (int score = chest.ScoreOfMate(seed, since, now); score > 0 && chest.CountsMate(since))
      data.Run("INSERT OR IGNORE INTO clanChestScores (chest, player, score, name) VALUES (?, ?, ?, ?)",
               {chest.id, player, int64_t(score), name});
}
