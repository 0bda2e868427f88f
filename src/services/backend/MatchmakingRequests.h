#pragma once
#include "engine/base/date.h"

// Who wants to meet others waits in a queue with a ticket. Queues stand in assets/backend/MatchmakingQueues.csv.
struct MatchmakingQueue {
  std::string name;
  int maxMatchSize = 2;
  int teams = 0;                // 0: everybody for himself
  bool stringEquality = false;  // only those with the same text meet
  double valueDifference = 0;   // the farthest that numbers may lie apart; 0: any do
  DESCRIBED(MatchmakingQueue)
};

struct GetMatchmakingList {
  struct Answer {
    std::vector<MatchmakingQueue> queues;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetMatchmakingList)
};
struct GetMatchmakingQueue {
  std::string QueueName;
  struct Answer {
    MatchmakingQueue queue;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetMatchmakingQueue)
};

struct CreateMatchmakingTicket {
  std::string QueueName;
  int GiveUpAfterSeconds = 120;
  std::string stringEquality;
  double value = 0;
  std::string attributes;  // for the others in the match
  struct Answer {
    std::string TicketId;
    DESCRIBED(Answer)
  };
  DESCRIBED(CreateMatchmakingTicket)
};
struct GetMatchmakingTicket {
  std::string QueueName;
  std::string TicketId;
  struct Answer {
    std::string Status;  // "WaitingForMatch", "Matched" or "Canceled"
    std::string MatchId;
    DateTime Created;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetMatchmakingTicket)
};
struct GetMatch {
  std::string QueueName;
  std::string MatchId;
  struct Member {
    std::string playerId;
    std::string attributes;
    int team = 0;
    DESCRIBED(Member)
  };
  struct Answer {
    std::vector<Member> Members;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetMatch)
};
struct CancelMatchmakingTickets {
  std::string QueueName;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(CancelMatchmakingTickets)
};
