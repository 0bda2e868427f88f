/*
 * Runs a TurnsManager with four actors, in the order d, c, b, a, and reads what happened from one
 * shared string. A started step appends the actor's name, a step resumed after an interruption
 * adds a "+" to it, and the end of a turn adds "|". The constructor already starts d's step, so
 * the string is "d" before a test does anything.
 */
#include <gtest/gtest.h>

#include "engine/world/world.h"
#include "rules/fight/TurnsManager.h"

namespace {
// Somebody in the order of play who notes when he acts.
class Somebody : public ITurnTarget, public Mortal {
 public:
  Somebody(World& world, const char* name, TurnsManager& turns, std::string& played)
      : object_(world.Create(name)), turns_(turns), played_(played) {}
  void DoStartStepActions(bool interrupted) override { played_ += object_.name + (interrupted ? "+" : ""); }
  void EndStep() override { turns_.EndStep(this); }
  void InterruptStep(ITurnTarget*, const std::string&) override {}
  Object* GetGameObject() const override { return &object_; }
  bool IsPlayer() const override { return true; }
  bool IsMyTurn() const override { return turns_.StepTarget == this; }
  bool SkipMyTurn() const override { return false; }
  bool SkipMyTurn(bool) override { return false; }
  float GetInitiative() const override { return 0; }
  bool ReadyToStartStep() const override { return isReady; }
  bool IsIdle() const override { return isIdle; }
  bool IsDead() const override { return false; }
  bool IsWaitingForPlayer() const override { return false; }
  const Mortal& AsMortal() const override { return *this; }
  bool isReady = true, isIdle = true;

 private:
  Object& object_;
  TurnsManager& turns_;
  std::string& played_;
};

class TurnsTest : public testing::Test {
 protected:
  TurnsTest() {
    turns.autoStepsIncrease = true;
    turns.Initialize({&d, &c, &b, &a});
    TurnsManager::OnTurnEnd.Add(&scope, [this] { played += "|"; });
    turns.StartNextStep();
  }
  World world;
  Scope scope;
  std::string played;
  // Stands before the four actors because members are built in order and each actor takes a
  // reference to it.
  TurnsManager& turns = world.Create("turns").Add<TurnsManager>();
  Somebody a{world, "a", turns, played}, b{world, "b", turns, played}, c{world, "c", turns, played},
      d{world, "d", turns, played};
};

TEST_F(TurnsTest, WhoeverDiesTakesTheStepOfTheNextAlong) {
  d.EndStep();
  turns.RemoveTurnTargetAndEndStep(&d);  // has played
  c.EndStep();
  a.EndStep();
  // The order is now c, b, a; removing c in his own step costs b his, and a plays.
  turns.RemoveTurnTargetAndEndStep(&c);  // plays
  EXPECT_EQ(played, "dca|ca");
}

TEST_F(TurnsTest, AnInterruptedStepGoesOnUnlessItsOwnerDies) {
  turns.InterruptCurrentStep(&a, "");
  a.EndStep();
  EXPECT_EQ(played, "dd+");
  turns.InterruptCurrentStep(&a, "");
  // Here nobody is skipped: a's interruption is still open, and c begins when it ends.
  turns.RemoveTurnTargetAndEndStep(&d);
  a.EndStep();
  EXPECT_EQ(played, "dd+c");
}

TEST_F(TurnsTest, WhoeverIsInterruptedGoesOnWhenSomebodyBeforeHimFalls) {
  for (Somebody* who : {&d, &c, &b}) who->EndStep();
  turns.InterruptCurrentStep(&c, "");
  turns.RemoveTurnTargetAndEndStep(&d);
  c.EndStep();
  a.EndStep();
  EXPECT_EQ(played, "dcbaa+|c");
}

TEST_F(TurnsTest, WhoeverDiesOfWhatBeginsWithHisStepDoesNotPlayIt) {
  TurnsManager::OnTurnStepStarts.Add(&scope, [this](ITurnTarget* who) {
    if (who == &c) turns.RemoveTurnTargetAndEndStep(who);
  });
  d.EndStep();
  EXPECT_EQ(played, "da");
}

TEST_F(TurnsTest, NobodyWaitsForTheDead) {
  c.isReady = false;
  d.EndStep();
  EXPECT_EQ(played, "d");
  // c was only being waited for, so his removal lets b begin at once.
  turns.RemoveTurnTargetAndEndStep(&c);
  EXPECT_EQ(played, "db");
}

TEST_F(TurnsTest, WhoeverEndsHisStepTwiceTakesNobodysStepAlong) {
  c.isReady = false;
  d.EndStep();
  d.EndStep();
  // The second EndStep came while c was awaited; had it counted, c would have lost his step.
  c.OnReadyToStartStep.Raise(c);
  EXPECT_EQ(played, "dc");
}

TEST_F(TurnsTest, AStepInWhichNothingHappensEndsWhateverItsOwnerSeemsToDo) {
  // Within ten simulated seconds the step must pass to c, though d never ends it and never looks
  // idle.
  d.isIdle = false;
  while (world.stage.time < 10) world.Frame(1.0 / 60);
  EXPECT_EQ(played, "dc");
}

TEST_F(TurnsTest, WhoeverWasWaitedForActsOnce) {
  c.isReady = false;
  d.EndStep();
  turns.InterruptCurrentStep(&a, "");
  c.isReady = true;
  a.EndStep();
  // c began when a ended, so this late signal must not start him twice.
  c.OnReadyToStartStep.Raise(c);
  EXPECT_EQ(played, "dc");
}
}  // namespace
