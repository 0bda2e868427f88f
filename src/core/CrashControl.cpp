#include "core/CrashControl.h"

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/machine_clock.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"

DESCRIBE(CrashControl) { type.Base<Component>(); }

namespace {
constexpr const char* KEY = "GameKilled";
constexpr const char* MACHINE = "GameKilledOnMachine";  // its start at that time
enum { FOREGROUND, BACKGROUND, QUIT };
char markOfBreakdown[4096];  // a file; nothing may be allocated when it is written
}  // namespace

void CrashControl::MarkBreakdown() {
  if (int file = open(markOfBreakdown, O_CREAT | O_WRONLY | O_CLOEXEC, 0600); file >= 0) close(file);
}

Ref<CrashControl> CrashControl::Instance;

void CrashControl::OnCreate() {
  Instance = this;
  Scenes::Keep(*object);
}

void CrashControl::Init() {
  if (initCrashControl_) return;  // the game only comes back, and that says nothing of the last run
  int last = Preferences::GetInt(KEY, -1);
  std::string path = Files::DataFolder() + "/broken-down";
  if (path.size() < sizeof markOfBreakdown) std::copy(path.c_str(), path.c_str() + path.size() + 1, markOfBreakdown);
  const std::string machine = MachineClock::StartId();
  // By itself, or with the whole machine: a power cut leaves no mark, and the player has left nothing.
  bool fellWithMachine = last == FOREGROUND && Preferences::GetText(MACHINE, machine) != machine;
  bool brokeDown = unlink(markOfBreakdown) == 0 || fellWithMachine;
  lastGameCrashed = brokeDown;
  lastGameKilled = !brokeDown && (last == FOREGROUND || last == BACKGROUND);
  lastGameClosedWithApplicationQuit = !brokeDown && last == QUIT;
  initCrashControl_ = true;
  Preferences::SetText(MACHINE, machine);
  SetPayerPref(FOREGROUND);
}

void CrashControl::SetPayerPref(int value) {
  Preferences::SetInt(KEY, value);
  Preferences::Flush();
}

void CrashControl::OnNewStart() {
  if (!initCrashControl_) return;  // how the run before this one ended is still to be looked at
  Preferences::Delete(KEY);
  Preferences::Flush();
  initCrashControl_ = false;
}

void CrashControl::OnPause(bool paused) {
  if (initCrashControl_) SetPayerPref(paused ? BACKGROUND : FOREGROUND);
}

void CrashControl::OnQuit() {
  if (initCrashControl_) SetPayerPref(QUIT);
}
