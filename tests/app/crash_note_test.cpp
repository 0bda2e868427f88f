/*
 * Crashes child processes on purpose and watches from the parent what becomes of them. One test
 * looks at the signal that ends a child whose error output nobody reads; the other checks that a
 * CrashControl made after the crash knows of it.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <string>
#include <thread>

#include "app/CrashNote.h"
#include "core/CrashControl.h"
#include "engine/world/world.h"

namespace {
enum class Reader { GONE, ASLEEP };

// How a crash ends whose note goes into a pipe; 0 if it hangs.
int SignalThatEnds(Reader reader) {
  int ends[2];
  if (pipe(ends)) return -1;
  if (reader == Reader::ASLEEP) {  // and has left the pipe full
    fcntl(ends[1], F_SETFL, O_NONBLOCK);
    while (write(ends[1], "x", 1) == 1) {
    }
    // Writes wait again. The child shares these flags, so its note gets stuck at the full pipe
    // instead of being refused.
    fcntl(ends[1], F_SETFL, 0);
  }
  pid_t child = fork();
  if (child == 0) {
    dup2(ends[1], STDERR_FILENO);
    close(ends[0]);
    close(ends[1]);
    ExplainCrashes();
    raise(SIGSEGV);
    _exit(0);
  }
  if (reader == Reader::GONE) close(ends[0]);
  close(ends[1]);
  int status = 0;
  // At least ten seconds, 1000 times 10 ms. While the child still runs, status stays 0, which does
  // not count as a signal, so a hanging child is killed below and reported as 0.
  for (int tries = 0; tries < 1000 && waitpid(child, &status, WNOHANG) == 0; ++tries)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  if (!WIFSIGNALED(status)) kill(child, SIGKILL), waitpid(child, nullptr, 0);
  if (reader == Reader::ASLEEP) close(ends[0]);
  return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
}

TEST(CrashNoteTest, ACrashEndsTheGameWhetherOrNotAnybodyReadsWhy) {
  EXPECT_EQ(SignalThatEnds(Reader::GONE), SIGSEGV);
  EXPECT_EQ(SignalThatEnds(Reader::ASLEEP), SIGALRM);
}

// Whoever was torn out of a fight by it is not blamed.
TEST(CrashNoteTest, TheNextStartKnowsOfTheCrashHoweverOftenTheGameCameBack) {
  pid_t child = fork();
  if (child == 0) {
    close(STDERR_FILENO);
    ExplainCrashes();
    World world;
    world.Create("CrashControl").Add<CrashControl>().Init();
    raise(SIGSEGV);
    _exit(0);
  }
  waitpid(child, nullptr, 0);
  World world;
  auto& guard = world.Create("CrashControl").Add<CrashControl>();
  guard.Init();
  EXPECT_TRUE(guard.lastGameCrashed);
  // A second Init stands for the game coming back; it must not wipe out what the first one found.
  guard.Init();
  EXPECT_TRUE(guard.lastGameCrashed);
}
}  // namespace
