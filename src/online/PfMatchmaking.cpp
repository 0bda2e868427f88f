/*
 * Runs one search for a match at a time, as a chain of requests. FindMatch cancels what waits in
 * the queue, fetches the queue's rules and lets Wait create a ticket; from then on Look asks for
 * the ticket's status every 6 seconds until it is matched or cancelled. Begin then fetches the
 * members and raises OnMatchStart. The ticket held in ticket_ marks the current search: answers
 * that belong to another one are dropped.
 */
#include "online/PfMatchmaking.h"

#include "core/Singleton.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "services/Services.h"

DESCRIBE(PfMatchmaking) { type.Base<Component>(); }

namespace {
Backend& Queues() { return Services::Get().backend; }

// What the others in the match get to know.
struct PfPlayerAttributes {
  std::string ProfileID;
  std::string MatchmakingStringEquality;
  // Unset when the queue doesn't compare values, which differs from a difference of 0.
  std::optional<double> ValueDifference;
  DESCRIBED(PfPlayerAttributes)
};
DESCRIBE(PfPlayerAttributes) { FIELDS(ProfileID, MatchmakingStringEquality, ValueDifference); }
}  // namespace

PfMatchmaking& PfMatchmaking::Instance() {
  static Ref<PfMatchmaking> instance;
  return *FindOrMake(instance, "PfMatchmaking");
}

void PfMatchmaking::FindMatch(const FindMatchRequest& request, Reply<const FindMatchResult&> answer) {
  // The new search starts only once the cancelling has succeeded. If it fails, the caller gets
  // that error and an earlier search goes on untouched.
  CancelMatch(request.QueueName, {this, [this, request, answer](const BackendError& error) {
                                    if (error) return answer({error, "", {}, {}});
                                    Queues().Ask(GetMatchmakingQueue{request.QueueName},
                                                 {this, [this, request, answer](const auto& found) {
                                                    if (!found.IsSuccess()) return answer({found.error, "", {}, {}});
                                                    Wait(request, found.answer.queue, answer);
                                                  }});
                                  }});
}

void PfMatchmaking::Wait(const FindMatchRequest& request, const MatchmakingQueue& queue,
                         Reply<const FindMatchResult&> answer) {
  // A wait time that is not given becomes 120 seconds; a given one, say 30, is sent as it is.
  CreateMatchmakingTicket wish{queue.name, request.WaitTime.value_or(DEFAULT_WAIT), "", request.DifferenceValue, ""};
  // Stays empty for a queue that doesn't match by text, and the attributes below repeat the same
  // value.
  if (queue.stringEquality) wish.stringEquality = request.StringEqualityValue;
  PfPlayerAttributes own{Queues().PlayerId(), wish.stringEquality, std::nullopt};
  if (queue.valueDifference > 0) own.ValueDifference = request.DifferenceValue;
  wish.attributes = ToJson(own);
  Queues().Ask(wish, {this, [this, queue, answer](const auto& made) {
                        if (!made.IsSuccess()) return answer({made.error, "", {}, {}});
                        // Queue and ticket are set before the status, so that whoever listens to
                        // the change can already read them. The caller's answer comes after that
                        // event.
                        queue_ = queue.name;
                        ticket_ = made.answer.TicketId;
                        SetStatus(MatchmakingStatus::CreateTicket);
                        next_ = After(BETWEEN_LOOKS, [this] { Look(); });
                        answer({{}, ticket_, CurrentGame::ServerTime(), queue});
                      }});
}

void PfMatchmaking::Look() {
  Queues().Ask(GetMatchmakingTicket{queue_, ticket_}, {this, [this, asked = ticket_](const auto& found) {
                                                         // Stopping the timer doesn't call back a request
                                                         // that is already out. Clear empties ticket_ and a
                                                         // new search replaces it, so a late answer no longer
                                                         // fits and must not touch the state.
                                                         if (asked != ticket_) return;  // that search has ended
                                                         if (!found.IsSuccess())
                                                           return TryAgain(found.error, [this] { Look(); });
                                                         // Only failures in a row count, so one answer that
                                                         // comes through starts the count anew.
                                                         failures_ = 0;
                                                         auto status =
                                                             EnumValue<MatchmakingStatus>(found.answer.Status);
                                                         // Comes before the general case because Begin sets
                                                         // the status itself and no further look may be
                                                         // planned.
                                                         if (status == MatchmakingStatus::Matched)
                                                           return Begin(found.answer.MatchId);
                                                         // A status that the enum doesn't know leaves the old
                                                         // one in place, and the looking goes on.
                                                         if (status) SetStatus(*status);
                                                         if (status == MatchmakingStatus::Canceled) return Clear();
                                                         next_ = After(BETWEEN_LOOKS, [this] { Look(); });
                                                       }});
}

void PfMatchmaking::Begin(const std::string& match) {
  // When Begin is repeated after a failure, the status is Matched already and no second event is
  // raised.
  SetStatus(MatchmakingStatus::Matched);
  Queues().Ask(GetMatch{queue_, match}, {this, [this, match, asked = ticket_](const auto& found) {
                                           // The search can be cancelled while the members are
                                           // being fetched; the match is then not announced.
                                           if (asked != ticket_) return;
                                           if (!found.IsSuccess())
                                             return TryAgain(found.error, [this, match] { Begin(match); });
                                           OnMatchStart.Raise(match, found.answer.Members);
                                         }});
}

// An answer that is lost is asked for again, for a while.
void PfMatchmaking::TryAgain(const BackendError& error, std::function<void()> ask) {
  Log::Warning(error.message);
  // Failures 1 to 9 each plan another try 6 seconds later, and the tenth ends the search. Look and
  // Begin share the count, but Begin starts from 0, since the look that led to it has just
  // succeeded.
  if (++failures_ < MOST_FAILURES) {
    next_ = After(BETWEEN_LOOKS, std::move(ask));
    return;
  }
  Log::Error("[ERROR] The server does not tell what came of the search in {0}", queue_);
  // Listeners hear of the end before Clear, while queue and ticket can still be read.
  SetStatus(MatchmakingStatus::Canceled);
  Clear();
}

void PfMatchmaking::CancelMatch(const std::string& queueName, Reply<const BackendError&> answer) {
  Queues().Ask(CancelMatchmakingTickets{queueName}, {this, [this, answer](const auto& cancelled) {
                                                       if (cancelled.IsSuccess()) {
                                                         // Without a search there is nothing to report, so a
                                                         // FindMatch from rest raises no Canceled. After a
                                                         // match the status is still Matched, and the next
                                                         // cancelling does raise it.
                                                         if (status_ != MatchmakingStatus::None)
                                                           SetStatus(MatchmakingStatus::Canceled);
                                                         Clear();
                                                       }
                                                       // Called after the clean-up, because FindMatch goes
                                                       // on from here with a new search and needs the old
                                                       // state gone.
                                                       answer(cancelled.error);
                                                     }});
}

void PfMatchmaking::SetStatus(MatchmakingStatus status) {
  // The new status is stored before the event, so listeners who ask Status() see it. Setting the
  // same status again raises nothing.
  if (std::exchange(status_, status) != status) OnStatusChanged.Raise(status);
}

void PfMatchmaking::Clear() {
  // Stops the planned look or retry, which would otherwise ask with an empty queue and ticket.
  next_.Stop();
  queue_.clear();
  ticket_.clear();
  failures_ = 0;
  // Set directly and not through SetStatus, so the return to None raises no event; this holds for
  // a logout too.
  status_ = MatchmakingStatus::None;
}
