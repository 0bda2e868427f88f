#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <thread>

namespace {
TEST(Log, WhoTakesLinesWhileOthersWriteLosesNoneAndGetsNoneTwice) {
  constexpr int LINES = 3000;
  Log::SetOutput(false);
  Log::Capture log;
  std::jthread writer([] {
    for (int i = 0; i < LINES; ++i) Log::Info("{0}", i);
  });
  std::vector<std::string> taken, written;
  while (taken.size() < LINES)
    for (auto& line : log.Take()) taken.push_back(line.text);
  for (int i = 0; i < LINES; ++i) written.push_back(std::to_string(i));
  EXPECT_EQ(taken, written);
}
}  // namespace
