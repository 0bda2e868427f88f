#include "core/InternetConnectionChecker.h"

#include "data/player/DeveloperMode.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "services/Backend.h"
#include "services/Network.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

Event<> InternetConnectionChecker::OnInternetConnectionFound;
Event<> InternetConnectionChecker::OnInternetConnectionLost;

DESCRIBE(InternetConnectionChecker) {
  type.Base<Component>();
  FIELDS(m_forceNoConnection);
}

Ref<InternetConnectionChecker> InternetConnectionChecker::Instance;

void InternetConnectionChecker::OnCreate() {
  Instance = this;
  m_forceNoConnection &= DeveloperMode::DeveloperMenuEnabled();
  Scenes::Keep(*object);
}

void InternetConnectionChecker::OnDestroy() {
  OnInternetConnectionFound.Clear();
  OnInternetConnectionLost.Clear();
}

void InternetConnectionChecker::OnFrame() {
  if (doingCheck_) return;
  timer_ -= Step();
  if (timer_ < 0) PerformInternetCheck();
}

bool InternetConnectionChecker::PerformInternetCheck() {
  if (m_forceNoConnection || doingCheck_) return false;
  doingCheck_ = true;
  timer_ = CHECK_TIME;
  int probe = ++probe_;
  limit_ = After(LONGEST_PROBE, [this, probe] { Finish(probe, false); });
  Ask(probe, MOST_QUESTIONS);
  return true;
}

// The smallest question that the server answers. One that fails now and then is no lost connection.
void InternetConnectionChecker::Ask(int probe, int questionsLeft) {
  Services& outside = Services::Get();
  auto take = [this, probe, questionsLeft, &outside](const auto& result) {
    if (probe != probe_ || !doingCheck_) return;
    if (result.IsSuccess()) return Finish(probe, true);
    if (questionsLeft <= 1 || !outside.network.IsUp()) {
      Log::Warning("[Internet Connection Checker] {0}", result.error.message);
      return Finish(probe, false);
    }
    again_ = After(BETWEEN_QUESTIONS, [this, probe, questionsLeft] { Ask(probe, questionsLeft - 1); });
  };
  outside.backend.Ask(GetServerTime{}, {this, take});
}

void InternetConnectionChecker::Finish(int probe, bool connected) {
  if (probe != probe_ || !doingCheck_) return;
  limit_.Stop();
  again_.Stop();
  initialized_ = true;
  doingCheck_ = false;
  auto status = connected ? CONNECTION_STATUS::CONNECTED : CONNECTION_STATUS::DISCONNECTED;
  if (std::exchange(currentConnectionStatus_, status) == status) return;
  Log::Info(connected ? "<color=blue>Connection found</color>" : "<color=blue>Connection lost</color>");
  (connected ? OnInternetConnectionFound : OnInternetConnectionLost).Raise();
}

void InternetConnectionChecker::ForceCheck() {
  Reset();
  PerformInternetCheck();
}

void InternetConnectionChecker::Reset() {
  ++probe_;
  limit_.Stop();
  again_.Stop();
  doingCheck_ = false;
  currentConnectionStatus_ = CONNECTION_STATUS::UNDETERMINED;
  timer_ = std::numeric_limits<float>::max();
}
