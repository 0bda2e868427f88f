/*
 * Plays fingers, mouse and wheel against a city camera and looks at where it ends up. Input is fed
 * between frames of fixed length, RTSCamera and CameraBehaviour turn it into moves, glides and
 * zoom, and the bounds cut what would leave them. Most checks compare places on the floor or the
 * camera's own position before and after. Time passes through world.Frame, so a test has to wait
 * for a glide, a spring or a transition to finish before it reads the result. The last tests call
 * the geometry of the bounds directly.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/render/collider.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"

namespace {
// A camera over a floor, kept within 20 units of the middle.
class CameraTest : public testing::Test {
 protected:
  CameraTest() {
    Ui::Get().SetScreen(1280, 720);
    Object& floor = world.Create("Floor");
    // The box is 1 high, so its top lies at height 0, where the places of the tests are.
    floor.SetPosition({0, -0.5f, 0});
    floor.Add<BoxCollider>().size = {400, 1, 400};
    Object& eye = world.Create("Camera");
    view = eye.Add<CameraView>();
    view->Look({{0, 0, 0}, 50, 0, 20, 40});
    bounds = eye.Add<RectCameraBounds>();
    // The bounds are laid around the camera's own place and not the point it looks at, so 40 wide
    // means 20 to each side of where it starts.
    bounds->referencePosition = {0, 0, eye.Position().z};
    bounds->width = bounds->height = 40;
    camera = eye.Add<RTSCamera>();
    camera->minZoom = 10, camera->maxZoom = 30, camera->umbralToStartMoving = 0.1f;
    camera->zoomSpringCurve = camera->transitionCurve = Curve::Through({{0, 0}, {1, 1}});
    behaviour = eye.Add<CameraBehaviour>();
    // Gives the new components some frames before the first touch.
    Wait(0.1f);
  }
  void Wait(float seconds) {
    // Whole steps are run, so the time is rounded up.
    for (float t = 0; t < seconds; t += STAGE_STEP) world.Frame(STAGE_STEP);
  }
  // With 0 steps the finger stays at its start and shows its new place just on release. A rest
  // before the release takes the speed out of a pull; without it the camera glides on, and 2
  // seconds let that end.
  void Drag(vec2 from, vec2 to, int steps, bool restsAtTheEnd = true) {
    Input::Get().Press(from);
    for (int i = 1; i <= steps; ++i) {
      world.Frame(STAGE_STEP);
      Input::Get().Move(glm::mix(from, to, float(i) / float(steps)));
    }
    if (restsAtTheEnd) Wait(1);
    Input::Get().Release(to);
    Wait(restsAtTheEnd ? 0.1f : 2);
  }
  // The pixel must show the floor, since the hit is dereferenced.
  vec3 Ground(vec2 pixel) const { return Casts::Along(view->RayThrough(pixel))->point; }

  World world;
  Ref<CameraView> view;
  Ref<RectCameraBounds> bounds;
  Ref<RTSCamera> camera;
  Ref<CameraBehaviour> behaviour;
};

TEST_F(CameraTest, TheGroundStaysUnderTheFinger) {
  vec2 from(700, 400), to(460, 300);
  vec3 held = Ground(from);
  Drag(from, to, 20);
  EXPECT_LT(glm::distance(Ground(to), held), 0.15f);
  EXPECT_TRUE(behaviour->ThereWasADrag());
  vec3 place = camera->GetFloorPosition();
  Wait(1);
  EXPECT_LT(glm::distance(camera->GetFloorPosition(), place), 0.01f) << "a finger that rested leaves no glide";
}

TEST_F(CameraTest, ATapMovesNothing) {
  vec3 place = view->object->Position();
  Drag({600, 300}, {602, 301}, 2);
  EXPECT_EQ(view->object->Position(), place);
  EXPECT_FALSE(behaviour->ThereWasADrag());
}

// At the upper edge, where the ground is farthest, and in one picture, too.
TEST_F(CameraTest, AFingerThatTremblesPullsNothingWhereverItIs) {
  behaviour->GoTo({0, 0, 0}, 1, false, 0);
  Wait(1);
  for (int width : {1280, 2560}) {
    Ui::Get().SetScreen(width, width * 9 / 16);
    // The distances grow with the screen: 11 units are 11 pixels at 1280 and 22 at 2560, and
    // neither may count as a drag, while 40 units must.
    const float pixel = float(width) / 1280;
    for (int steps : {0, 4})
      for (vec2 from : {vec2(66, 40), vec2(640, 360), vec2(1200, 690)}) {
        vec3 place = view->object->Position();
        Drag(from * pixel, (from + vec2(0, 11)) * pixel, steps);
        EXPECT_LT(glm::distance(view->object->Position(), place), 0.001f) << from.y << " of " << width;
        // Most of these follow a real drag from the round before, so a new press has to forget it.
        EXPECT_FALSE(behaviour->ThereWasADrag()) << from.y << " of " << width;
        Drag(from * pixel, (from + vec2(0, 40)) * pixel, steps);
        EXPECT_TRUE(behaviour->ThereWasADrag()) << from.y << " of " << width;
      }
  }
}

// What two fingers come to lie on while they zoom is not meant. The first that leaves tells so already.
TEST_F(CameraTest, WhoeverZoomsPressesNothing) {
  // Each finger moves by this much, so the gap of 100 grows to 108 or to 220. The first is a
  // tremble, the second a zoom.
  for (float way : {4.0f, 60.0f}) {
    Input::Get().Press({600, 300}, 0);
    Input::Get().Press({700, 300}, 1);
    for (int i = 1; i <= 10; ++i) {
      world.Frame(STAGE_STEP);
      Input::Get().Move({600 - way * float(i) / 10, 300}, 0);
      Input::Get().Move({700 + way * float(i) / 10, 300}, 1);
    }
    Wait(0.1f);
    // Asked while both fingers are still down, so the answer is there before either of them
    // leaves.
    EXPECT_EQ(behaviour->ThereWasADrag(), way > 10) << way;
    Input::Get().Release({600 - way, 300}, 0);
    Input::Get().Release({700 + way, 300}, 1);
    Wait(1);
  }
}

TEST_F(CameraTest, AButtonThatIsHeldWhileTheSceneComesMovesNothing) {
  Input::Get().SetMouse(true);
  Input::Get().Press({900, 500});
  Wait(0.1f);
  // The copy wakes up with the button already down and must not take that for the beginning of a
  // pull.
  Object& next = world.Instantiate(*view->object);
  vec3 place = next.Position();
  Wait(0.5f);
  Input::Get().Release({900, 500});
  Wait(0.5f);
  EXPECT_EQ(next.Position(), place);
  EXPECT_FALSE(next.Get<RTSCamera>()->IsMoving);
}

TEST_F(CameraTest, AReleasedPullGlidesOn) {
  vec3 start = camera->GetFloorPosition();
  Input::Get().Press({640, 300});
  for (int i = 1; i <= 12; ++i) {
    world.Frame(STAGE_STEP);
    Input::Get().Move({640 - 12 * i, 300});
  }
  Input::Get().Release({640 - 144, 300});
  // How far the ground moves under a finger that goes 144 pixels. The camera must travel at least
  // 1.3 times as far, and the part beyond the pull is the glide.
  vec3 pulled = Ground({640, 300}) - Ground({640 - 144, 300});
  Wait(2);
  EXPECT_GT(camera->GetFloorPosition().x - start.x, pulled.x * 1.3f);
}

TEST_F(CameraTest, TheWheelStaysNearItsLimits) {
  for (float way : {1.0f, -1.0f}) {
    camera->zoomSpeed = 60;
    for (int i = 0; i < 100; ++i) {
      Input::Get().Turn(way);
      world.Frame(STAGE_STEP);
      // While the wheel turns, the zoom may pass its limits of 0 and 1 by up to 0.3; after 3
      // seconds the spring must have brought it back.
      ASSERT_GT(behaviour->GetNormalizedZoom(), -0.3f);
      ASSERT_LT(behaviour->GetNormalizedZoom(), 1.3f);
    }
    Wait(3);
    EXPECT_NEAR(behaviour->GetNormalizedZoom(), way > 0 ? 0 : 1, 0.03f);
  }
}

TEST_F(CameraTest, NothingLeavesTheBounds) {
  for (vec2 to : {vec2(1200, 360), vec2(80, 360), vec2(640, 700), vec2(640, 20), vec2(1200, 700), vec2(80, 20)}) {
    // Released in motion four times over, so the glide pushes against the side as well as the
    // finger.
    for (int i = 0; i < 4; ++i) Drag({640, 360}, to, 6, false);
    vec3 off = view->object->Position() - bounds->referencePosition;
    EXPECT_LE(std::max(std::abs(off.x), std::abs(off.z)), 20.01f);
  }
}

TEST_F(CameraTest, ItGoesToAPlaceInTimeOrAtOnce) {
  behaviour->GoTo({5, 0, 4}, 0.25f, true, 0.5f);
  EXPECT_TRUE(camera->IsTransitionActive);
  Wait(0.6f);
  EXPECT_FALSE(camera->IsTransitionActive);
  EXPECT_LT(glm::distance(camera->GetFloorPosition(), vec3(5, 0, 4)), 0.01f);
  EXPECT_NEAR(behaviour->GetNormalizedZoom(), 0.25f, 0.01f);
  behaviour->GoTo({-3, 0, 0}, 1, false, 1);
  // Nothing is waited for here: without the transition the camera is there at once, whatever
  // duration is given.
  EXPECT_LT(glm::distance(camera->GetFloorPosition(), vec3(-3, 0, 0)), 0.01f);
}

TEST_F(CameraTest, ATutorialKeepsTheLandStill) {
  behaviour->TutorialLockDrag(true);
  // Switching the camera on must not lift the tutorial's lock.
  behaviour->ToggleCamera(true);
  vec3 place = view->object->Position();
  Drag({600, 300}, {300, 200}, 10);
  EXPECT_EQ(view->object->Position(), place);
  behaviour->TutorialLockDrag(false);
  Drag({600, 300}, {300, 200}, 10);
  EXPECT_NE(view->object->Position(), place);
}

TEST_F(CameraTest, MovesAreCutAtTheSideThatTheyCross) {
  struct {
    vec3 move, inside;
  } cases[] = {
      {{5, 1, 0}, {5, 1, 0}},    {{25, 0, 0}, {20, 0, 0}}, {{0, -2, -50}, {0, -2, -20}},
      {{40, 0, 10}, {20, 0, 5}}, {{20, 0, 0}, {20, 0, 0}},
  };
  view->object->SetPosition(bounds->referencePosition);
  for (auto& c : cases) EXPECT_LT(glm::distance(camera->BoundsClamp(c.move).move, c.inside), 1e-4f) << c.move.x;

  // Along the side, and no further than to its corner.
  view->object->SetPosition(bounds->referencePosition + vec3(15, 0, 20));
  // The camera stands on the side z = 20, so the 5 in z is lost at once. Of the 9 in x, 5 are left
  // before the corner at 20.
  auto clamped = camera->BoundsClamp({9, 0, 5});
  ASSERT_TRUE(clamped.hit);
  EXPECT_LT(glm::distance(camera->BordersSlide(*clamped.hit, clamped.rest), vec3(5, 0, 0)), 1e-4f);
}

TEST(CameraBoundsTest, ShapesCloseAroundTheirInside) {
  World world;
  Object& object = world.Create("Bounds");
  auto& circle = object.Add<CircleCameraBounds>();
  circle.radius = 3, circle.sides = 4;
  auto sides = circle.GetBoundsSegments();
  ASSERT_EQ(sides.size(), 4u);
  EXPECT_LT(glm::distance(sides[0]->pointB, vec3(3, 0, 0)), 1e-5f);
  for (auto& side : sides) EXPECT_GT(glm::cross(side->Middle(), side->Direction).y, 0) << "clockwise";
  // The circle stays around the origin when the object moves, so x is brought back from 10 to the
  // radius 3 and the height of 7 is kept.
  object.SetPosition({10, 7, 0});
  circle.PlaceCameraInsideShape();
  EXPECT_LT(glm::distance(object.Position(), vec3(3, 7, 0)), 1e-4f);

  auto& growing = object.Add<DynamicRectCameraBounds>();
  growing.maxWidth = 30;
  // Before a progress is set the shape has its full size already: half of 30 is 15, and progress 1
  // changes nothing.
  auto before = growing.GetBoundsSegments();
  growing.SetProgress(1);
  EXPECT_EQ(growing.GetBoundsSegments(), before);
  EXPECT_EQ(before[1]->pointA.x, 15);
}
}  // namespace
