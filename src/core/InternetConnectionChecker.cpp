/*
 * Asks the backend for its time at intervals and turns the outcome into a connection status,
 * raising an event when that status changes. OnFrame counts down to the next probe, and
 * PerformInternetCheck sends it with a number and a time limit. The answer or the limit, whichever
 * comes first, settles the probe in Finish.
 */
#include "core/InternetConnectionChecker.h"

#include "data/player/DeveloperMode.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "services/Backend.h"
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
  // A flag that was loaded as set survives only where the developer menu is enabled.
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
  auto take = [this, probe](const auto& result) {
    if (!result.IsSuccess()) Log::Error("[Internet Connection Checker] {0}", result.error.message);
    Finish(probe, result.IsSuccess());
  };
  Services::Get().backend.Ask(GetServerTime{}, {this, take});  // the smallest question that it answers
  return true;
}

void InternetConnectionChecker::Finish(int probe, bool connected) {
  // The first to arrive clears doingCheck_, so the later one stops here, as does an answer to a
  // probe that Reset has outdated by raising probe_.
  if (probe != probe_ || !doingCheck_) return;
  limit_.Stop();
  initialized_ = true;
  doingCheck_ = false;
  auto status = connected ? CONNECTION_STATUS::CONNECTED : CONNECTION_STATUS::DISCONNECTED;
  // After Reset the old status is UNDETERMINED, so the next result raises an event whichever way
  // it turns out.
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
  doingCheck_ = false;
  currentConnectionStatus_ = CONNECTION_STATUS::UNDETERMINED;
  // Taking a frame's step from so large a float leaves it unchanged, so OnFrame starts no probe by
  // itself.
  timer_ = std::numeric_limits<float>::max();
}
