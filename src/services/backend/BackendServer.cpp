#include "services/backend/BackendServer.h"

#include "engine/base/log.h"
#include "engine/base/machine_clock.h"
#include "services/backend/WorldClock.h"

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

BackendColumn::BackendColumn(std::string t, std::string n, std::string k)
    : table(std::move(t)), name(std::move(n)), kind(std::move(k)) {
  BackendServer::Columns().push_back(*this);
}

namespace {
const BackendTable machine("CREATE TABLE IF NOT EXISTS machine (start TEXT PRIMARY KEY, time INTEGER NOT NULL)");

// By how much the device's clock has been turned since the game first ran after the machine's last start: that start
// then seems to have been at another time. A little is how clocks are put right.
int64_t TurnedSinceStart(Database& data) {
  const TimeSpan NOT_WORTH_IT = TimeSpan::Minutes(2);
  std::string id = MachineClock::StartId();
  if (id.empty()) return 0;
  int64_t start = MachineClock::StartTime().ticks;
  std::optional<int64_t> known;
  data.Each("SELECT time FROM machine WHERE start = ?", {id},
            [&](const Database::Row& row) { known = row.Integer(0); });
  if (known) return std::abs(start - *known) < NOT_WORTH_IT.ticks ? 0 : start - *known;
  data.Run("DELETE FROM machine");
  data.Run("INSERT INTO machine VALUES (?, ?)", {id, start});
  return 0;
}
}  // namespace

BackendServer::BackendServer(const std::string& path) : data_(path), world_(std::make_unique<WorldClock>(data_)) {
  Open();
}

bool BackendServer::Open() {
  if (isOpen_) return true;
  try {
    data_.Together([this] {
      MakeTables();
      turnedBefore_ = TurnedSinceStart(data_);
    });
    isOpen_ = true;
  } catch (const std::exception& e) {
    Log::Error("[ERROR] The backend can't open its file yet: {0}", e.what());
  }
  return isOpen_;
}

BackendServer::~BackendServer() = default;

void BackendServer::MakeTables() {
  for (const std::string& table : Tables()) data_.Run(table);
  for (const BackendColumn& column : Columns()) {
    bool isThere = false;
    data_.Each("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {column.table, column.name},
               [&](const Database::Row&) { isThere = true; });
    if (!isThere) data_.Run("ALTER TABLE " + column.table + " ADD COLUMN " + column.name + " " + column.kind);
  }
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

DateTime BackendServer::Now() const { return DeviceClock::UtcNow() - TimeSpan{turnedBefore_ + deviceIsAhead_}; }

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
    response.signedInAs = call.signedInAs;
    return response;
  } catch (const BackendFailure& failure) {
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
  if (step.isLast) step.data.Run("DELETE FROM answers WHERE time < ?", {step.time.AddDays(-DAYS_KEPT).ticks});
});
}  // namespace

std::optional<std::string> BackendAnswers::Find(BackendCall& call, const std::string& requestId) {
  constexpr size_t LONGEST = 100;
  if (requestId.size() > LONGEST) throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no id of a request"};
  std::optional<std::string> answer;
  call.data.Each("SELECT answer FROM answers WHERE player = ? AND request = ?", {call.playerId, requestId},
                 [&](const Database::Row& row) { answer = row.Text(0); });
  return answer;
}

void BackendAnswers::Keep(BackendCall& call, const std::string& requestId, const std::string& answer) {
  call.data.Run("INSERT INTO answers VALUES (?, ?, ?, ?)", {call.playerId, requestId, answer, call.server.Now().ticks});
}
