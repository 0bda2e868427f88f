#include "app/CrashNote.h"

#include <execinfo.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <exception>

#include "core/CrashControl.h"
#include "engine/standard.h"

namespace {
// Only what is safe in a signal handler.
void Say(const char* text) { [[maybe_unused]] auto written = write(STDERR_FILENO, text, std::strlen(text)); }

void SayWhere() {
  void* calls[48];
  backtrace_symbols_fd(calls, backtrace(calls, 48), STDERR_FILENO);
}

// Nobody may read what it says any more, or it may have crashed while it held what this needs.
constexpr unsigned MOST_SECONDS = 2;

void OnSignal(int number) {
  CrashControl::MarkBreakdown();
  signal(SIGPIPE, SIG_IGN);
  signal(SIGALRM, SIG_DFL);
  alarm(MOST_SECONDS);
  Say("Carvalon has crashed: ");
  Say(number == SIGSEGV   ? "it reached for memory that is not its own"
      : number == SIGFPE  ? "it divided by zero"
      : number == SIGABRT ? "it gave up"
                          : "an impossible instruction");
  Say(". What was last saved is safe. Where it happened:\n");
  SayWhere();
  signal(number, SIG_DFL);
  raise(number);  // ends as it would have
}

void OnTerminate() {
  if (auto error = std::current_exception()) {
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& e) {
      Say("Nobody dealt with this error: ");
      Say(e.what());
      Say("\n");
    } catch (...) {
    }
  }
  std::abort();
}
}  // namespace

void ExplainCrashes() {
  static char stack[65536];  // the usual one may be what overflowed
  stack_t other{stack, 0, sizeof stack};
  sigaltstack(&other, nullptr);
  void* warm[1];
  backtrace(warm, 1);  // loads what it needs while that is still safe
  struct sigaction action {};
  action.sa_handler = OnSignal;
  action.sa_flags = int(SA_ONSTACK | SA_RESETHAND | SA_NODEFER);
  for (int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) sigaction(number, &action, nullptr);
  std::set_terminate(OnTerminate);
  signal(SIGPIPE, SIG_IGN);  // whoever read what it says may have gone
  // A closed terminal ends the game like any other end, unless it was started to outlive it.
  if (signal(SIGHUP, [](int) { raise(SIGTERM); }) == SIG_IGN) signal(SIGHUP, SIG_IGN);
}
