#pragma once
#include "engine/world/component.h"

// Remembers how the last run ended: it quit, it was closed in the background, or it crashed.
class CrashControl : public Component {
 public:
  static Ref<CrashControl> Instance;

  void Init();  // in the last step of the start-up; from then on this run is watched
  static void SetPayerPref(int value);
  bool lastGameKilledOrQuit() const { return lastGameKilled || lastGameClosedWithApplicationQuit; }

  bool lastGameCrashed = false;
  bool lastGameKilled = false;
  bool lastGameClosedWithApplicationQuit = false;
  bool debugButtons = false;
  DESCRIBED_CLASS(CrashControl)

 protected:
  void OnCreate() override;
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  bool initCrashControl_ = false;
};
