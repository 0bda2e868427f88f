/*
 * Runs tweens and timelines in a small world, frame by frame, and checks values and the order of
 * callbacks. Steps advances the world by sixtieths of a second, so 30 steps are half a second,
 * while Hitch gives it one long frame. Callbacks made by Note add a word to the diary, and
 * comparing that one string checks both which of them ran and in what order. Slide moves the
 * number x.
 */
#include "engine/world/tween.h"

#include <gtest/gtest.h>

#include "engine/world/world.h"

namespace {
class TweenTest : public testing::Test {
 protected:
  void Steps(int n) {
    for (int i = 0; i < n; ++i) world.Frame(1.0 / 60);
  }
  // One long picture of the screen's clock.
  void Hitch(double seconds) { world.Frame(seconds); }
  std::function<void()> Note(std::string what) {
    return [this, what] { diary += what + " "; };
  }
  // Runs linearly, so half the time is half the way and a test can name the value at any step.
  Tween Slide(float to, float seconds) {
    return Tweens::To(
               a, [this] { return x; }, [this](float v) { x = v; }, to, seconds)
        .Easing(Ease::Linear);
  }
  // A step of a timeline that writes down its start and end.
  Tween Noted(Object& target, std::string name, float seconds) {
    return Tweens::Wait(target, seconds, Note(name + "-")).OnStart(Note(name + "+"));
  }
  // The world must stay above the two objects, since members are made in this order and both are
  // created in it.
  World world;
  Object& a = world.Create("a");
  Object& b = world.Create("b");
  float x = 0;
  std::string diary;
};

// The delay takes 30 steps, and x becomes 5 after 29 of them. The tween reads its start only at
// the 30th, so half a second later x is 5 + (10 - 5) / 2 = 7.5 and not 5.
TEST_F(TweenTest, LastsItsTimeInWholeStepsAndTakesItsStartAfterTheDelay) {
  Slide(10, 1).Delay(0.5f).OnStart(Note("start")).OnComplete(Note("end"));
  Steps(29);
  x = 5;
  EXPECT_EQ(diary, "");
  Steps(1);
  EXPECT_EQ(diary, "start ");
  Steps(30);
  EXPECT_NEAR(x, 7.5f, 1e-4);
  Steps(29);
  EXPECT_EQ(diary, "start ");
  Steps(1);
  EXPECT_EQ(x, 10);
  EXPECT_EQ(diary, "start end ");
}

TEST_F(TweenTest, LoopsThereAndBackEndWhereTheyBegan) {
  Tween pulse = Slide(4, 0.25f).Loops(2, true).OnLoop([&] { diary += std::to_string(int(x)) + " "; });
  Steps(30);
  EXPECT_EQ(diary, "4 0 ");
  EXPECT_FALSE(pulse.IsActive());
}

TEST_F(TweenTest, FromAppliesAtOnceAndReturnsToTheValueHeldWhenBuilt) {
  x = 3;
  Slide(10, 1).From().Delay(1);
  EXPECT_EQ(x, 10);
  Steps(120);
  EXPECT_EQ(x, 3);
  // With By the 2 is a distance: x jumps to 3 + 2 = 5 and returns to 3.
  Slide(2, 1).From().By();
  EXPECT_EQ(x, 5);
  Steps(60);
  EXPECT_EQ(x, 3);
}

// The line must write the same diary in one frame of 60 seconds as in 151 short ones. Joining r to
// the delayed q puts it at 0.5 to 0.625, so it ends before q. At 2.5 the inner timeline finishes
// first, with its own completion, then the outer call runs, then the outer completion.
TEST_F(TweenTest, ALongStepRunsEveryCallbackInTheOrderOfTime) {
  world.PutOnScreenClock(a);  // the stage takes no long steps
  for (bool atOnce : {true, false}) {
    diary.clear();
    Timeline inner(a);
    inner.Append(Noted(a, "i", 0.5f)).Call(Note("inner"));
    inner.OnComplete(Note("I"));
    Timeline line(a);
    line.Append(Noted(a, "p", 1))
        .Join(Noted(a, "q", 0.25f).Delay(0.5f))  // 0.5 to 0.75
        .Join(Noted(a, "r", 0.125f))             // with the moved start
        .Interval(1)                             // 1 to 2
        .CallAt(1.25f, Note("1.25"))
        .Append(inner)  // 2 to 2.5
        .Call(Note("last"));
    line.OnComplete(Note("L"));
    EXPECT_FLOAT_EQ(line.Length(), 2.5f);
    atOnce ? Hitch(60) : Steps(151);
    EXPECT_EQ(diary, "p+ q+ r+ r- q- p- 1.25 i+ i- inner I last L ") << "at once: " << atOnce;
  }
}

TEST_F(TweenTest, EndsEarlyInThreeWays) {
  struct Case {
    const char* name;
    std::function<void(Tween&)> end;
    float x;
    const char* diary;
  };
  for (const Case& c : {
           Case{"kill", [](Tween& t) { t.Kill(); }, 5, "killed "},
           Case{"complete", [](Tween& t) { t.Complete(); }, 20, "call end killed "},
           Case{"without inserted", [](Tween& t) { t.Complete(false); }, 20, "end killed "},
       }) {
    x = 0;
    diary.clear();
    Timeline line(a);
    line.Append(Slide(10, 1)).Call(Note("call")).Append(Slide(20, 1));
    line.OnComplete(Note("end")).OnKill(Note("killed"));
    // Half of the first slide is done, so x is 5. Killing leaves it there; both ways of completing
    // carry it through the second slide to 20.
    Steps(30);
    c.end(line);
    EXPECT_NEAR(x, c.x, 1e-4) << c.name;
    EXPECT_EQ(diary, c.diary) << c.name;
    line.Complete();
    line.Kill();
    Steps(200);
    EXPECT_NEAR(x, c.x, 1e-4) << c.name;
    EXPECT_EQ(diary, c.diary) << c.name << ": over is over";
  }
}

// All three tweens are dropped from inside a completion. The one named old was due in that very
// step, yet its end is not written, and only the slide started afterwards goes on.
TEST_F(TweenTest, ACompletionMayDiscardEveryTweenAndStartNewOnes) {
  Slide(1, 0.5f).OnComplete([&] {
    Tweens::KillAll();
    Slide(7, 0.5f).OnComplete(Note("new"));
  });
  Noted(a, "old", 0.5f);
  Noted(b, "later", 1);
  Steps(30);
  EXPECT_EQ(diary, "old+ later+ ");
  Steps(60);
  EXPECT_EQ(diary, "old+ later+ new ");
  EXPECT_EQ(x, 7);
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetWhileTheTimelineGoesOn) {
  Timeline line(a);
  line.Append(Noted(b, "b", 1).OnKill(Note("killed"))).Call([&] { diary += "call "; }).Append(Noted(a, "a", 1));
  Tweens::Move(b, vec3(1), 5).OnComplete(Note("moved"));
  Steps(30);
  b.Destroy();
  Steps(90);
  EXPECT_EQ(diary, "b+ call a+ a- ");
  // The first call destroys the timeline's own target, so the second must not run, though it is
  // due at the same moment.
  Timeline gone(a);
  gone.Call([&] { a.Destroy(); }).Call(Note("never"));
  Steps(2);
  EXPECT_EQ(diary, "b+ call a+ a- ");
}

TEST_F(TweenTest, ATimelineRepeatsWithItsCallbacksAndReturnsWhenYoyo) {
  Timeline again(a);
  again.Append(Slide(1, 0.5f)).Call(Note("call"));
  again.Loops(3);
  Steps(45);
  EXPECT_NEAR(x, 0.5f, 1e-4) << "the second time from the same start";
  Steps(45);
  EXPECT_EQ(diary, "call call call ");
  x = 0;
  Timeline back(a);
  back.Append(Tweens::MoveLocal(b, {1, 0, 0}, 1).By()).Join(Slide(2, 0.5f));
  back.Loops(-1, true);
  // Now the line is half a second into its way back. The slide fills only the first half of the
  // line, so x still holds 2 and falls to 0 in the next 30 steps.
  Steps(90);
  EXPECT_NEAR(x, 2, 1e-4);
  Steps(30);
  EXPECT_NEAR(b.Position().x, 0, 1e-4);
  EXPECT_NEAR(x, 0, 1e-4);
  Steps(60);
  EXPECT_NEAR(b.Position().x, 1, 1e-4);
  EXPECT_EQ(Tweens::Kill(a), 1);
}

// From 350 to 20 the short way is 30 degrees through 360, so two thirds of it reach 10. With By
// all 720 degrees are turned: a quarter of them adds 180 to 20, and the end is at 20 again.
TEST_F(TweenTest, TurnsTheShortWayAndByAnglesAsFarAsTheySay) {
  a.SetEuler({0, 350, 0});
  Tweens::Rotate(a, {0, 20, 0}, 1).Easing(Ease::Linear);
  Steps(40);
  EXPECT_NEAR(a.Euler().y, 10, 0.1f);
  Steps(20);
  Tweens::Rotate(a, {0, 720, 0}, 1).By().Easing(Ease::Linear);
  Steps(15);
  EXPECT_NEAR(a.Euler().y, 200, 0.1f);
  Steps(45);
  EXPECT_NEAR(a.Euler().y, 20, 0.1f);
}

TEST_F(TweenTest, PunchesAndShakesComeBackExactly) {
  Tweens::PunchScale(a, vec3(0.25f), 0.25f, 1, 0);
  Tweens::Shake(a, {0.1f, 0.1f, 0}, 0.25f, 3);
  float widest = 0, furthest = 0;
  for (int i = 0; i < 15; ++i) {
    Steps(1);
    EXPECT_GE(a.LocalScale().x, 1) << "without elasticity it swings to one side";
    widest = std::max(widest, a.LocalScale().x);
    furthest = std::max(furthest, glm::length(a.LocalPosition()));
  }
  EXPECT_NEAR(widest, 1.25f, 0.01f);
  EXPECT_GT(furthest, 0.05f);
  EXPECT_EQ(a.LocalScale(), vec3(1));
  EXPECT_EQ(a.LocalPosition(), vec3(0));
}

// Takes the curves from the described names of Ease. A linear curve moves 0.001 between samples,
// so the limit of 0.05 leaves room for steep ones but not for a jump.
TEST(EaseTest, EveryCurveRunsFromZeroToOneWithoutAJump) {
  for (auto& [name, value] : TypeOf<Ease>().names) {
    Ease ease = Ease(value);
    float before = 0;
    for (int i = 0; i <= 1000; ++i) {
      float now = Eased(ease, float(i) / 1000);
      EXPECT_LT(std::abs(now - before), 0.05f) << name << " at " << i;
      before = now;
    }
    EXPECT_EQ(before, 1) << name;
    if (name.starts_with("InOut")) {
      EXPECT_NEAR(Eased(ease, 0.5f), 0.5f, 1e-3) << name;
    }
  }
}
}  // namespace
