#pragma once
#include "engine/world/component.h"

// Remembers how the last run ended: it quit, it was killed, or it broke down, which it leaves a mark of.
class CrashControl : public Component {
 public:
  static Ref<CrashControl> Instance;

  void Init();  // in the last step of the start-up; from then on this run is watched
  static void SetPayerPref(int value);
  static void MarkBreakdown();  // safe in the middle of one
  void OnNewStart();            // the game begins anew by itself, and the player has left nothing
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
