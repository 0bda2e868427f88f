/*
 * One thread logs numbered lines while another keeps emptying the capture; the pieces joined must
 * give the whole sequence in order.
 */
#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {
TEST(Log, WhoTakesLinesWhileOthersWriteLosesNoneAndGetsNoneTwice) {
  constexpr int LINES = 3000;
  Log::Silence silence;
  Log::Capture log;
  std::atomic<bool> isDone = false;
  std::jthread writer([&] {
    for (int i = 0; i < LINES; ++i) Log::Info("{0}", i);
    // Set only after the last Info, so true means that nothing more will be written.
    isDone = true;
  });
  std::vector<std::string> taken, written;
  for (bool isLast = false; !isLast;) {
    isLast = isDone;  // what was written by then is all there when it is taken
    for (auto& line : log.Take()) taken.push_back(line.text);
  }
  for (int i = 0; i < LINES; ++i) written.push_back(std::to_string(i));
  EXPECT_EQ(taken, written);
}
}  // namespace
