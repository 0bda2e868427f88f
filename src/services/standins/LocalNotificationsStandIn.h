#pragma once
#include "engine/base/date.h"
#include "services/LocalNotifications.h"
#include "services/standins/StandIn.h"

// Keeps what is scheduled. In a game that somebody plays it reaches his desktop, where the session shows notifications.
class LocalNotificationsStandIn final : public LocalNotifications, public StandIn {
 public:
  struct Scheduled {
    int id;
    DateTime at;
    std::string title, body;
  };
  using StandIn::StandIn;
  void AskPermission(Reply<bool> allowed) override;
  bool ReachThePlayer() override;
  int Schedule(double inSeconds, std::string title, std::string body) override;
  void Cancel(int id) override;
  void CancelDisplayed() override;

  // Those whose time has come were shown, unless they had been cancelled.
  std::vector<Scheduled> Waiting() const;
  std::vector<Scheduled> Shown() const;

  // For whoever runs the game: with a desktop, what waits is left to it when the player turns away, and taken back when
  // he returns.
  void UseDesktop(std::string folder);
  void PlayerLeaves();
  void PlayerReturns();

 private:
  void LookForDesktop();
  std::vector<Scheduled> all_;
  int lastId_ = 0;
  std::string folder_;  // none: no desktop
  std::shared_ptr<std::optional<bool>> isThere_;
};
