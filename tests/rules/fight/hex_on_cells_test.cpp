/*
 * Checks that an object in the world and the cell or facing kept beside it stay in agreement,
 * whichever of the two is changed. Setters must act at once, while a change made directly to the
 * object gets frames to run before it is checked.
 */
#include <gtest/gtest.h>

#include "engine/world/world.h"
#include "rules/fight/hex/HexFacing.h"
#include "rules/fight/hex/HexLocation.h"

namespace {
constexpr double STEP = 1.0 / 60;

TEST(HexLocationTest, ObjectAndCellFollowEachOther) {
  World world;
  auto& on = world.Create("stone").Add<HexLocation>();
  on.object->SetLocalPosition({0, 2, 0});
  on.SetLocation({2, -1});
  vec2 centre = HexCoord(2, -1).Position();
  EXPECT_EQ(on.object->LocalPosition(), vec3(centre.x, 2, centre.y)) << "its height is its own";

  // Neighbouring centres lie about 3.86 apart, so this point still belongs to cell (0, 0). The
  // cell follows the object, but until autoSnap is set the object isn't drawn to the centre.
  on.object->SetLocalPosition({0.3f, 2, 0.2f});
  world.Frame(STEP);
  world.Frame(STEP);
  EXPECT_EQ(on.location, HexCoord(0, 0));
  EXPECT_EQ(on.object->LocalPosition().x, 0.3f);
  on.autoSnap = true;
  world.Frame(STEP);
  EXPECT_EQ(on.object->LocalPosition(), vec3(0, 2, 0));

  on.SetGridScale(2);
  on.SetLocation({1, 0});
  EXPECT_FLOAT_EQ(on.object->LocalPosition().x, 2 * HexCoord(1, 0).Position().x);
}

TEST(HexFacingTest, TheModeSaysWhoFollowsWhom) {
  World world;
  using Mode = HexFacing::RotationMode;
  auto& on = world.Create("stone").Add<HexFacing>();
  auto looksAlong = [&](float degrees) {
    vec3 forward = on.object->Forward();
    return glm::distance(forward, vec3(std::cos(glm::radians(degrees)), 0, std::sin(glm::radians(degrees)))) < 1e-3f;
  };
  struct Case {
    Mode mode;
    float looks, facing;  // after it was turned to 95 degrees
  };
  // 95 degrees are 1.58 sixths of a circle, which makes 1.5 in steps of a half, and 1.5 * 60 = 90
  // is where Snap turns the object.
  for (auto [mode, looks, facing] : {Case{Mode::Passive, 95, 1.5f},
                                     {Mode::Snap, 90, 1.5f},
                                     {Mode::Enforce, 60, 1},
                                     {Mode::Disable, 0, 1},
                                     {Mode::Independent, 95, 1}}) {
    on.SetRotationMode(Mode::Enforce);
    on.SetFacing(7);  // once around
    EXPECT_TRUE(looksAlong(60));
    on.rotationMode = mode;
    // A yaw of 0 looks along 90 degrees as looksAlong counts them, hence the subtraction.
    on.object->SetLocalEuler({0, 90 - 95, 0});
    world.Frame(STEP);
    world.Frame(STEP);
    EXPECT_TRUE(looksAlong(looks)) << int(mode);
    EXPECT_EQ(on.facing, facing) << int(mode);
  }
}
}  // namespace
