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
  if (!way) way.reset(new BackendStandIn(answers_, network_, servers_));
  return *way;
}

void BackendStandIn::UsePreview(bool preview) {
  if (preview == IsPreview()) return;
  SignOut();
  if (preview && !servers_->preview) {
    servers_->preview = std::make_shared<BackendServer>(servers_->path + ".preview");
    servers_->preview->SetDeviceClockAhead(servers_->ahead);
  }
  server_ = preview ? servers_->preview : servers_->live;
}

void BackendStandIn::SetDeviceClockAhead(TimeSpan by) {
  servers_->ahead = by;
  for (auto& server : {servers_->live, servers_->preview})
    if (server) server->SetDeviceClockAhead(by);
}

BackendStandIn::~BackendStandIn() = default;

void BackendStandIn::Call(std::string operation, std::string values,
                          Reply<const BackendError&, const std::string&> reply) {
  WriteDown(operation);
  struct Exchange {
    BackendServer::Response response{{BackendErrorCode::NoConnection, "The server can't be reached"}, {}, {}};
    bool isDone = false;
  };
  auto exchange = std::make_shared<Exchange>();
  if (network_.IsUp() && !Fails()) {
    Background::Run(
        [exchange, server = server_, ticket = ticket_, operation = std::move(operation), values = std::move(values)] {
          exchange->response = server->Serve(ticket->playerId, operation, values);
          if (!exchange->response.signedInAs.empty()) ticket->playerId = exchange->response.signedInAs;
        },
        [exchange] { exchange->isDone = true; });
  } else {
    exchange->isDone = true;
  }
  Answer(
      [this, exchange, reply, ticket = ticket_](bool works) {
        auto& response = exchange->response;
        if (!response.error && (!works || !network_.IsUp()))
          response = {{BackendErrorCode::NoConnection, "The answer got lost"}, {}, {}};
        if (!response.signedInAs.empty() && ticket == ticket_) playerId_ = response.signedInAs;
        reply(response.error, response.answer);
      },
      [exchange] { return exchange->isDone; });
}

void BackendStandIn::SignOut() {
  WriteDown("SignOut");
  ticket_ = std::make_shared<Ticket>();
  playerId_.clear();
}
