/*
 * Runs a world frame by frame to see that an idle gladiator's look weight rises gradually towards
 * a given target and sinks again once the target is taken away.
 */
#include <gtest/gtest.h>

#include "engine/anim/animator.h"
#include "engine/world/world.h"
#include "rules/gladiators/models/GladiatorGaze.h"

TEST(GladiatorGazeTest, OnlyWhoStandsIdleLooksAtSomebodyAndNotForEver) {
  World world;
  Object &gladiator = world.Create("gladiator"), &player = world.Create("player");
  player.SetPosition({3, 9, 12});
  auto& animator = gladiator.Add<Animator>();
  animator.SetController("controllers/city_sword");
  auto& gaze = gladiator.Add<GladiatorGaze>();
  auto lookAfter = [&](float seconds) {
    for (float passed = 0; passed < seconds; passed += 1 / 60.0f) world.Frame(1.0 / 60);
    return animator.GetLookAt().second;
  };
  animator.Play("Idle");
  EXPECT_EQ(lookAfter(1), 0);
  gaze.ToogleLookAt(&player);
  float begins = lookAfter(0.1f);
  EXPECT_GT(begins, 0);
  EXPECT_GT(lookAfter(1), begins) << "a little at a time";
  EXPECT_EQ(animator.GetLookAt().first, player.Position());
  gaze.ToogleLookAt(nullptr);
  // Two seconds without a target must bring the weight below what the first tenth of a second
  // gave.
  EXPECT_LT(lookAfter(2), begins);
}
