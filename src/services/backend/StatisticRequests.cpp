/*
 * Takes in the numbers that games report, and answers rankings and profiles from the statistics
 * and accounts tables. A ranking is a Board, which fixes the statistic, season, country, chosen
 * players and the caller's quarantine once, so that counting, finding a place and reading a page
 * all see the same set of players. Single profiles may also come from the functions registered in
 * BackendPeople, and ReadPlayerProfile lets those in BackendPortrait complete them.
 */
#include "services/backend/StatisticRequests.h"

#include <set>

#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/Statistics.h"

// A static inside the function exists from the first call on, so other source files can register
// while their own globals are being set up, whatever the order.
std::vector<BackendPeople::Find>& BackendPeople::All() {
  static std::vector<Find> all;
  return all;
}

std::vector<BackendPortrait::Add>& BackendPortrait::All() {
  static std::vector<Add> all;
  return all;
}

DESCRIBE(UpdateStatistics) { FIELDS(values, country); }
DESCRIBE(UpdateStatistics::Answer) {}
DESCRIBE(PlayerProfile) {
  FIELDS(playerId, name, country, isRival, seed, power, fame, cityLevel, hqLevel, division, leagueScore, clanName,
         clanBanner);
}
DESCRIBE(GetLeaderboard) { FIELDS(statistic, count, country, aroundPlayer, among); }
DESCRIBE(GetLeaderboard::Entry) { FIELDS(player, place, value); }
DESCRIBE(GetLeaderboard::Answer) { FIELDS(entries, own, players, season, nextSeason); }
DESCRIBE(GetPlayerProfile) { FIELDS(playerId); }
DESCRIBE(GetPlayerProfile::Answer) { FIELDS(player); }

namespace {
constexpr int MOST_ENTRIES = 500;
const BackendColumn accountCountry("accounts", "country", "TEXT NOT NULL DEFAULT ''");
const BackendColumn accountKind("accounts", "kind", "TEXT NOT NULL DEFAULT 'player'");
// The world asks for them at each of its steps.
const BackendIndex persons("CREATE INDEX IF NOT EXISTS persons ON accounts (player) WHERE kind != 'rival'");

// What a game may say about its player, with the highest that anybody can have.
const std::map<std::string, int64_t> OWN_NUMBERS = {
    {"Power", 50'000},     {"Fame", 10'000'000}, {"Gems", 100'000'000},
    {"CityLevel", 1000},   {"Division", 100},    {"Prestige", 2'000'000'000},
    {"XP", 2'000'000'000}, {"HqLevel", 100},     {"SeasonPassScore", 10'000'000},
    {DUEL_SCORES, 2000}};

// Columns of the accounts, and the statement's value for them: the league's season.
const std::string PROFILE = [] {
  // A number that was never set reads as 0 through ifnull, so a player without statistics still
  // yields a row. The order of the columns is the one that ToProfile reads by position.
  std::string columns =
      "accounts.player, accounts.name, country, kind = 'rival', "
      "ifnull((SELECT seed FROM rivals WHERE rivals.player = accounts.player), 0)";
  for (const char* name : {"Power", "Fame", "CityLevel", "HqLevel", "Division"})
    columns += ", ifnull((SELECT value FROM statistics AS own WHERE own.name = '" + std::string(name) +
               "' AND own.season = 0 AND own.player = accounts.player), 0)";
  // This is the only placeholder here. As PROFILE stands at the front of a SELECT, the season's
  // number must be the first value bound.
  return columns + ", ifnull((SELECT value FROM statistics AS own WHERE own.name = '" + LEAGUE_SCORES +
         "' AND own.season = ? AND own.player = accounts.player), 0)";
}();
// Five columns of identity, five lasting numbers and the league score. Counting from 0, this is
// also the index of whatever a statement selects right after PROFILE.
constexpr int PROFILE_COLUMNS = 11;

PlayerProfile ToProfile(const Database::Row& row) {
  PlayerProfile player{row.Text(0), row.Text(1), row.Text(2), row.Integer(3) != 0, row.Integer(4)};
  int column = 5;
  // Columns 5 to 10, in the order in which PROFILE lists them.
  for (int* number :
       {&player.power, &player.fame, &player.cityLevel, &player.hqLevel, &player.division, &player.leagueScore})
    *number = int(row.Integer(column++));
  return player;
}

// Looks in the accounts first, then asks the registered functions in turn until one knows the id.
// If nobody does, the playerId stays empty, and callers test for that.
PlayerProfile ReadProfile(BackendCall& call, const std::string& id) {
  PlayerProfile player;
  call.data.Each("SELECT " + PROFILE + " FROM accounts WHERE player = ?",
                 {Statistics::SeasonOf(LEAGUE_SCORES, call.server.Now()).number, id},
                 [&](const Database::Row& row) { player = ToProfile(row); });
  for (BackendPeople::Find find : BackendPeople::All())
    if (player.playerId.empty()) player = find(call, id).value_or(PlayerProfile{});
  return player;
}

// One ranking, or the part of it that lives in one country.
class Board {
 public:
  Board(BackendCall& call, const GetLeaderboard& request)
      : call_(call),
        name_(request.statistic),
        country_(request.country),
        among_(request.among.empty() ? "" : ToJson(request.among)),
        isApart_(PlayerStanding::Read(call.data, call.playerId).quarantine) {
    season_ = Statistics::SeasonOf(name_, call.server.Now());
  }
  const Statistics::Season& Season() const { return season_; }
  int CountPlayers() const { return Count("", {}); }

  // The place is the number of players ahead, so it counts from 0. With A at 90 and B and C at 70,
  // C has two ahead and gets place 2: ties go by id, just as Read sorts them. Nothing comes back
  // if the player has no number or falls outside the board's filters.
  std::optional<GetLeaderboard::Entry> Find(const std::string& player) const {
    std::optional<int64_t> value;
    Each("statistics.value", " AND statistics.player = ?", {player},
         [&](const Database::Row& row) { value = row.Integer(0); });
    if (!value) return std::nullopt;
    int better = Count(" AND (value > ? OR (value = ? AND statistics.player < ?))", {*value, *value, player});
    return GetLeaderboard::Entry{ReadProfile(call_, player), better, *value};
  }

  std::vector<GetLeaderboard::Entry> Read(int from, int count) const {
    std::vector<GetLeaderboard::Entry> entries;
    // SQLite keeps the order of tables in a CROSS JOIN, so it starts from the statistic's rows and
    // looks up the account for each, not the other way round.
    std::string text = "SELECT " + PROFILE +
                       ", board.value FROM statistics AS board CROSS JOIN accounts ON accounts.player = board.player "
                       "WHERE board.name = ? AND board.season = ? AND (board.player IN " +
                       APART + ") = ?";
    // Values are bound by position: the league's season for PROFILE, then the board's own filters,
    // then the optional ones, and last LIMIT and OFFSET. A new condition needs its value at the
    // same point in this sequence.
    Values values{Statistics::SeasonOf(LEAGUE_SCORES, call_.server.Now()).number, name_, season_.number,
                  int64_t(isApart_)};
    if (!country_.empty()) text += " AND country = ?", values.push_back(country_);
    if (!among_.empty()) text += " AND board.player IN (SELECT value FROM json_each(?))", values.push_back(among_);
    values.insert(values.end(), {int64_t(count), int64_t(from)});
    call_.data.Each(text + " ORDER BY board.value DESC, board.player LIMIT ? OFFSET ?", values,
                    [&](const Database::Row& row) {
                      // Rows arrive in ranking order, so the third one of a page from 40 has place
                      // 42.
                      entries.push_back({ToProfile(row), from + int(entries.size()), row.Integer(PROFILE_COLUMNS)});
                    });
    return entries;
  }

 private:
  using Values = std::vector<Database::Value>;
  // Runs a query over the board's players. The values for the rest of the text come last, since it
  // is appended behind all filters.
  void Each(const std::string& what, const std::string& rest, const Values& more,
            const std::function<void(const Database::Row&)>& use) const {
    std::string text = "SELECT " + what + " FROM statistics";
    Values values{name_, season_.number, int64_t(isApart_)};
    if (!country_.empty()) text += " JOIN accounts ON accounts.player = statistics.player";
    // IN yields 0 or 1, so one condition serves both sides: a caller in quarantine gets only
    // others in quarantine, anybody else only those who are not.
    text += " WHERE statistics.name = ? AND season = ? AND (statistics.player IN " + APART + ") = ?";
    if (!country_.empty()) text += " AND country = ?", values.push_back(country_);
    // The ids travel as one JSON array, which takes a single placeholder however many there are.
    if (!among_.empty()) text += " AND statistics.player IN (SELECT value FROM json_each(?))", values.push_back(among_);
    values.insert(values.end(), more.begin(), more.end());
    call_.data.Each(text + rest, values, use);
  }
  int Count(const std::string& rest, const Values& more) const {
    int count = 0;
    Each("count(*)", rest, more, [&](const Database::Row& row) { count = int(row.Integer(0)); });
    return count;
  }
  BackendCall& call_;
  static inline const std::string APART = "(SELECT player FROM standings WHERE quarantine = 1)";
  std::string name_, country_, among_;
  bool isApart_;  // who asks is in quarantine
  Statistics::Season season_;
};

UpdateStatistics::Answer UpdateOwn(BackendCall& call, const UpdateStatistics& request) {
  Statistics numbers(call.data, call.server.Now());
  for (auto& [name, value] : request.values) {
    auto known = OWN_NUMBERS.find(name);
    // Unknown names are refused as well as values out of range, so a game cannot report its league
    // score here.
    if (known == OWN_NUMBERS.end() || value < 0 || value > known->second)
      throw BackendFailure{BackendErrorCode::InvalidRequest, "No game can say that of its player: " + name};
    numbers.Set(call.playerId, name, value);
  }
  // Whoever plays stands in the league, at first without a point.
  numbers.Add(call.playerId, LEAGUE_SCORES, 0);
  // Without a country in the request the stored one stays.
  if (!request.country.empty())
    call.data.Run("UPDATE accounts SET country = ? WHERE player = ?", {request.country.substr(0, 2), call.playerId});
  return {};
}

// Whoever asks for certain players sees them all: those without a number stand last, with none.
void AddWithoutNumber(BackendCall& call, const GetLeaderboard& request, int count, GetLeaderboard::Answer& answer) {
  auto isApart = [&](const std::string& id) { return PlayerStanding::Read(call.data, id).quarantine; };
  std::set<std::string> known;
  for (const GetLeaderboard::Entry& entry : answer.entries) known.insert(entry.player.playerId);
  for (const std::string& id : request.among) {
    // If there is still room, Read has returned everybody with a number on this board, so
    // answer.players is the next free place. With three ranked players at 0 to 2, the first one
    // added gets 3 and the total becomes 4.
    if (int(answer.entries.size()) >= count) return;
    // The insert also marks the id as seen, so that one named twice is added once. Players on the
    // other side of the quarantine are left out, as on the board itself.
    if (!known.insert(id).second || isApart(id) != isApart(call.playerId)) continue;
    PlayerProfile player = ReadProfile(call, id);
    if (player.playerId.empty()) continue;
    answer.entries.push_back({std::move(player), answer.players++, 0});
    if (id == call.playerId) answer.own = answer.entries.back();
  }
}

GetLeaderboard::Answer Rank(BackendCall& call, const GetLeaderboard& request) {
  Board board(call, request);
  GetLeaderboard::Answer answer;
  int count = std::clamp(request.count, 0, MOST_ENTRIES);
  answer.own = board.Find(call.playerId);
  answer.players = board.CountPlayers();
  int from = 0;
  // Puts the caller in the middle but keeps the page within the ranking. With 100 players and a
  // count of 10, place 50 starts at 45, place 97 at 90 and place 2 at 0. A caller without a number
  // gets the top.
  if (request.aroundPlayer && answer.own)
    from = std::max(0, std::min(answer.own->place - count / 2, answer.players - count));
  answer.entries = board.Read(from, count);
  if (!request.among.empty() && !request.aroundPlayer) AddWithoutNumber(call, request, count, answer);
  answer.season = int(board.Season().number);
  answer.nextSeason = board.Season().end;
  return answer;
}

GetPlayerProfile::Answer Profile(BackendCall& call, const GetPlayerProfile& request) {
  // No id means the caller himself.
  GetPlayerProfile::Answer answer{ReadPlayerProfile(call, request.playerId.empty() ? call.playerId : request.playerId)};
  if (answer.player.playerId.empty()) throw BackendFailure{BackendErrorCode::AccountNotFound, "Nobody has this id"};
  return answer;
}

const BackendRow<UpdateStatistics> updateStatistics(UpdateOwn);
const BackendRow<GetLeaderboard> rank(Rank);
const BackendRow<GetPlayerProfile> profile(Profile);
}  // namespace

PlayerProfile ReadPlayerProfile(BackendCall& call, const std::string& id) {
  PlayerProfile player = ReadProfile(call, id);
  // These run even when nobody was found, so they must cope with an empty playerId. Rankings don't
  // come through here and show profiles without these additions.
  for (BackendPortrait::Add add : BackendPortrait::All()) add(call, player);
  return player;
}
