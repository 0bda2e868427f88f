/*
 * Checks how objects and components live in a world: their hooks, copies, references, routines,
 * clocks, poses and events. Recorder writes its hooks into a diary shared by the whole file, which
 * the fixture empties before each test, and counts frames apart from it. Much happens only when
 * world.Frame runs, so tests look both before and after a frame.
 */
#include "engine/world/world.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace {
std::vector<std::string> diary;

struct Recorder : Component {
  std::string label;
  bool hidesItself = false;
  Ref<Object> friendOfMine;
  Ref<Recorder> other;
  int frames = 0;
  DESCRIBED_CLASS(Recorder)
  void Note(const char* what) { diary.push_back(label + " " + what); }
  void OnCreate() override {
    Note("created");
    if (hidesItself) object->SetActive(false);
  }
  void OnEnable() override { Note("enabled"); }
  void OnStart() override { Note("started"); }
  void OnFrame() override { ++frames; }
  void OnDisable() override { Note("disabled"); }
  void OnDestroy() override { Note("destroyed"); }
};
// Instantiate carries these fields into a copy, and before OnCreate runs there: a copied template
// already hides itself and writes its own label. The count of frames is left out.
DESCRIBE(Recorder) {
  type.Base<Component>();
  FIELDS(label, hidesItself, friendOfMine, other);
}

struct PasserBy : Component {
  DESCRIBED_CLASS(PasserBy)
};
DESCRIBE(PasserBy) { type.Base<Component>(); }

class WorldTest : public testing::Test {
 protected:
  void SetUp() override { diary.clear(); }
  void Frames(int n) {
    for (int i = 0; i < n; ++i) world.Frame(1.0 / 60);
  }
  // The label is set only after Add, so a hook that runs within Add writes an empty one. Tests
  // that compare the whole diary empty it after this.
  Recorder& Make(std::string label, Object* parent = nullptr) {
    auto& r = world.Create(label, parent).Add<Recorder>();
    r.label = label;
    return r;
  }
  World world;
};

using Diary = std::vector<std::string>;

// The frame that passes while the object is inactive neither starts nor counts. Later 2 and 1
// frames make 3, and enabling again brings no second start.
TEST_F(WorldTest, HooksFollowTheEffectiveStateAndStartComesOnceBeforeTheFirstFrame) {
  auto& a = Make("a");
  diary.clear();
  a.object->SetActive(false);
  Frames(1);
  a.object->SetActive(true);
  EXPECT_EQ(diary, (Diary{"a disabled", "a enabled"}));
  Frames(2);
  a.SetEnabled(false);
  a.SetEnabled(true);
  Frames(1);
  EXPECT_EQ(diary, (Diary{"a disabled", "a enabled", "a started", "a disabled", "a enabled"}));
  EXPECT_EQ(a.frames, 3);
}

TEST_F(WorldTest, AnObjectThatHidesItselfWhenCreatedIsNeverEnabled) {
  Object original("window");
  auto& r = original.Add<Recorder>();
  r.label = "w";
  r.hidesItself = true;
  EXPECT_TRUE(diary.empty()) << "hooks of a template never run";
  Object& copy = world.Instantiate(original);
  Frames(1);
  EXPECT_EQ(diary, (Diary{"w created"}));
  EXPECT_EQ(copy.name, "window(Clone)");
}

// Copying the root copies its child too, and references that pointed inside the tree must point to
// the new child and not to the old one.
TEST_F(WorldTest, CopiesPointIntoThemselves) {
  Object& tree = world.Create("tree");
  auto& root = tree.Add<Recorder>();
  auto& leaf = Make("leaf", &tree);
  root.other = leaf;
  root.friendOfMine = leaf.object;
  auto& copy = world.Instantiate(root);
  EXPECT_NE(copy.other, &leaf);
  EXPECT_EQ(copy.other->object->Parent(), copy.object);
  EXPECT_EQ(copy.friendOfMine, copy.other->object);
}

// Destroying takes effect in two steps. References and searches give nothing at once, while the
// hooks wait for the frame, where the parent finishes both of its own before the child.
TEST_F(WorldTest, ReferencesReadAsNoneFromTheCallThatDestroys) {
  auto& parent = Make("parent");
  auto& child = Make("child", parent.object);
  Ref<Recorder> held = child;
  diary.clear();
  parent.object->Destroy();
  EXPECT_FALSE(held);
  EXPECT_EQ(child.label, "child") << "its data can be read until the frame ends";
  EXPECT_EQ(world.Find<Recorder>(), nullptr);
  EXPECT_TRUE(diary.empty());
  Frames(1);
  EXPECT_EQ(diary, (Diary{"parent disabled", "parent destroyed", "child disabled", "child destroyed"}));
}

// Objects come and go both before and after a search, and before a frame has cleared them away.
// The order stays that of creation, and the inactive e is not found.
TEST_F(WorldTest, FindsWhoeverIsThereThoughOthersHaveComeAndGone) {
  auto labels = [&] {
    std::string all;
    for (Recorder* r : world.FindAll<Recorder>()) all += r->label;
    return all;
  };
  auto& a = Make("a");
  Object& other = world.Create("other");
  other.Add<PasserBy>();
  Make("b");
  EXPECT_EQ(labels(), "ab");
  a.object->Destroy();
  other.Destroy();
  Make("c");
  EXPECT_EQ(labels(), "bc");
  Make("gone before anybody looked for it").object->Destroy();
  Frames(1);
  Make("d");
  Make("e").object->SetActive(false);
  EXPECT_EQ(labels(), "bcd");
}

// Never ends by itself, so it runs until its object is switched off or destroyed. The number it
// counts in must live as long.
Routine Count(int* steps) {
  for (;;) {
    ++*steps;
    co_await NextFrame();
  }
}
Routine Patient(std::string* log) {
  co_await Seconds(0.5);
  *log += "waited;";
  bool met = co_await Until([] { return false; }, 1);
  *log += met ? "met" : "gave up";
}
Routine Outer(std::string* log) {
  co_await Patient(log);
  *log += ";done";
}

// The first step runs inside StartRoutine, so three frames make 4. Switching the object off ends
// the routine for good; switching it on again does not resume it.
TEST_F(WorldTest, RoutinesRunAtOnceThenOnceAFrameAndEndWithTheirObject) {
  auto& a = Make("a");
  int steps = 0;
  RoutineHandle counting = a.StartRoutine(Count(&steps));
  EXPECT_EQ(steps, 1);
  Frames(3);
  EXPECT_EQ(steps, 4);
  a.object->SetActive(false);
  a.object->SetActive(true);
  Frames(2);
  EXPECT_EQ(steps, 4);
  EXPECT_FALSE(counting.IsRunning());
}

// Half a second is 30 frames, so nothing is written after 29 and the first word is there after 31.
// The second wait can never be met and gives up after its limit of a second, before frame 92.
TEST_F(WorldTest, WaitsHaveLimitsAndRoutinesAwaitRoutines) {
  std::string log;
  Make("a").StartRoutine(Outer(&log));
  Frames(29);
  EXPECT_EQ(log, "");
  Frames(2);
  EXPECT_EQ(log, "waited;");
  Frames(61);
  EXPECT_EQ(log, "waited;gave up;done");
}

TEST_F(WorldTest, TheStageTakesWholeStepsAtItsSpeedAndTheScreenGoesOn) {
  auto& onStage = Make("stage");
  auto& onScreen = Make("screen");
  world.PutOnScreenClock(*onScreen.object);
  world.stageSpeed = 2;
  Frames(30);
  EXPECT_EQ(onStage.frames, 60);
  EXPECT_EQ(onScreen.frames, 30);
  world.stageSpeed = 0;
  Frames(30);
  EXPECT_EQ(onStage.frames, 60);
  EXPECT_EQ(onScreen.frames, 60);
  world.stageSpeed = 1;
  // 144 frames of 1/144 make one second and add 60 steps to the 60 before, so some pictures pass
  // without a step of the stage.
  for (int i = 0; i < 144; ++i) world.Frame(1.0 / 144);
  EXPECT_EQ(onStage.frames, 120) << "a second is sixty steps at any rate of pictures";
}

TEST_F(WorldTest, PosesSurviveReparentingAndAnglesComeBack) {
  Object& a = world.Create("a");
  a.SetPosition({1, 2, 3});
  a.SetEuler({20, 100, 0});
  a.SetLocalScale(vec3(2));
  Object& b = world.Create("b");
  b.SetPosition({5, 0, 0});
  b.SetParent(&a);
  EXPECT_NEAR(glm::distance(b.Position(), vec3(5, 0, 0)), 0, 1e-5);
  // The numbers themselves must come back, 300 and not -60, and through a parent that is turned
  // and scaled.
  for (vec3 angles : {vec3(20, 100, 0), vec3(300, 270, 45), vec3(0, 0, 0)}) {
    b.SetEuler(angles);
    EXPECT_NEAR(glm::distance(b.Euler(), angles), 0, 1e-2);
  }
  b.SetEuler({0, 90, 0});
  EXPECT_NEAR(b.Forward().x, 1, 1e-5);
}

TEST_F(WorldTest, WhatIsMadeBelowAnObjectStandsWhereThatObjectStands) {
  Object& champion = world.Create("champion");
  champion.SetPosition({5, 0, 0});
  Object& aura = world.Create("aura", &champion);
  EXPECT_EQ(aura.Position(), vec3(5, 0, 0));
  Object& spark = world.Create("spark", &aura);
  champion.SetPosition({7, 0, 0});
  EXPECT_EQ(spark.Position(), vec3(7, 0, 0)) << "though nobody had asked for its place before";
}

struct Listener : Mortal {
  int heard = 0;
  Event<>* event = nullptr;
  void Hear() { ++heard; }
  void HearAndLeave() {
    ++heard;
    event->Remove(this, &Listener::HearAndLeave);
  }
};

// Adding the same method twice counts once. What is added during a raise is heard from the next
// one on, a handler whose owner has ended is skipped, and one that removes itself while it runs is
// not called again.
TEST(EventTest, ARaiseWalksTheListAsItWas) {
  Event<> event;
  Listener a, late;
  event.Add(&a, &Listener::Hear);
  event.Add(&a, &Listener::Hear);
  event.Add(&a, [&] { event.Add(&late, &Listener::Hear); });
  {
    Listener gone;
    event.Add(&gone, [&] { FAIL() << "its owner has ended"; });
  }
  event.Raise();
  EXPECT_EQ(a.heard, 1);
  EXPECT_EQ(late.heard, 0);
  event.Raise();
  EXPECT_EQ(late.heard, 1);

  Event<> leaving;
  Listener b;
  b.event = &leaving;
  leaving.Add(&b, &Listener::HearAndLeave);
  leaving.Raise();
  leaving.Raise();
  EXPECT_EQ(b.heard, 1);
}

TEST(EventTest, AFailingHandlerStopsNobodyElse) {
  Event<int> event;
  Listener owner;
  int sum = 0;
  event.Add(&owner, [](int) { throw std::runtime_error("broken"); });
  event.Add(&owner, [&](int v) { sum += v; });
  // Has to exist before the raise, as the exception shows up only in the log.
  Log::Capture log;
  event.Raise(7);
  EXPECT_EQ(sum, 7);
  EXPECT_TRUE(log.Has("broken"));
}
}  // namespace
