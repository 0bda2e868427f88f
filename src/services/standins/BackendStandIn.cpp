/*
 * Carries requests to a BackendServer in this process and plays the connection in between. Call
 * packs a request into an Exchange, Send has it served in the background, and the callback given
 * to Answer passes the result on, or treats it as lost when the connection is down by then. Server
 * and ticket are taken at Call, so SignOut and UsePreview change only what is asked later.
 */
#include "services/standins/BackendStandIn.h"

#include "engine/files/background.h"
#include "services/backend/BackendServer.h"

// Who the server takes the caller for; only the background thread reads and changes it, so that a request which follows
// a login at once is already that player's.
struct BackendStandIn::Ticket {
  std::string playerId;
};

BackendStandIn::BackendStandIn(AnswerQueue& queue, Network& network, const std::string& path)
    : BackendStandIn(queue, network, std::make_shared<Servers>(path, std::make_shared<BackendServer>(path))) {}

BackendStandIn::BackendStandIn(AnswerQueue& queue, Network& network, std::shared_ptr<Servers> servers)
    : StandIn(queue),
      answers_(queue),
      network_(network),
      servers_(std::move(servers)),
      server_(servers_->live),
      ticket_(std::make_shared<Ticket>()) {}

BackendStandIn& BackendStandIn::WayOf(const std::string& whom) {
  auto& way = ways_[whom];
  // Made at the first call and kept for later ones. It shares the servers but begins signed out
  // and on the live one, whichever this way uses.
  if (!way) way.reset(new BackendStandIn(answers_, network_, servers_));
  return *way;
}

void BackendStandIn::UsePreview(bool preview) {
  if (preview == IsPreview()) return;
  // An id holds for one server only, so nobody stays signed in across the change.
  SignOut();
  if (preview && !servers_->preview) {
    servers_->preview = std::make_shared<BackendServer>(servers_->path + ".preview");
    servers_->preview->SetDeviceClockAhead(servers_->ahead);
  }
  server_ = preview ? servers_->preview : servers_->live;
}

void BackendStandIn::SetDeviceClockAhead(TimeSpan by) {
  // Remembered as well, because the preview server may be made later and takes it over then.
  servers_->ahead = by;
  for (auto& server : {servers_->live, servers_->preview})
    if (server) server->SetDeviceClockAhead(by);
}

BackendStandIn::~BackendStandIn() = default;

struct BackendStandIn::Exchange {
  std::string operation, values;
  Reply<const BackendError&, const std::string&> reply;
  int repeats;  // that are left
  // Whoever signs in meanwhile has not asked for it.
  std::shared_ptr<BackendServer> server;
  std::shared_ptr<Ticket> ticket;
  BackendServer::Response response{};
  bool isDone = false, wasLost = false;
  double spent = 0;  // seconds
};

void BackendStandIn::Call(std::string operation, std::string values,
                          Reply<const BackendError&, const std::string&> reply, bool countsOnce) {
  constexpr int MOST_REPEATS = 4;
  Send(std::make_shared<Exchange>(Exchange{std::move(operation), std::move(values), std::move(reply),
                                           countsOnce ? MOST_REPEATS : 0, server_, ticket_}));
}

void BackendStandIn::Send(const std::shared_ptr<Exchange>& exchange) {
  // Seconds. Whoever waits gives up after twenty, and is to hear what came of it before that.
  constexpr double BETWEEN_REPEATS = 2, LONGEST_EXCHANGE = 18;
  WriteDown(exchange->operation);
  // Stands as the answer if the request never sets out; otherwise Serve's response replaces it.
  exchange->response = {{BackendErrorCode::NoConnection, "The server can't be reached"}, {}, {}};
  exchange->isDone = !network_.IsUp() || !IsHeard();
  if (!exchange->isDone)
    Background::Run(
        [exchange] {
          // Looked up when the work runs, not when it is queued: a login queued before has filled
          // in the id by then.
          std::string& caller = exchange->ticket->playerId;
          exchange->response = exchange->server->Serve(caller, exchange->operation, exchange->values);
          if (!exchange->response.signedInAs.empty()) caller = exchange->response.signedInAs;
        },
        [exchange] { exchange->isDone = true; });
  Answer(
      [this, exchange](bool works) {
        auto& response = exchange->response;
        if (!response.error && (!works || !network_.IsUp())) {
          response = {{BackendErrorCode::NoConnection, "The answer got lost"}, {}, {}};
          exchange->wasLost = true;
        }
        // Once an answer was lost, nobody knows whether the request was carried out, even if a
        // later try does not get through. A request that never set out is not repeated.
        bool isUnknown = exchange->wasLost && response.error.code == BackendErrorCode::NoConnection;
        exchange->spent += delay + BETWEEN_REPEATS;
        // The sum is when another try would end. With a delay of 3 seconds, tries end at 3, 8 and
        // 13; a fourth would end at 18, which is no longer below the limit.
        if (isUnknown && exchange->spent + delay < LONGEST_EXCHANGE && exchange->repeats-- > 0)
          return answers_.Add({exchange.get(), BETWEEN_REPEATS, nullptr, [this, exchange] { Send(exchange); }});
        // After a SignOut the ticket is another one, and a late login must not sign the player in
        // again. It is set before the reply, which may already ask IsSignedIn.
        if (!response.signedInAs.empty() && exchange->ticket == ticket_) playerId_ = response.signedInAs;
        exchange->reply(response.error, response.answer);
      },
      [exchange] { return exchange->isDone; });
}

void BackendStandIn::SignOut() {
  WriteDown("SignOut");
  // A new ticket rather than an emptied one: requests on their way keep the old one and are still
  // served as that player's.
  ticket_ = std::make_shared<Ticket>();
  playerId_.clear();
}
