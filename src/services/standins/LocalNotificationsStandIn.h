#pragma once
#include "engine/base/date.h"
#include "services/LocalNotifications.h"
#include "services/standins/StandIn.h"

// Keeps what is scheduled; nothing pops up on this machine.
class LocalNotificationsStandIn final : public LocalNotifications, public StandIn {
 public:
  struct Scheduled {
    int id;
    DateTime at;
    std::string title, body;
  };
  using StandIn::StandIn;
  void AskPermission(Reply<bool> allowed) override;
  int Schedule(double inSeconds, std::string title, std::string body) override;
  void Cancel(int id) override;

  // Those whose time has come were shown, unless they had been cancelled.
  std::vector<Scheduled> Waiting() const;
  std::vector<Scheduled> Shown() const;

 private:
  std::vector<Scheduled> all_;
  int lastId_ = 0;
};
