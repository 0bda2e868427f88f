#pragma once
#include "services/Backend.h"
#include "services/Network.h"
#include "services/standins/StandIn.h"

class BackendServer;

// The way to the server on this machine. Requests are carried out in order on the background thread, so that a large
// upload never holds up a frame.
class BackendStandIn final : public Backend, public StandIn {
 public:
  BackendStandIn(AnswerQueue& queue, Network& network, const std::string& path);
  ~BackendStandIn() override;
  void Call(std::string operation, std::string values, Reply<const BackendError&, const std::string&> reply) override;
  bool IsSignedIn() const override { return !playerId_.empty(); }
  std::string PlayerId() const override { return playerId_; }
  void SignOut() override;
  BackendServer& Server() { return *server_; }
  // Another way to the same server, on which somebody else signs in. It lives as long as this one.
  BackendStandIn& OpenSession();

 private:
  struct Ticket;
  BackendStandIn(AnswerQueue& queue, Network& network, std::shared_ptr<BackendServer> server);
  AnswerQueue& answers_;
  Network& network_;
  std::shared_ptr<BackendServer> server_;  // shared with requests that are still on their way
  std::shared_ptr<Ticket> ticket_;
  std::string playerId_;
  std::vector<std::unique_ptr<BackendStandIn>> sessions_;
};
