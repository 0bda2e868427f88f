#pragma once
#include "engine/world/component.h"
#include "services/Backend.h"
#include "services/backend/MatchmakingRequests.h"

ENUM(MatchmakingStatus, int, None, CreateTicket, WaitingForPlayers, WaitingForMatch, Canceled, Matched)

// Waits for others in one of the server's queues, one search at a time. The league's fights find their opponents in
// another way (OpponentSearch.h).
class PfMatchmaking : public Component {
 public:
  static constexpr int DEFAULT_WAIT = 120;    // seconds
  static constexpr double BETWEEN_LOOKS = 6;  // seconds
  static constexpr int MOST_FAILURES = 10;    // then the search is over
  static PfMatchmaking& Instance();

  struct FindMatchRequest {
    std::string QueueName;
    std::optional<int> WaitTime;  // seconds
    std::string StringEqualityValue;
    double DifferenceValue = 0;
  };
  struct FindMatchResult {
    BackendError Error;
    std::string TicketID;
    DateTime CreatedDate;
    MatchmakingQueue Queue;
    bool IsSuccess() const { return !Error; }
  };
  // Ends an earlier search. Its success says that the player waits; what comes of it is told by the events.
  void FindMatch(const FindMatchRequest& request, Reply<const FindMatchResult&> answer);
  void CancelMatch(const std::string& queueName, Reply<const BackendError&> answer = {});
  void OnLogout() { Clear(); }

  const std::string& ActiveQueue() const { return queue_; }
  const std::string& ActiveTicketID() const { return ticket_; }
  MatchmakingStatus Status() const { return status_; }
  Event<MatchmakingStatus> OnStatusChanged;
  Event<const std::string&, const std::vector<GetMatch::Member>&> OnMatchStart;  // its id, and who takes part
  DESCRIBED_CLASS(PfMatchmaking)

 private:
  void Wait(const FindMatchRequest& request, const MatchmakingQueue& queue, Reply<const FindMatchResult&> answer);
  void Look();
  void Begin(const std::string& match);
  void TryAgain(const BackendError& error, std::function<void()> ask);
  void SetStatus(MatchmakingStatus status);
  void Clear();
  std::string queue_, ticket_;
  MatchmakingStatus status_ = MatchmakingStatus::None;
  int failures_ = 0;  // one after the other
  RoutineHandle next_;
};
