#include "core/CrashControl.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>

#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"

DESCRIBE(CrashControl) { type.Base<Component>(); }

namespace {
constexpr const char* KEY = "GameKilled";
enum { FOREGROUND, BACKGROUND, QUIT };
char markOfBreakdown[4096];  // a file; nothing may be allocated when it is written

void OnBreakdown(int signal) {
  CrashControl::MarkBreakdown();
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

void WatchForBreakdowns() {
  std::string path = Files::DataFolder() + "/broken-down";
  if (path.size() < sizeof markOfBreakdown) std::copy(path.c_str(), path.c_str() + path.size() + 1, markOfBreakdown);
  for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS})
    if (auto before = std::signal(signal, OnBreakdown); before != SIG_DFL && before != OnBreakdown)
      std::signal(signal, before);  // somebody else looks after it
}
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
  int last = Preferences::GetInt(KEY, -1);
  WatchForBreakdowns();
  bool brokeDown = unlink(markOfBreakdown) == 0;
  lastGameCrashed = brokeDown;
  lastGameKilled = !brokeDown && (last == FOREGROUND || last == BACKGROUND);
  lastGameClosedWithApplicationQuit = !brokeDown && last == QUIT;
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
