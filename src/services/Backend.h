#pragma once
#include "engine/files/json.h"
#include "services/Reply.h"

ENUM(BackendErrorCode, int, Success = 0, Unknown = 1, NoConnection = 2, InvalidRequest = 3, AccountNotFound = 4,
     AccountBanned = 5, ItemNotFound = 1047, FunctionFailed = 1210, InvalidAuthToken = 1326, FunctionTimeout = 1470)

struct BackendError {
  BackendErrorCode code = BackendErrorCode::Success;
  std::string message;
  explicit operator bool() const { return code != BackendErrorCode::Success; }
};

template <class Answer>
struct BackendResult {
  BackendError error;
  Answer answer;  // as made when it failed
  bool IsSuccess() const { return !error; }
};

// The game's server. A request is a described record that names its answer:
//
//   struct GetTitleData { std::vector<std::string> keys; struct Answer { ... }; DESCRIBED(GetTitleData) };
//   Services::Get().backend.Ask(GetTitleData{{"GAMEVARS"}}, {this, [this](const auto& result) { ... }});
//
// It is made for the player whose city is on the screen, and only he hears the answer. Between two cities it fails as
// without a connection, unless it says that it concerns no city, or helps to choose one:
//
//   static constexpr bool BEFORE_CITY = true;
class Backend {
 public:
  virtual ~Backend() = default;
  // Plugged in by whoever knows (online/WhoPlays.h); without it everybody may ask for everything.
  struct Player {
    std::string (*id)();
    bool (*isSettled)();
  };
  std::optional<Player> player;

  template <class Request>
  void Ask(const Request& request, Reply<const BackendResult<typename Request::Answer>&> reply = {}) {
    auto read = [reply](const BackendError& error, const std::string& answer) {
      BackendResult<typename Request::Answer> result{error, {}};
      std::string fault;
      if (!error && !FromJson(answer, result.answer, &fault)) result = {{BackendErrorCode::Unknown, fault}, {}};
      reply(result);
    };
    constexpr bool COUNTS_ONCE = requires(Request sent) { sent.requestId; };
    if constexpr (requires { Request::BEFORE_CITY; })
      Call(TypeOf<Request>().name, ToJson(request), read, COUNTS_ONCE);
    else
      CallForPlayer(TypeOf<Request>().name, ToJson(request), read, COUNTS_ONCE);
  }
  // A request by its name, with its values and its answer as JSON. One that counts once, however often it is sent, is
  // sent again when its answer got lost: nobody is told that something failed which was done.
  virtual void Call(std::string operation, std::string values, Reply<const BackendError&, const std::string&> reply,
                    bool countsOnce) = 0;

  // Signing in is a request; from its success on, all others are made as that player.
  virtual bool IsSignedIn() const = 0;
  virtual std::string PlayerId() const = 0;
  virtual void SignOut() = 0;

 private:
  void CallForPlayer(std::string operation, std::string values, Reply<const BackendError&, const std::string&> reply,
                     bool countsOnce);
};
