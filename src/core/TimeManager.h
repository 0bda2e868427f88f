#pragma once
#include "engine/base/date.h"
#include "engine/world/component.h"

// The one notion of "now" that timers, offers and events go by: the server's time as it was given at login, plus what
// has passed on the device since. Without the server, the device's time plus the difference that was last known.
class TimeManager : public Component {
 public:
  static constexpr const char* OFFSET_KEY = "TIME_OFFSET_SERVER";
  static constexpr const char* TIME_FORMAT = "dd/MM/yyyy HH:mm:ss";
  static Ref<TimeManager> Instance;

  // At the start of the game and again after each login. Until the server has answered, the time goes on as before.
  void Initialize();
  DateTime GetUTCNow() const { return DeviceClock::UtcNow(); }
  DateTime GetServerTime() const;

  bool IsInitialized = false;
  bool HasServerTime = false;    // the server told it when it was last asked
  float devOffsetInSeconds = 0;  // shown and set by developers; not part of the time
  DESCRIBED_CLASS(TimeManager)

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void SetBases(DateTime device, DateTime server, const char* how);
  void TakeStoredOffset();

  DateTime initialUnbiasedDeviceTime_ = DeviceClock::UtcNow();
  DateTime initialServerTime_ = initialUnbiasedDeviceTime_;
};
