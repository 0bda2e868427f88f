/*
 * Keeps a pair of moments, one by the device's clock and one by the server's, and derives the
 * server time by adding what the device clock has advanced since. Initialize gets the pair from
 * the backend when signed in; otherwise TakeStoredOffset rebuilds it from the difference that the
 * last successful answer left in the preferences. Both end in SetBases. OnCreate also lends this
 * clock to CurrentGame, and OnDestroy takes it back.
 */
#include "core/TimeManager.h"

#include "core/InternetConnectionChecker.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"
#include "services/Backend.h"
#include "services/Network.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

DESCRIBE(TimeManager) { type.Base<Component>(); }

namespace {
constexpr float ASKS_AGAIN_AFTER = 30;  // seconds
}

Ref<TimeManager> TimeManager::Instance;

void TimeManager::OnCreate() {
  Instance = this;
  Scenes::Keep(*object);
  Every(ASKS_AGAIN_AFTER, [this] {  // one answer got lost; without the time there is no season, for one
    // An estimate from the stored offset leaves HasServerTime false, so the question is still
    // repeated once the player is signed in.
    bool isOwed = !HasServerTime && Services::Exist() && Services::Get().backend.IsSignedIn();
    if (isOwed && Services::Get().network.IsUp()) Initialize();
  });
  CurrentGame::serverClock = [this] { return GetServerTime(); };
  CurrentGame::hasServerTime = [this] { return HasServerTime; };
}

void TimeManager::OnDestroy() {
  // The functions in CurrentGame hold this object and must go with it, unless a newer instance has
  // already put in its own.
  if (Instance.GetEvenIfEnded() != this) return;
  CurrentGame::serverClock = nullptr;
  CurrentGame::hasServerTime = nullptr;
}

DateTime TimeManager::GetServerTime() const {
  if (!IsInitialized) return GetUTCNow();
  // With bases of 12:00:00 on the device and 12:00:05 on the server, a device clock of 12:01:00
  // gives 12:01:05.
  return initialServerTime_.AddSeconds((GetUTCNow() - initialUnbiasedDeviceTime_).TotalSeconds());
}

void TimeManager::Initialize() {
  if (!Services::Exist() || !Services::Get().backend.IsSignedIn()) return TakeStoredOffset();
  DateTime asked = GetUTCNow();
  Services::Get().backend.Ask(
      ::GetServerTime{}, {this, [this, asked](const BackendResult<::GetServerTime::Answer>& result) {
                            // A failed answer lowers only this flag: the bases stay, and the
                            // repeated check in OnCreate asks again.
                            HasServerTime = result.IsSuccess();
                            if (!HasServerTime)
                              return Log::Error("[ERROR] The server did not tell its time: {0}", result.error.message);
                            SetBases(asked, result.answer.time, "Online Init, Server Time");
                            Preferences::SetText(OFFSET_KEY,
                                                 (initialServerTime_ - initialUnbiasedDeviceTime_).ToString());
                            Preferences::Flush();
                          }});
}

void TimeManager::TakeStoredOffset() {
  std::string stored = Preferences::GetText(OFFSET_KEY);
  if (stored.empty()) {
    const InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
    // Having no offset is an error only when there is no probe, or when it has finished without
    // reaching the server. Otherwise a login may still bring the time.
    bool mayStillSignIn = probe && (!probe->Initialized() || probe->InternetAvailable());
    if (!mayStillSignIn) Log::Error("[ERROR] We are offline and have no server offset data!");
    return;
  }
  TimeSpan offset;
  if (!TypeOf<TimeSpan>().fromText(&offset, stored)) return Log::Error("Failed to parse time span: {0}", stored);
  HasServerTime = false;
  DateTime now = GetUTCNow();
  SetBases(now, now + offset, "Offline Init, Server Time (Estimated)");
}

void TimeManager::SetBases(DateTime device, DateTime server, const char* how) {
  initialUnbiasedDeviceTime_ = device;
  initialServerTime_ = server;
  IsInitialized = true;
  Log::Info("<color=green>[TimeManager]: {0}: {1}, Plugin Time: {2}, Offset: {3}</color>", how,
            server.Format(TIME_FORMAT), device.Format(TIME_FORMAT), (server - device).ToString());
}
