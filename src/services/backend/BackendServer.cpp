/*
 * Runs the game's server on a database file. Tables, columns, indexes and operations gather in
 * static lists as static objects are built; Open then creates what is missing and works out how
 * far the device's clock is ahead. Serve finds the operation by name, checks who asks and how much
 * he sends, moves the world on to Now, and runs the handler as one change to the data. What a
 * handler throws as a BackendFailure or a standard exception comes back as an error code.
 */
#include "services/backend/BackendServer.h"

#include "engine/base/log.h"
#include "engine/base/machine_clock.h"
#include "services/backend/WorldClock.h"

// The map lives inside the function so that it exists at its first use: rows register from static
// constructors in several source files, whose order among each other is not defined.
std::map<std::string, BackendServer::Operation, std::less<>>& BackendServer::Operations() {
  static std::map<std::string, Operation, std::less<>> all;
  return all;
}

std::vector<std::string>& BackendServer::Tables() {
  static std::vector<std::string> all;
  return all;
}

std::vector<BackendColumn>& BackendServer::Columns() {
  static std::vector<BackendColumn> all;
  return all;
}

std::vector<std::string>& BackendServer::Indexes() {
  static std::vector<std::string> all;
  return all;
}

BackendColumn::BackendColumn(std::string t, std::string n, std::string k)
    : table(std::move(t)), name(std::move(n)), kind(std::move(k)) {
  BackendServer::Columns().push_back(*this);
}

namespace {
const BackendTable machine("CREATE TABLE IF NOT EXISTS machine (start TEXT PRIMARY KEY, time INTEGER NOT NULL)");
const BackendColumn aheadThen("machine", "ahead", "INTEGER NOT NULL DEFAULT 0");

// By how much the device's clock is ahead of the server's, which nobody turns. The machine's last start can't move:
// where it seems to, the clock has been turned since, unless it is a little, as clocks are put right. After a new start
// the device is believed again, but time never goes back, nor before the world's beginning: with a dead battery it is
// 1970 there.
int64_t AheadOfServer(Database& data) {
  const int64_t NOT_WORTH_IT = TimeSpan::Minutes(2).ticks;
  const std::string id = DeviceClock::FollowsSystem() ? MachineClock::StartId() : "";
  const int64_t start = MachineClock::StartTime().ticks, now = DeviceClock::UtcNow().ticks;
  int64_t ahead = 0, turned = 0, lived = WorldClock::BEGINNING.ticks;
  bool isSameStart = false;
  data.Each("SELECT start, time, ahead FROM machine", {}, [&](const Database::Row& row) {
    // An empty id matches nothing, so a clock that doesn't follow the system counts as a new
    // start.
    isSameStart = !id.empty() && row.Text(0) == id;
    turned = start - row.Integer(1);
    ahead = row.Integer(2);
  });
  data.Each("SELECT max(step) FROM clock", {},
            [&](const Database::Row& row) { lived = std::max(lived, WorldStep::TimeOf(row.Integer(0)).ticks); });
  // If the clock was turned an hour forward, the start seems an hour later too, so ahead grows by
  // an hour and the server's time stays put.
  if (isSameStart && std::abs(turned) >= NOT_WORTH_IT) ahead += turned;
  if (!isSameStart && now >= lived) ahead = 0;
  // Keeps now - ahead from falling before lived. If the device says 12:00 and the world has
  // reached 12:30, ahead is at most minus 30 minutes, and the server says 12:30 or later.
  ahead = std::min(ahead, now - lived);
  data.Run("DELETE FROM machine");
  data.Run("INSERT INTO machine VALUES (?, ?, ?)", {id, start, ahead});
  return ahead;
}
}  // namespace

BackendServer::BackendServer(const std::string& path) : data_(path), world_(std::make_unique<WorldClock>(data_)) {
  // When this fails, Serve tries again with later requests and answers NoConnection until it
  // works.
  Open();
}

bool BackendServer::Open() {
  if (isOpen_) return true;
  try {
    data_.Together([this] {
      MakeTables();
      deviceWasAhead_ = AheadOfServer(data_);
    });
    isOpen_ = true;
  } catch (const std::exception& e) {
    Log::Error("[ERROR] The backend can't open its file yet: {0}", e.what());
  }
  return isOpen_;
}

// Stands here because the header only declares WorldClock, and unique_ptr needs the whole type to
// delete it.
BackendServer::~BackendServer() = default;

void BackendServer::MakeTables() {
  for (const std::string& table : Tables()) data_.Run(table);
  for (const BackendColumn& column : Columns()) {
    // SQLite has no way to add a column only where it is missing, so each is looked up first.
    bool isThere = false;
    data_.Each("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {column.table, column.name},
               [&](const Database::Row&) { isThere = true; });
    if (!isThere) data_.Run("ALTER TABLE " + column.table + " ADD COLUMN " + column.name + " " + column.kind);
  }
  for (const std::string& index : Indexes()) data_.Run(index);
}

bool BackendServer::IsStaff(const std::string& playerId) {
  bool isStaff = false;
  data_.Each("SELECT kind = 'staff' FROM accounts WHERE player = ?", {playerId},
             [&](const Database::Row& row) { isStaff = row.Integer(0) != 0; });
  return isStaff;
}

void BackendServer::Employ(const std::string& playerId) {
  data_.Run("UPDATE accounts SET kind = 'staff' WHERE player = ?", {playerId});
}

// Takes off both leads: the one worked out at opening and the one set during the run.
DateTime BackendServer::Now() const { return DeviceClock::UtcNow() - TimeSpan{deviceWasAhead_ + deviceIsAhead_}; }

BackendServer::Response BackendServer::Serve(const std::string& playerId, const std::string& name,
                                             const std::string& values) {
  auto operation = Operations().find(name);
  if (operation == Operations().end())
    return {{BackendErrorCode::InvalidRequest, "No operation is named " + name}, {}, {}};
  if (operation->second.needsPlayer && playerId.empty())
    return {{BackendErrorCode::InvalidAuthToken, "Nobody is signed in"}, {}, {}};
  if (values.size() > operation->second.mostBytes)
    return {{BackendErrorCode::InvalidRequest, "No game has as much to say at once"}, {}, {}};
  if (!Open()) return {{BackendErrorCode::NoConnection, "The server is busy"}, {}, {}};
  BackendCall call{*this, data_, playerId, {}};
  try {
    if (operation->second.needsStaff && !IsStaff(playerId))
      return {{BackendErrorCode::InvalidRequest, "Only the staff may do that"}, {}, {}};
    world_->LiveUntil(Now());
    Response response;
    data_.Together([&] { response.answer = operation->second.handler(call, values); });
    // Reached only when the handler didn't throw, so a failed request signs nobody in.
    response.signedInAs = call.signedInAs;
    return response;
  } catch (const BackendFailure& failure) {
    // BackendFailure is no std::exception and needs its own catch. It carries a refusal for the
    // caller and isn't logged.
    return {{failure.code, failure.message}, {}, {}};
  } catch (const std::exception& e) {
    Log::Error("[ERROR] The backend failed at {0}: {1}", name, e.what());
    return {{BackendErrorCode::Unknown, e.what()}, {}, {}};
  }
}

namespace {
const BackendTable answers(
    "CREATE TABLE IF NOT EXISTS answers (player TEXT NOT NULL, request TEXT NOT NULL, answer TEXT NOT NULL, "
    "time INTEGER NOT NULL, PRIMARY KEY (player, request)) WITHOUT ROWID");
constexpr int DAYS_KEPT = 30;
const BackendStep forgetAnswers("answers", [](WorldStep& step) {
  // Once an answer is more than 30 days old it may go, and after that the same request id is
  // served as a new one.
  if (step.isLast) step.data.Run("DELETE FROM answers WHERE time < ?", {step.time.AddDays(-DAYS_KEPT).ticks});
});
}  // namespace

std::optional<std::string> BackendAnswers::Find(BackendCall& call, const std::string& requestId) {
  constexpr size_t LONGEST = 100;
  // BackendRow calls Find before Keep, so this limit also keeps longer ids out of the table.
  if (requestId.size() > LONGEST) throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no id of a request"};
  std::optional<std::string> answer;
  call.data.Each("SELECT answer FROM answers WHERE player = ? AND request = ?", {call.playerId, requestId},
                 [&](const Database::Row& row) { answer = row.Text(0); });
  return answer;
}

void BackendAnswers::Keep(BackendCall& call, const std::string& requestId, const std::string& answer) {
  // A plain insert: a second answer for the same player and request would break the primary key,
  // so Find has to come first. It runs within the same change as the handler's work, so both stay
  // or neither does.
  call.data.Run("INSERT INTO answers VALUES (?, ?, ?, ?)", {call.playerId, requestId, answer, call.server.Now().ticks});
}
