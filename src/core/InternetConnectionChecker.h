#pragma once
#include "engine/world/component.h"

// Whether the game's server can be reached: asked again and again while the game runs. Everybody else asks here.
class InternetConnectionChecker : public Component {
 public:
  static constexpr float CHECK_TIME = 10;     // seconds of the stage between two probes
  static constexpr double LONGEST_PROBE = 8;  // seconds; whoever is silent for so long is not there
  enum class CONNECTION_STATUS { UNDETERMINED, CONNECTED, DISCONNECTED };
  static Ref<InternetConnectionChecker> Instance;

  // Also after a forced check that finds what was known before.
  static Event<> OnInternetConnectionFound;
  static Event<> OnInternetConnectionLost;

  bool InternetAvailable() const { return currentConnectionStatus_ == CONNECTION_STATUS::CONNECTED; }
  bool Initialized() const { return initialized_; }
  bool DoingCheck() const { return doingCheck_; }
  bool PerformInternetCheck();  // false when one runs already
  void ForceCheck();            // forgets what was known and asks now
  void Reset();                 // forgets it and asks no more until then

  bool m_forceNoConnection = false;  // for developers
  DESCRIBED_CLASS(InternetConnectionChecker)

 protected:
  void OnCreate() override;
  void OnStart() override { PerformInternetCheck(); }
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void Finish(int probe, bool connected);
  CONNECTION_STATUS currentConnectionStatus_ = CONNECTION_STATUS::UNDETERMINED;
  bool initialized_ = false;
  bool doingCheck_ = false;
  float timer_ = 0;
  int probe_ = 0;  // answers to earlier ones are ignored
  RoutineHandle limit_;
};
