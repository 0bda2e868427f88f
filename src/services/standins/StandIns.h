#pragma once
#include "services/Services.h"
#include "services/standins/AdvertsStandIn.h"
#include "services/standins/AnalyticsStandIn.h"
#include "services/standins/BackendStandIn.h"
#include "services/standins/CrashReportsStandIn.h"
#include "services/standins/DeviceStandIn.h"
#include "services/standins/GamesServiceStandIn.h"
#include "services/standins/LocalNotificationsStandIn.h"
#include "services/standins/NetworkStandIn.h"
#include "services/standins/PurchasesStandIn.h"
#include "services/standins/PushMessagesStandIn.h"
#include "services/standins/SharingStandIn.h"
#include "services/standins/SignInStandIn.h"
#include "services/standins/SupportStandIn.h"

// The whole outside world on one machine, in the data folder. While it lives, Services::Get() is this one.
class StandIns {
 public:
  StandIns();
  ~StandIns();
  StandIns(const StandIns&) = delete;

  // Hands over the answers that are due; once a frame.
  void Update(double seconds) { queue_.Update(seconds); }
  // Counts what is asked of all together from now on, and some answers go wrong.
  void Expect(std::vector<Mishap> mishaps) { queue_.Expect(std::move(mishaps)); }
  const std::vector<std::string>& Counted() const { return queue_.Counted(); }
  // The player turns the device's clock; the server's goes on.
  void TurnDeviceClock(double seconds);

 private:
  AnswerQueue queue_;

 public:
  NetworkStandIn network;
  DeviceStandIn device{queue_};
  LocalNotificationsStandIn notifications{queue_};
  PushMessagesStandIn push{queue_};
  SignInStandIn signIn{queue_};
  SharingStandIn sharing{queue_};
  AdvertsStandIn adverts{queue_, network};
  PurchasesStandIn purchases{queue_, network};
  SupportStandIn support{queue_, network};
  CrashReportsStandIn crashReports{queue_};
  AnalyticsStandIn analytics{queue_};
  BackendStandIn backend;
  GamesServiceStandIn games{queue_};

 private:
  Services services_{device,    network, notifications, push,      signIn,  sharing, adverts,
                     purchases, support, crashReports,  analytics, backend, games};
  double clockTurned_ = 0;
};
