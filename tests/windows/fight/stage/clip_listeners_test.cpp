/*
 * Checks the components that animation clips talk to: which object of a figure carries an effect,
 * and how events called by name reach their subscribers or the world's speed.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "windows/fight/stage/AnimationCameraListener.h"
#include "windows/fight/stage/AnimationEventFXContainer.h"
#include "windows/fight/stage/AnimationFXListener.h"

namespace {
// As a clip does it.
void Call(Component& listener, std::string_view name, float number, const std::string& text) {
  // Looks the operation up by name in the type's description, so one that is renamed or not
  // described fails with its name. The assertion only leaves this helper, and the calling test
  // goes on.
  auto* operation = listener.GetType().FindOperation(name);
  ASSERT_TRUE(operation) << name;
  operation->call(listener, number, text);
}

TEST(ClipListenersTest, ABundlePlaysAtTheFirstActiveAnchorOfItsName) {
  World world;
  Object& model = world.Create("Body");
  Object& hidden = world.Create("Hand", &model);
  Object& hand = world.Create("Hand", &world.Create("Arm", &model));
  // The hidden hand was created first and sits nearer to the root, so a search that ignored
  // activity would return it instead of the one on the arm.
  hidden.SetActive(false);
  EXPECT_EQ(AnimationEventFXContainer::Find(model, "Hand"), &hand);
  EXPECT_EQ(AnimationEventFXContainer::Find(model, "Body"), &model);
  EXPECT_EQ(AnimationEventFXContainer::Find(model, "Foot"), nullptr);
}

TEST(ClipListenersTest, ClipsTellOfADeathAndMoveTheCamerasFieldAndTheFightsSpeed) {
  World world;
  Object& body = world.Create("Body");
  auto& fighter = body.Add<AnimationFXListener>();
  auto& camera = body.Add<AnimationCameraListener>();
  Scope scope;
  int deaths = 0;
  float field = 0;
  fighter.OnDieEvent.Add(&scope, [&] { ++deaths; });
  camera.OnChangeFovEvent.Add(&scope, [&](float now) { field = now; });
  Call(fighter, "DieEvent", 0, "");
  Call(camera, "ChangeFovEvent", 35, "");
  EXPECT_EQ(deaths, 1);
  EXPECT_EQ(field, 35);
  Call(camera, "TimeScaleEvent", 0.5f, "");
  // The speed is read after 60 frames rather than at once, which leaves time for a gradual change.
  for (int i = 0; i < 60; ++i) world.Frame(STAGE_STEP);
  EXPECT_FLOAT_EQ(world.stageSpeed, 0.5f);
}
}  // namespace
