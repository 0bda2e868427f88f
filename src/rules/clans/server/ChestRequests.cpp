#include "rules/clans/server/ChestRequests.h"

#include "engine/base/random.h"
#include "rules/clans/server/ClanBook.h"
#include "services/backend/BackendServer.h"

DESCRIBE(ClanChestChallengeLeaderBoardEntry) { FIELDS(m_position, m_playerName, m_score, m_userID); }
DESCRIBE(ClanChestChallenge) { FIELDS(m_id, m_leaderBoard, m_endDate, m_members, m_goals); }
DESCRIBE(GetClanChestChallengeData) { FIELDS(takenPartIn); }
DESCRIBE(GetClanChestChallengeData::Answer) { FIELDS(running, ended); }
DESCRIBE(PostClanChestLeaderBoard) { FIELDS(challengeId, score); }
DESCRIBE(PostClanChestLeaderBoard::Answer) {}

int ClanChestChallenge::GetChallengeScore() const {
  int sum = 0;
  for (auto& entry : m_leaderBoard) sum += entry.m_score;
  return sum;
}
int ClanChestChallenge::GetUserScore(const std::string& userId) const {
  for (auto& entry : m_leaderBoard)
    if (entry.m_userID == userId) return entry.m_score;
  return 0;
}

namespace {
constexpr int MOST_SCORE = 20'000;          // that one player can win in a week
constexpr double SCORE_A_DAY = 1490.0 / 7;  // of an average member
const DateTime FIRST_MONDAY(2026, 1, 5, 0, 0, 0, DateKind::Utc);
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

int64_t WeekOf(DateTime time) { return (time - FIRST_MONDAY).ticks / WEEK.ticks; }
DateTime StartOf(int64_t week) { return FIRST_MONDAY + TimeSpan{week * WEEK.ticks}; }

// Mates fight every day, some more than others, and for the clan since they are in it.
int ScoreOfMate(int64_t seed, int64_t week, DateTime since, DateTime now) {
  constexpr int64_t STEP = 10;  // that a fight brings at least
  Random chance{uint32_t(seed + week)};
  double days = std::clamp((now - since).TotalDays(), 0.0, 7.0);
  return int(int64_t(SCORE_A_DAY * double(chance.Range(0.5f, 1.5f)) * days) / STEP * STEP);
}

struct ChestRow {
  std::string id, clan;
  int64_t week = 0;
  int members = 0;
  DateTime begun;  // whoever comes later helps from the next week on
  DateTime ends;
  std::vector<int> goals;
  DateTime Start() const { return ends.IsSet() ? begun : StartOf(week); }
  DateTime End() const { return ends.IsSet() ? ends : StartOf(week + 1); }
};

ClanChestChallenge Describe(BackendCall& call, const ChestRow& chest) {
  ClanChestChallenge challenge{
      .m_id = chest.id, .m_endDate = chest.End(), .m_members = chest.members, .m_goals = chest.goals};
  ClanBook book(call);
  std::map<std::string, int64_t> won;
  call.data.Each("SELECT player, score FROM clanChestScores WHERE chest = ?", {chest.id},
                 [&](const Database::Row& row) { won[row.Text(0)] = row.Integer(1); });
  for (auto& [player, score] : won) challenge.m_leaderBoard.push_back({0, book.NameOf(player), int(score), player});
  std::map<std::string, DateTime> since;
  call.data.Each("SELECT player, since FROM clanMembers WHERE clan = ?", {chest.clan},
                 [&](const Database::Row& row) { since[row.Text(0)] = DateTime(row.Integer(1)); });
  for (const ClanMember& member : book.MembersOf(chest.clan))
    if (member.seed && !won.contains(member.playFabPlayerId) &&
        (!chest.begun.IsSet() || since[member.playFabPlayerId] <= chest.begun))
      challenge.m_leaderBoard.push_back(
          {0, member.name,
           ScoreOfMate(member.seed, chest.week, std::max(since[member.playFabPlayerId], chest.Start()),
                       std::min(chest.End(), call.server.Now())),
           member.playFabPlayerId});
  auto& board = challenge.m_leaderBoard;
  std::stable_sort(board.begin(), board.end(), [](auto& a, auto& b) { return a.m_score > b.m_score; });
  for (size_t i = 0; i < board.size(); ++i) board[i].m_position = int(i) + 1;
  return challenge;
}

std::optional<ChestRow> Find(BackendCall& call, const std::string& id) {
  std::optional<ChestRow> chest;
  call.data.Each("SELECT id, clan, week, members, begun, ends, goals FROM clanChests WHERE id = ?", {id},
                 [&](const Database::Row& row) {
                   chest = ChestRow{row.Text(0),
                                    row.Text(1),
                                    row.Integer(2),
                                    int(row.Integer(3)),
                                    DateTime(row.Integer(4), DateKind::Utc),
                                    DateTime(row.Integer(5), DateKind::Utc)};
                   FromJson(row.Text(6), chest->goals);
                 });
  return chest;
}

// Each week has one, which begins when somebody first looks. One with an end of its own goes before it.
ChestRow Running(BackendCall& call, const std::string& clan) {
  int64_t week = WeekOf(call.server.Now());
  std::string id;
  call.data.Each("SELECT id FROM clanChests WHERE clan = ? AND ends > ? ORDER BY begun DESC LIMIT 1",
                 {clan, call.server.Now().ticks}, [&](const Database::Row& row) { id = row.Text(0); });
  if (!id.empty()) return *Find(call, id);
  id = clan + "-" + std::to_string(week);
  call.data.Run("INSERT OR IGNORE INTO clanChests (id, clan, week, members, begun) VALUES (?, ?, ?, ?, ?)",
                {id, clan, week, int64_t(ClanBook(call).CountMembers(clan)), call.server.Now().ticks});
  return *Find(call, id);
}

GetClanChestChallengeData::Answer Read(BackendCall& call, const GetClanChestChallengeData& request) {
  GetClanChestChallengeData::Answer answer;
  ClanBook book(call);
  std::string clan = book.ClanOf(call.playerId);
  if (!clan.empty() && book.CountMembers(clan) >= request.LEAST_MEMBERS)
    answer.running = Describe(call, Running(call, clan));
  auto before = request.takenPartIn.empty() ? std::nullopt : Find(call, request.takenPartIn);
  if (before && before->End() <= call.server.Now()) {
    ClanChestChallenge ended = Describe(call, *before);
    if (ended.GetUserScore(call.playerId) > 0) answer.ended = ended;
  }
  return answer;
}

PostClanChestLeaderBoard::Answer Post(BackendCall& call, const PostClanChestLeaderBoard& request) {
  auto chest = Find(call, request.challengeId);
  if (!chest || chest->clan != ClanBook(call).ClanOf(call.playerId)) return {};
  call.data.Run(
      "INSERT INTO clanChestScores VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET score = max(score, excluded.score)",
      {chest->id, call.playerId, int64_t(std::clamp(request.score, 0, MOST_SCORE))});
  return {};
}

const BackendRow<GetClanChestChallengeData> readChest(Read);
const BackendRow<PostClanChestLeaderBoard> postChest(Post);
}  // namespace
