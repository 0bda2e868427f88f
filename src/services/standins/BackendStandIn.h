#pragma once
#include "engine/base/date.h"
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
  void Call(std::string operation, std::string values, Reply<const BackendError&, const std::string&> reply,
            bool countsOnce) override;
  bool IsSignedIn() const override { return !playerId_.empty(); }
  std::string PlayerId() const override { return playerId_; }
  void SignOut() override;
  BackendServer& Server() { return *server_; }
  // Signs out and goes to the other server: the players', or the one on which the staff tries things out, which has
  // players of its own.
  void UsePreview(bool preview);
  bool IsPreview() const { return server_ != servers_->live; }
  // The way on which somebody else on this machine signs in, beside the player. Each has his own.
  BackendStandIn& WayOf(const std::string& whom);
  void SetDeviceClockAhead(TimeSpan by);

 private:
  struct Ticket;
  struct Exchange;
  struct Servers {
    std::string path;
    std::shared_ptr<BackendServer> live, preview;  // the second once it is needed
    TimeSpan ahead{};
  };
  BackendStandIn(AnswerQueue& queue, Network& network, std::shared_ptr<Servers> servers);
  void Send(const std::shared_ptr<Exchange>& exchange);
  AnswerQueue& answers_;
  Network& network_;
  std::shared_ptr<Servers> servers_;
  std::shared_ptr<BackendServer> server_;  // shared with requests that are still on their way
  std::shared_ptr<Ticket> ticket_;
  std::string playerId_;
  std::map<std::string, std::unique_ptr<BackendStandIn>> ways_;
};
