/*
 * Brings waiting players together by means of tickets in the database. Creating a ticket only
 * stores it; the search for others runs when somebody reads a ticket, so clients have to keep
 * asking. Such a reading first cancels what has waited too long, then tries to fill a match, then
 * reports the state. A match has no table of its own: it is the set of tickets that share a value
 * in the column meeting, and readMatch gathers its members from there.
 */
#include "services/backend/MatchmakingRequests.h"

#include "engine/base/guid.h"
#include "engine/files/assets.h"
#include "services/backend/BackendServer.h"

DESCRIBE(MatchmakingQueue) { FIELDS(name, maxMatchSize, teams, stringEquality, valueDifference); }
DESCRIBE(GetMatchmakingList) {}
DESCRIBE(GetMatchmakingList::Answer) { FIELDS(queues); }
DESCRIBE(GetMatchmakingQueue) { FIELDS(QueueName); }
DESCRIBE(GetMatchmakingQueue::Answer) { FIELDS(queue); }
DESCRIBE(CreateMatchmakingTicket) { FIELDS(QueueName, GiveUpAfterSeconds, stringEquality, value, attributes); }
DESCRIBE(CreateMatchmakingTicket::Answer) { FIELDS(TicketId); }
DESCRIBE(GetMatchmakingTicket) { FIELDS(QueueName, TicketId); }
DESCRIBE(GetMatchmakingTicket::Answer) { FIELDS(Status, MatchId, Created); }
DESCRIBE(GetMatch) { FIELDS(QueueName, MatchId); }
DESCRIBE(GetMatch::Member) { FIELDS(playerId, attributes, team); }
DESCRIBE(GetMatch::Answer) { FIELDS(Members); }
DESCRIBE(CancelMatchmakingTickets) { FIELDS(QueueName); }
DESCRIBE(CancelMatchmakingTickets::Answer) {}

namespace {
// These words are both stored in the tickets and sent to the client as Status, so changing one
// would leave stored tickets that no query here finds.
constexpr const char *WAITING = "WaitingForMatch", *MATCHED = "Matched", *CANCELED = "Canceled";
constexpr int LONGEST_WAIT = 600;  // seconds
const BackendTable tickets(
    "CREATE TABLE IF NOT EXISTS tickets (ticket TEXT PRIMARY KEY, player TEXT NOT NULL, queue TEXT NOT NULL, "
    "created INTEGER NOT NULL, until INTEGER NOT NULL, text TEXT NOT NULL, value REAL NOT NULL, "
    "attributes TEXT NOT NULL, status TEXT NOT NULL, meeting TEXT NOT NULL DEFAULT '', team INTEGER NOT NULL DEFAULT "
    "0)");

MatchmakingQueue FindQueue(const std::string& name) {
  for (const MatchmakingQueue& queue : Assets::LoadTable<MatchmakingQueue>("backend/MatchmakingQueues"))
    if (queue.name == name) return queue;
  throw BackendFailure{BackendErrorCode::ItemNotFound, "There is no queue of that name"};
}

// Whoever waits longest and whom the queue's rules let meet the one who asks; a match begins when it is full.
void Match(BackendCall& call, const MatchmakingQueue& queue, const std::string& ticket) {
  std::vector<std::string> members;
  // The row own is the ticket that asks, and other runs over the candidates, itself included. If
  // own is unknown or no longer waiting, nothing comes back. A rule whose parameter is 0 is
  // switched off. Values are compared with the asker's only: at a difference of 5, an asker with
  // 10 can meet 6 and 14. The first sort key is 0 for the asker's ticket and 1 for others, so
  // LIMIT never cuts it off.
  call.data.Each(
      "SELECT other.ticket FROM tickets AS own JOIN tickets AS other ON other.queue = own.queue "
      "WHERE own.ticket = ? AND own.status = ? AND other.status = own.status "
      "AND (other.ticket = own.ticket OR other.player <> own.player) AND (? = 0 OR other.text = own.text) "
      "AND (? = 0 OR abs(other.value - own.value) <= ?) ORDER BY other.ticket <> own.ticket, other.created LIMIT ?",
      {ticket, std::string(WAITING), int64_t(queue.stringEquality), queue.valueDifference, queue.valueDifference,
       int64_t(queue.maxMatchSize)},
      [&](const Database::Row& row) { members.push_back(row.Text(0)); });
  // Too few so far: nothing is written, and all of them stay waiting for a later reading.
  if (int(members.size()) < queue.maxMatchSize) return;
  std::string match = NewGuid();
  // Teams are dealt in turn: four members and two teams give 0, 1, 0, 1, with the asker in team 0.
  // The test for teams above 0 also avoids a remainder by zero.
  for (size_t i = 0; i < members.size(); ++i)
    call.data.Run("UPDATE tickets SET status = ?, meeting = ?, team = ? WHERE ticket = ?",
                  {std::string(MATCHED), match, int64_t(queue.teams > 0 ? i % size_t(queue.teams) : 0), members[i]});
}

// Covers the tickets of all players and queues, not just the caller's. It has to run before Match,
// or a ticket past its time could still be drawn into a match.
void GiveUpWaiting(BackendCall& call) {
  call.data.Run("UPDATE tickets SET status = ? WHERE status = ? AND until < ?",
                {std::string(CANCELED), std::string(WAITING), call.server.Now().ticks});
}

const BackendRow<GetMatchmakingList> listQueues([](BackendCall&, const GetMatchmakingList&) {
  return GetMatchmakingList::Answer{Assets::LoadTable<MatchmakingQueue>("backend/MatchmakingQueues")};
});
const BackendRow<GetMatchmakingQueue> getQueue([](BackendCall&, const GetMatchmakingQueue& request) {
  return GetMatchmakingQueue::Answer{FindQueue(request.QueueName)};
});

const BackendRow<CreateMatchmakingTicket> createTicket([](BackendCall& call, const CreateMatchmakingTicket& request) {
  MatchmakingQueue queue = FindQueue(request.QueueName);
  DateTime now = call.server.Now();
  std::string ticket = NewGuid();
  // The wait is held between 0 and LONGEST_WAIT: a wish for 3600 seconds becomes 600, and one for
  // -5 becomes 0. The columns meeting and team are left to their defaults until Match fills them.
  call.data.Run(
      "INSERT INTO tickets (ticket, player, queue, created, until, text, value, attributes, status) "
      "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {ticket, call.playerId, queue.name, now.ticks,
       now.AddSeconds(std::clamp(request.GiveUpAfterSeconds, 0, LONGEST_WAIT)).ticks, request.stringEquality,
       request.value, request.attributes, std::string(WAITING)});
  return CreateMatchmakingTicket::Answer{ticket};
});

const BackendRow<GetMatchmakingTicket> readTicket([](BackendCall& call, const GetMatchmakingTicket& request) {
  GiveUpWaiting(call);
  Match(call, FindQueue(request.QueueName), request.TicketId);
  GetMatchmakingTicket::Answer answer;
  call.data.Each("SELECT status, meeting, created FROM tickets WHERE ticket = ? AND player = ?",
                 {request.TicketId, call.playerId}, [&](const Database::Row& row) {
                   answer = {row.Text(0), row.Text(1), DateTime(row.Integer(2), DateKind::Utc)};
                 });
  // A stored status is one of the three words and never empty, so an empty one here means that no
  // row was found.
  if (answer.Status.empty()) throw BackendFailure{BackendErrorCode::ItemNotFound, "He has no such ticket"};
  return answer;
});

const BackendRow<GetMatch> readMatch([](BackendCall& call, const GetMatch& request) {
  GetMatch::Answer answer;
  bool takesPart = false;
  // Tickets without a match have an empty meeting, so an empty MatchId would otherwise gather all
  // the unmatched tickets of the queue as if they were one match.
  if (!request.MatchId.empty())
    call.data.Each(
        "SELECT player, attributes, team FROM tickets WHERE meeting = ? AND queue = ? ORDER BY team, created",
        {request.MatchId, request.QueueName}, [&](const Database::Row& row) {
          answer.Members.push_back({row.Text(0), row.Text(1), int(row.Integer(2))});
          takesPart |= answer.Members.back().playerId == call.playerId;
        });
  // An unknown match and one without the caller give the same failure, so an outsider doesn't
  // learn whether it exists.
  if (!takesPart) throw BackendFailure{BackendErrorCode::ItemNotFound, "He takes part in no such match"};
  return answer;
});

const BackendRow<CancelMatchmakingTickets> cancelTickets([](BackendCall& call,
                                                            const CancelMatchmakingTickets& request) {
  // Only waiting tickets change; one that is already matched keeps its match. Having none to
  // cancel is no failure.
  call.data.Run("UPDATE tickets SET status = ? WHERE player = ? AND queue = ? AND status = ?",
                {std::string(CANCELED), call.playerId, request.QueueName, std::string(WAITING)});
  return CancelMatchmakingTickets::Answer{};
});
}  // namespace
