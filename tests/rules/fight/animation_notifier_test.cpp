/*
 * Lets an Animator with the fighters' controller run in a bare world and writes into diary
 * whatever AnimationNotifier and BehaviourStateNotification call. One string thus shows which
 * callbacks came, how often and in what order. Tests clear it between two phases, and the clips
 * move on through Steps, at sixty frames a second.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/AnimationNotifier.h"
#include "rules/fight/BehaviourStateNotification.h"

namespace {
// The owner under whose name callbacks are registered; once it is destroyed, its callbacks have no
// target left.
struct Watcher : Mortal {};

class AnimationNotifierTest : public testing::Test {
 protected:
  AnimationNotifierTest() {
    fighter.Add<Animator>().SetController("controllers/fighter");
    notifier = &fighter.Add<AnimationNotifier>();
  }
  AnimationNotifier::Callback Note(std::string what) {
    return [this, what] { diary += what + " "; };
  }
  void Steps(int n) {
    for (int i = 0; i < n; ++i) world.Frame(1.0 / 60);
  }
  // Declared before fighter, which is created in it while the members are initialised.
  World world;
  Object& fighter = world.Create("fighter");
  AnimationNotifier* notifier;
  Watcher watcher;
  std::string diary;
};

TEST_F(AnimationNotifierTest, ABlowCallsWhoWaitsOnceAndWhoListensAlways) {
  notifier->OnHit.Add(&watcher, Note("listener"));
  notifier->RegistreHitCallback(watcher, Note("first"));
  // A callback may register another one while the list is being called. The new one still has its
  // turn in the same blow, and the second attack finds nobody waiting, just the lasting listener.
  notifier->RegistreHitCallback(watcher, [&] {
    diary += "second ";
    notifier->RegistreHitCallback(watcher, Note("added"));
  });
  fighter.Get<Animator>()->Play("Attack0_0");
  Steps(60);
  EXPECT_EQ(diary, "first second added listener ");
  diary.clear();
  fighter.Get<Animator>()->Play("Attack0_0");
  Steps(60);
  EXPECT_EQ(diary, "listener ");
}

TEST_F(AnimationNotifierTest, AFailingOrAbandonedCallbackStopsNobodyElse) {
  Log::Capture log;
  {
    // Dies at the end of this block with its callback still waiting; the block must then log it
    // and pass it over.
    Watcher gone;
    notifier->RegistreBlockCallback(gone, Note("never"));
  }
  notifier->RegistreBlockCallback(watcher, [] { throw std::runtime_error("broken"); });
  notifier->RegistreBlockCallback(watcher, Note("last"));
  notifier->BlockAnimationEvent();
  // The second call finds an empty list: the callback that threw was used up like the others, and
  // "last" is written once.
  notifier->BlockAnimationEvent();
  EXPECT_EQ(diary, "last ");
  EXPECT_TRUE(log.Has("DETECTED NULL TARGET IN HIT CALLBACK"));
  EXPECT_TRUE(log.Has("[ERROR] Iterating over callbacks: broken"));
}

TEST_F(AnimationNotifierTest, StatesAreToldToEverybodyOncePerRun) {
  auto note = [&](const char* sign) {
    return [this, sign](std::string_view state, Animator&) { diary += sign + std::string(state) + " "; };
  };
  BehaviourStateNotification::onStateEnter.Add(&watcher, note("+"));
  BehaviourStateNotification::onCustomTime.Add(&watcher, note("~"));
  BehaviourStateNotification::onStateMachineExit.Add(&watcher, note("-"));
  Animator& animator = *fighter.Get<Animator>();
  animator.Play("Taunt");
  // Drops what Play itself has reported, so that the diary begins with the run of the taunt.
  diary.clear();
  Steps(10);
  // Breaking off the taunt still reports its custom time, but no exit, as both states share a
  // group. When the block later leads to idle, the exit comes, after the idle state's enter.
  animator.Play("Block");
  EXPECT_EQ(diary, "~Taunt +Block ") << "cut short, and still in the same group";
  diary.clear();
  Steps(60);
  EXPECT_EQ(diary, "~Block +IdleNormal -Block ");
}

TEST_F(AnimationNotifierTest, MeasuresTheTimeBetweenTwoEvents) {
  Animator& animator = *fighter.Get<Animator>();
  animator.OverrideClip("Skill0", Clip::Load("clips/Sword_Habilities_Animations/Dash"));
  animator.Play("Skill0");
  EXPECT_NEAR(notifier->MeasureTimeBetweenTwoEventsInCurrentState("MovementStartEvent", "MovementEndEvent"), 0.34f,
              1e-4);
  Log::Capture log;
  // An end event that the clip lacks gives a negative time and an error in the log, so a caller
  // can tell it from a real span.
  EXPECT_NEAR(notifier->MeasureTimeBetweenTwoEventsInCurrentState("MovementStartEvent", "Nothing"), -1.3f, 1e-4);
  EXPECT_TRUE(log.Has("[ERROR] Nothing event not found in the current clip: Dash "));
}
}  // namespace
