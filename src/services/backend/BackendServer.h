#pragma once
#include <atomic>

#include "engine/base/date.h"
#include "engine/files/database.h"
#include "services/Backend.h"

class BackendServer;
class WorldClock;

// One request on its way through the server.
struct BackendCall {
  BackendServer& server;
  Database& data;
  std::string playerId;    // who asks; empty before signing in
  std::string signedInAs;  // set by requests that sign in
};

// A request that can't be served is answered by throwing this.
struct BackendFailure {
  BackendErrorCode code;
  std::string message;
};

// A column that a table got after some game had made it.
struct BackendColumn {
  BackendColumn(std::string table, std::string name, std::string kind);  // "TEXT NOT NULL DEFAULT ''"
  std::string table, name, kind;
};

// The server on one machine: tables in the data folder and the rows that serve its requests. Its requests run one after
// the other, perhaps on another thread than the game, and each changes everything that it should or nothing.
class BackendServer {
 public:
  explicit BackendServer(const std::string& path);
  ~BackendServer();
  struct Response {
    BackendError error;
    std::string answer;
    std::string signedInAs;
  };
  Response Serve(const std::string& playerId, const std::string& operation, const std::string& values);

  // Makes him one of the staff, who may do more than players. No request can: it takes the machine itself, on the
  // thread that serves.
  void Employ(const std::string& playerId);

  // The server's own clock, which never goes back: the device's, less what that is ahead.
  DateTime Now() const;
  void SetDeviceClockAhead(TimeSpan by) { deviceIsAhead_ = by.ticks; }

  using Handler = std::function<std::string(BackendCall&, const std::string& values)>;
  static constexpr size_t MOST_BYTES = 1 << 20;  // of a request that names no limit of its own
  struct Operation {
    Handler handler;
    bool needsPlayer;
    bool needsStaff = false;
    size_t mostBytes = MOST_BYTES;
  };
  static std::map<std::string, Operation, std::less<>>& Operations();
  static std::vector<std::string>& Tables();
  static std::vector<BackendColumn>& Columns();
  static std::vector<std::string>& Indexes();

 private:
  bool IsStaff(const std::string& playerId);
  void MakeTables();
  bool Open();  // once; false while another program holds the file
  Database data_;
  bool isOpen_ = false;
  std::unique_ptr<WorldClock> world_;
  int64_t deviceWasAhead_ = 0;  // when this run began
  std::atomic<int64_t> deviceIsAhead_{0};
};

// What was answered to requests that may come twice, because their first answer got lost.
struct BackendAnswers {
  static std::optional<std::string> Find(BackendCall& call, const std::string& requestId);
  static void Keep(BackendCall& call, const std::string& requestId, const std::string& answer);
};

// Serves one kind of request. It stands in the source file of the request, which CMake finds by itself:
//
//   static const BackendRow<GetTitleData> serves([](BackendCall& call, const GetTitleData& request) { ... });
//
// A request that must not count twice has a field "std::string requestId = NewGuid();". Sent again, it changes nothing
// and gets the first answer. One that may be long says so: "static constexpr size_t MOST_BYTES".
template <class Request>
struct BackendRow {
  using Answer = typename Request::Answer;
  enum Who { PlayersOnly, Anybody, StaffOnly };
  static constexpr size_t MostBytes() {
    if constexpr (requires { Request::MOST_BYTES; }) return Request::MOST_BYTES;
    return BackendServer::MOST_BYTES;
  }
  explicit BackendRow(Answer (*serve)(BackendCall&, const Request&), Who who = PlayersOnly) {
    BackendServer::Operations()[TypeOf<Request>().name] = {
        [serve](BackendCall& call, const std::string& values) {
          Request request;
          std::string fault;
          if (!FromJson(values, request, &fault)) throw BackendFailure{BackendErrorCode::InvalidRequest, fault};
          if constexpr (requires { request.requestId; }) {
            if (auto known = BackendAnswers::Find(call, request.requestId)) return *known;
            std::string answer = ToJson(serve(call, request));
            BackendAnswers::Keep(call, request.requestId, answer);
            return answer;
          } else {
            return ToJson(serve(call, request));
          }
        },
        who != Anybody, who == StaffOnly, who == StaffOnly ? size_t(-1) : MostBytes()};
  }
};

// A statement that makes a table where it does not exist yet.
struct BackendTable {
  explicit BackendTable(std::string statement) { BackendServer::Tables().push_back(std::move(statement)); }
};

// Likewise an index, which may be over columns that its table got later.
struct BackendIndex {
  explicit BackendIndex(std::string statement) { BackendServer::Indexes().push_back(std::move(statement)); }
};
