#include "core/CrashControl.h"

#include "engine/files/preferences.h"
#include "engine/world/scenes.h"

DESCRIBE(CrashControl) { type.Base<Component>(); }

namespace {
constexpr const char* KEY = "GameKilled";
enum { FOREGROUND, BACKGROUND, QUIT };
}  // namespace

Ref<CrashControl> CrashControl::Instance;

void CrashControl::OnCreate() {
  Instance = this;
  Scenes::Keep(*object);
}

void CrashControl::Init() {
  int last = Preferences::GetInt(KEY, -1);
  lastGameCrashed = last == FOREGROUND;
  lastGameKilled = last == BACKGROUND;
  lastGameClosedWithApplicationQuit = last == QUIT;
  initCrashControl_ = true;
  SetPayerPref(FOREGROUND);
}

void CrashControl::SetPayerPref(int value) {
  Preferences::SetInt(KEY, value);
  Preferences::Flush();
}

void CrashControl::OnPause(bool paused) {
  if (initCrashControl_) SetPayerPref(paused ? BACKGROUND : FOREGROUND);
}

void CrashControl::OnQuit() { SetPayerPref(QUIT); }
