/*
 * Runs an animator in a small world, on clips and controllers that the fixture writes as XML to a
 * temporary folder. Make builds an object with a listener and an animator, and Steps moves the
 * world on in sixtieths of a second. Events of the clips add letters and digits to one string, so
 * its text shows which came and in what order. A handler on the listener can call back into the
 * animator in the middle of a step. Files must be written before the controller that uses them is
 * set.
 */
#include "engine/anim/animator.h"

#include <gtest/gtest.h>

#include "engine/base/colour.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/world/world.h"

namespace {
// Hears the events of clips, as a fighter's notifier does.
struct Ear : Component {
  std::string heard;
  std::function<void(const std::string&)> then;
  float alpha = 1;
  Colour colour;
  DESCRIBED_CLASS(Ear)
  void Hear(const std::string& what) {
    // The text is kept before the handler runs, so what a handler sets off is written behind its
    // cause.
    heard += what;
    if (then) then(what);
  }
  void Count(float number) { Hear(std::to_string(int(number))); }
};
// Clips find an Ear's members by these names: the call of an event needs the operations, the field
// of a track needs the fields.
DESCRIBE(Ear) {
  type.Base<Component>();
  FIELDS(alpha, colour);
  type.Operation("Hear", &Ear::Hear);
  type.Operation("Count", &Ear::Count);
}

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    Assets::SetRoot(folder);
    // Events sit at both ends of the lap, so each wrap owes an o and then an i.
    Write("clips/idle", R"(<clip length="1" loop="yes" velocity="0 0 2">
        <event at="0" call="Hear" text="i"/><event at="1" call="Hear" text="o"/></clip>)");
    // The events at .51 and .515 fall within one step, from .5 to .5167, so a handler called by
    // the first acts while the second is still due.
    Write("clips/blow", R"(<clip length="1"><event at=".51" call="Count" number="1"/>
        <event at=".515" call="Hear" text="2"/><event at=".95" call="Hear" text="3"/></clip>)");
    // State Blow reaches its clip through the name Blow, which OverrideClip can replace; Hit names
    // the file itself.
    Write("controllers/man", R"(<controller>
        <triggers names="hit blow"/> <number name="pace" value="1"/>
        <clip name="Blow" file="clips/blow"/>
        <state name="Idle" clip="clips/idle" tag="Rests"/>
        <state name="Blow" clip="Blow" speedBy="pace" group="action"/>
        <state name="Hit" clip="clips/blow" group="action"/>
        <transition from="*" to="Hit" when="hit strength>1" blend=".1" repeats="yes"/>
        <transition from="Idle" to="Blow" when="blow !tired" blend=".2"/>
        <transition from="@action" to="Idle" exit=".95" blend=".1"/>
      </controller>)");
  }
  // The root is static, so it is put back for the tests that follow.
  ~AnimatorTest() override { Assets::SetRoot("assets"); }
  void Write(const std::string& path, const std::string& text) { Files::Write(folder + "/" + path + ".xml", text); }

  // With an empty name no controller is set, so a test can add children first. A second call
  // points ear at the new Ear.
  Animator& Make(const std::string& controller = "controllers/man") {
    Object& o = world.Create("man");
    ear = &o.Add<Ear>();
    Animator& made = o.Add<Animator>();
    if (!controller.empty()) made.SetController(controller);
    return made;
  }
  void Steps(int n) {
    for (int i = 0; i < n; ++i) world.Frame(1.0 / 60);
  }

  std::string folder = testing::TempDir() + "animator_test";
  World world;
  Ref<Ear> ear;
};

TEST_F(AnimatorTest, EveryEventOfALoopIsCalledOnceAndInOrder) {
  // At speed 130 a step covers 130/60 = 2.17 laps, so one step must call the events of several
  // laps.
  for (float speed : {1.0f, 0.7f, 3.0f, 130.0f}) {
    Animator& man = Make();
    man.speed = speed;
    while (man.Current().normalized < 20.5f) Steps(1);
    // The whole part of normalized counts finished laps. At speed 130 ten steps reach 21.67, which
    // asks for an i and 21 times oi.
    int laps = int(man.Current().normalized);
    std::string wanted = "i";
    for (int i = 0; i < laps; ++i) wanted += "oi";
    EXPECT_EQ(ear->heard, wanted) << speed;
    man.object->DestroyNow();
  }
}

TEST_F(AnimatorTest, EventsComeAtTheSameStepAndFollowTheSpeed) {
  Animator& man = Make();
  // Steps are the first to pass .51: 31/60 = .517 at pace 1, 16 * 2/60 = .533 at pace 2, 62 *
  // .5/60 = .517 at pace .5.
  for (auto [pace, steps] : {std::pair(1.0f, 31), {2.0f, 16}, {0.5f, 62}}) {
    man.SetFloat("pace", pace);
    man.Play("Blow");
    ear->heard.clear();
    Steps(steps - 1);
    EXPECT_EQ(ear->heard, "") << pace;
    Steps(1);
    // The event at .515 falls in the same step, so just the first character is compared.
    EXPECT_EQ(ear->heard.substr(0, 1), "1") << pace;
  }
}

TEST_F(AnimatorTest, AHandlerMayChangeTheStateOrEndTheObject) {
  Animator& man = Make();
  ear->then = [&](const std::string& what) {
    if (what == "1") man.Play("Idle");
  };
  man.Play("Blow");
  ear->heard.clear();
  Steps(32);
  // Play drops the 2 that was due in the same step, and the i is Idle's own event at 0.
  EXPECT_EQ(ear->heard, "1i") << "the rest of the blow is over";

  ear->then = [&](const std::string& what) {
    if (what == "1") man.CrossFade("Idle", 0.3f);
  };
  man.Play("Blow");
  ear->heard.clear();
  Steps(32);
  EXPECT_EQ(ear->heard, "12i") << "a state that fades goes on";

  ear->then = [&](const std::string&) { man.object->DestroyNow(); };
  man.Play("Blow");
  Steps(32);
  EXPECT_FALSE(ear);
}

TEST_F(AnimatorTest, TriggersWaitForATransitionThatUsesThem) {
  Animator& man = Make();
  man.SetBool("tired", true);
  man.SetTrigger("blow");
  Steps(5);
  // The trigger is set but tired blocks the transition, so it must stay set through these steps.
  EXPECT_EQ(man.Next().name, "");
  man.SetBool("tired", false);
  Steps(1);
  EXPECT_EQ(man.Next().name, "Blow");
  EXPECT_EQ(man.Current().tag, "Rests") << "while it blends, the old state is the current one";
  EXPECT_FALSE(man.GetBool("blow"));
  // The blend of .2 lasts 12 steps.
  Steps(12);
  EXPECT_EQ(man.Current().name, "Blow");
  EXPECT_FALSE(man.IsBlending());
  // Blow leaves at .95, which is 57 steps, and blends for 6 more; the 12 and 60 steps run here are
  // enough for both.
  Steps(60);
  EXPECT_EQ(man.Current().name, "Idle") << "its exit time has come";
}

TEST_F(AnimatorTest, WhatComesFromAnywhereCutsABlendShortAndMayRepeat) {
  Animator& man = Make();
  std::string diary;
  auto note = [&](const char* what) {
    return [&diary, what](const AnimatorState& s) { diary += what + std::string(s.name) + " "; };
  };
  man.onStateEntered.Add(&man, note("+"));
  man.onStateNearEnd.Add(&man, note("~"));
  man.onStateExited.Add(&man, note("-"));
  man.SetInteger("strength", 2);
  man.SetTrigger("blow");
  Steps(3);
  man.SetTrigger("hit");
  Steps(1);
  // Three steps are less than the blend of 12, so Hit comes in the middle of it: Idle is exited at
  // once and Blow becomes the state that fades.
  EXPECT_EQ(diary, "+Blow ~Idle -Idle +Hit ");
  Steps(10);
  man.SetTrigger("hit");
  Steps(1);
  EXPECT_EQ(diary, "+Blow ~Idle -Idle +Hit ~Blow -Blow +Hit ");
  diary.clear();
  Steps(58);
  // The first pair belongs to the run that the second hit faded out. The second run reaches .95
  // after 57 steps and starts its blend to Idle, which is not over yet, so it has no exit here.
  EXPECT_EQ(diary, "~Hit -Hit ~Hit +Idle ") << "each run tells of its end once";
}

TEST_F(AnimatorTest, ClipsAreReplacedByName) {
  Write("clips/other", R"(<clip length="2" velocity="1 0 0"><curve name="way" keys="0 0 1 1"/></clip>)");
  Animator& man = Make();
  man.OverrideClip("Blow", Clip::Load("clips/other"));
  man.Play("Blow", 0.25f);
  // A start of 0.25 is a share of the length: a quarter of 2 seconds is 0.5, where the curve is
  // halfway. No step is needed before reading it.
  EXPECT_EQ(man.CurveAt("way"), 0.5f);
  man.object->SetEuler({0, 90, 0});
  // The root velocity is turned with the object: 90 degrees about y carry +x to -z.
  EXPECT_NEAR(man.RootVelocity().z, -1, 1e-5);
  man.OverrideClip("Blow", nullptr);
  man.Play("Blow");
  // A null clip takes the override away; the lower-case name is that of the clip file, not the
  // controller's Blow.
  EXPECT_EQ(man.Current().clip->name, "blow");
}

TEST_F(AnimatorTest, ABannerMovesItsFieldsAndALongPictureSkipsNothing) {
  Write("clips/in", R"(<clip length="1"><event at="1" call="Hear" text="in"/>
      <track field="alpha" keys="0 0; .5 1" ease="line"/>
      <track field="colour" keys="0 #000000; 1 #ffffff" ease="line"/>
      <track of="Title" field="position" keys="0 0 -40 0; 1 0 0 0" ease="line"/></clip>)");
  Write("clips/out", R"(<clip length=".5"><event at=".4" call="Hear" text="out"/>
      <track of="Title" field="active" keys="0 1; .3 0"/></clip>)");
  Write("controllers/banner", R"(<controller>
      <state name="In" clip="clips/in"/><state name="Out" clip="clips/out"/>
      <transition from="In" to="Out" exit="1.5" blend="0"/></controller>)");
  Animator& banner = Make("");
  Object& title = world.Create("Title", banner.object);
  // On the screen clock the banner keeps moving although stageSpeed is 0.
  world.PutOnScreenClock(*banner.object);
  world.stageSpeed = 0;
  banner.SetController("controllers/banner");
  EXPECT_EQ(ear->alpha, 0) << "from the first moment";
  Steps(15);
  // 15 steps are .25 s: alpha is halfway to its key at .5, colour a quarter of the way, and y is
  // -40 + 10.
  EXPECT_NEAR(ear->alpha, 0.5f, 0.01f);
  EXPECT_NEAR(ear->colour.g, 0.25f, 0.01f);
  EXPECT_NEAR(title.LocalPosition().y, -30, 0.1f);
  // One long frame must pass the end of In, its exit at 1.5 and the whole of Out, calling both
  // events and applying the active key at .3 on the way.
  world.Frame(5);
  EXPECT_EQ(ear->heard, "inout");
  EXPECT_FALSE(title.IsActiveSelf());
}

TEST_F(AnimatorTest, FaultsInFilesNameTheirPlace) {
  struct Case {
    const char *path, *text, *fault;
  };
  for (const Case& c : {
           Case{"clips/a", "<clip length='0'/>", "clips/a.xml:1"},
           Case{"clips/b", "<clip>\n<event at='2' call='Hear'/></clip>", "clips/b.xml:2"},
           Case{"clips/c", "<clip>\n\n<track field='alpha' keys='0 x'/></clip>", "clips/c.xml:3"},
           Case{"clips/d", "<clip lenght='2'/>", "lenght"},
           Case{"controllers/a", "<controller/>", "no state"},
           Case{"controllers/b", "<controller><state name='A'/>\n<transition from='A' to='B' exit='1'/></controller>",
                "no state: B"},
           Case{"controllers/c", "<controller like='controllers/c'/>", "like no controller"},
       }) {
    Write(c.path, c.text);
    // Capturing starts before Make, so faults found while the file is loaded are heard too.
    Log::Capture log;
    Make(c.path);
    Steps(1);
    EXPECT_TRUE(log.Has(c.fault)) << c.path;
  }
}
}  // namespace
