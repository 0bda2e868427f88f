/*
 * Checks three small helpers: curves that lead from 0 to 1, a buffer that drops its oldest entry
 * when full, and coroutines that run in a chain and can be killed. The last need a world, as its
 * frames are what moves them on.
 */
#include <gtest/gtest.h>

#include "core/utils/CurveUtils.h"
#include "core/utils/FifoBuffer.h"
#include "core/utils/SmartCoroutine.h"
#include "engine/world/world.h"

namespace {
TEST(SmallUtilsTest, CurvesBeginAndEndWhereTheyShould) {
  using enum CurveUtils::CurveType;
  for (int i = 0; i <= int(kSmoothstep); ++i) {
    EXPECT_NEAR(CurveUtils::ApplyCurve(CurveUtils::CurveType(i), 0), 0, 1e-3f) << i;
    EXPECT_NEAR(CurveUtils::ApplyCurve(CurveUtils::CurveType(i), 1), 1, 1e-3f) << i;
  }
  EXPECT_NEAR(CurveUtils::ApplyCurve(kExpoInOut, 0.5f), 0.5f, 1e-5f);

  // Two points times 3 make 6 points from 0 to 5, so with even steps index 2 lies at x = 2.
  EXPECT_EQ(Curver::MakeSmoothCurve({{0, 0, 0}, {5, 0, 0}}, 3).size(), 6u);
  EXPECT_FLOAT_EQ(Curver::MakeSmoothCurve({{0, 0, 0}, {5, 0, 0}}, 3)[2].x, 2);
  EXPECT_EQ(Curver::MakeSmoothCurve({{1, 2, 3}}, 0.2f), std::vector<vec3>{vec3(1, 2, 3)});
  EXPECT_THROW(Curver::MakeSmoothCurve({}, 1), std::invalid_argument);
}

TEST(SmallUtilsTest, ABufferKeepsTheNewest) {
  // The newest comes first, so abcde leaves edc; once e is removed, f goes in front of dc.
  FifoBuffer<char> last(3);
  for (char c : std::string("abcde")) last.Add(c);
  EXPECT_EQ(std::string(last.begin(), last.end()), "edc");
  EXPECT_TRUE(last.Remove('e'));
  last.Add('f');
  EXPECT_EQ(std::string(last.begin(), last.end()), "fdc");
  EXPECT_THROW(last[3], std::out_of_range);
}

Routine Say(std::string* diary, char what, int frames) {
  for (int i = 0; i < frames; ++i) co_await NextFrame();
  *diary += what;
}

TEST(SmallUtilsTest, WorkFollowsWorkAndCanBeKilled) {
  World world;
  std::string diary;
  // b waits 4 frames and c just 1, but "abc" shows that c does not begin before b is done. onEnded
  // comes once, after the last.
  auto work = SmartCoroutine::Make(Say(&diary, 'a', 3));
  work->CreateAndAddSubCoroutine(Say(&diary, 'b', 4));
  work->CreateAndAddSubCoroutine(Say(&diary, 'c', 1));
  work->onEnded.Add(work.get(), [&](bool killed) { diary += killed ? 'K' : 'E'; });
  work->Start();
  EXPECT_TRUE(work->IsRunning());
  for (int i = 0; i < 30; ++i) world.Frame(1 / 60.0);
  EXPECT_EQ(diary, "abcE");
  EXPECT_FALSE(work->IsRunning());

  diary.clear();
  auto killed = SmartCoroutine::Make(Say(&diary, 'a', 10));
  killed->onEnded.Add(killed.get(), [&](bool wasKilled) { diary += wasKilled ? 'K' : 'E'; });
  killed->Start();
  for (int i = 0; i < 5; ++i) world.Frame(1 / 60.0);
  // Killed after 5 of its 10 frames, the routine does not get to write its letter.
  killed->Kill();
  for (int i = 0; i < 30; ++i) world.Frame(1 / 60.0);
  EXPECT_EQ(diary, "K");
}
}  // namespace
