/*
 * Places cameras, colliders and sensors in a small World and compares the results with geometry
 * worked out by hand. Make builds an object with its place, turn and scale and hands back the
 * component under test. The camera tests go from world to picture and back, the cast tests send
 * rays and thick rays at colliders, and the last test walks a body through a sensor. Contacts are
 * looked at after a frame of the world, so moving an object alone is not enough there.
 */
#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/render/screen.h"
#include "engine/world/world.h"

namespace {
void ExpectNear(vec3 a, vec3 b, float within = 1e-3f) {
  EXPECT_LT(glm::distance(a, b), within) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y
                                         << " " << b.z;
}

class SpaceTest : public testing::Test {
 protected:
  template <class T>
  T& Make(const char* name, vec3 at = vec3(0), vec3 turn = vec3(0), vec3 scale = vec3(1)) {
    Object& o = world.Create(name);
    o.SetPosition(at);
    o.SetEuler(turn);
    o.SetLocalScale(scale);
    return o.Add<T>();
  }
  World world;
};

TEST_F(SpaceTest, PointsGoToThePictureAndBack) {
  auto& camera = Make<CameraView>("eye");
  camera.SetPicture(800, 400);
  // The point looked at has to land in the middle of the 800 x 400 picture, and its depth is the
  // 30 given here.
  camera.Look({{2, 0, 5}, 37, 45, 30, 35});
  vec3 middle = camera.WorldToPixel({2, 0, 5});
  ExpectNear(middle, {400, 200, 30}, 0.01f);
  for (float height : {0.0f, 12.0f}) {
    camera.height = height;
    for (vec3 point : {vec3(0, 0, 0), vec3(5, 3, 9), vec3(-4, 1, 12)}) {
      ExpectNear(camera.PixelToWorld(camera.WorldToPixel(point)), point, 0.01f);
      ExpectNear(camera.ViewportToWorld(camera.WorldToViewport(point)), point, 0.01f);
      Ray ray = camera.RayThrough(vec2(camera.WorldToPixel(point)));
      // A pixel alone has no depth. The dot product finds how far along the ray the point lies,
      // and the ray must pass through it there.
      ExpectNear(ray.At(glm::dot(point - ray.from, ray.direction)), point, 0.01f);
    }
  }
  camera.height = 0;
  EXPECT_LT(camera.WorldToViewport(camera.object->Position() - camera.object->Forward()).z, 0) << "behind it";
}

TEST_F(SpaceTest, RightIsRightAndAboveIsAbove) {
  auto& camera = Make<CameraView>("eye", {0, 0, -10});
  camera.SetPicture(200, 100);
  vec3 pixel = camera.WorldToPixel({1, 1, 0}), point = camera.WorldToViewport({1, 1, 0});
  EXPECT_GT(pixel.x, 100);
  // Pixels count downwards from the top and the viewport upwards from the bottom, so the same
  // point is below 50 here and above 0.5 there.
  EXPECT_LT(pixel.y, 50);
  EXPECT_GT(point.x, 0.5f);
  EXPECT_GT(point.y, 0.5f);
}

TEST_F(SpaceTest, ANarrowScreenCutsNothingAtItsSides) {
  auto& camera = Make<CameraView>("eye", {0, 0, -10});
  // The same place in the world is sought on three screens. At 4:3 it stays at 0.9, so the width
  // is kept and more is seen above and below. A screen twice as wide as 16:9 keeps the height
  // instead, and the 0.4 from the middle shrinks to 0.2, which gives 0.7.
  for (auto [width, height, aside] : {std::tuple(1280, 720, 0.9f), {1024, 768, 0.9f}, {2560, 720, 0.7f}}) {
    Screen::Assume(width, height);
    vec3 edge = camera.ViewportToWorld({aside, 0.5f, 10});
    // 10 * tan(30 degrees) * 16 / 9 is half the width at depth 10, and 0.8 of it is 8.211.
    EXPECT_NEAR(edge.x, 8.211f, 0.01f) << width << " x " << height;
    ExpectNear(camera.WorldToViewport(edge), {aside, 0.5f, 10}, 0.001f);
  }
  // The assumed size outlives this test, so the usual one is put back.
  Screen::Assume(1280, 720);
}

TEST_F(SpaceTest, TheMainCameraIsFoundWhileItIsOff) {
  auto& other = Make<CameraView>("other");
  EXPECT_EQ(CameraView::Main(), &other);
  auto& main = Make<CameraView>("main");
  main.object->tag = "MainCamera";
  main.object->SetActive(false);
  EXPECT_EQ(CameraView::Main(), &main);
}

TEST_F(SpaceTest, CastsMeetEveryShapeWhereItBegins) {
  struct Case {
    const char* name;
    // A function and not a finished collider, so that each shape enters the world only in its own
    // turn.
    std::function<Collider&()> make;
    Ray ray;
    float radius;
    vec3 point, normal;
  };
  const float slant = std::sqrt(0.5f);
  for (const Case& c : std::vector<Case>{
           {"box",
            [&]() -> Collider& {
              return Make<BoxCollider>("b", {0, 0, 10}, {}, {4, 4, 2});
            },
            {},
            0,
            {0, 0, 9},
            {0, 0, -1}},
           {"turned box",
            [&]() -> Collider& {
              // The turned box points an edge at the ray, sqrt(2) before its centre. Half a unit
              // beside it the face has receded by 0.5, which gives 10 - 1.414 + 0.5 = 9.086.
              return Make<BoxCollider>("b", {0, 0, 10}, {0, 45, 0}, {2, 2, 2});
            },
            {{0.5f, 0, 0}, {0, 0, 1}},
            0,
            {0.5f, 0, 10 - std::sqrt(2.0f) + 0.5f},
            {slant, 0, -slant}},
           {"ball",
            [&]() -> Collider& {
              // A ball stays round under uneven scale and takes the largest: 6 * 0.5 is a radius
              // of 3, so it is met at 10 - 3 = 7.
              return Make<SphereCollider>("s", {0, 0, 10}, {}, {1, 6, 1});
            },
            {},
            0,
            {0, 0, 7},
            {0, 0, -1}},
           {"capsule, lying",
            [&]() -> Collider& {
              // Lying down, the capsule meets the ray with its round end, one unit before its
              // centre.
              return Make<CapsuleCollider>("c", {0, 0, 10}, {90, 0, 0});
            },
            {},
            0,
            {0, 0, 9},
            {0, 0, -1}},
           {"thick ray and box",
            [&]() -> Collider& {
              // The middle of the ray passes over the box, whose top is at -0.5. Only the
              // thickness of 1 reaches the upper front edge at z = 8.
              return Make<BoxCollider>("b", {0, -1, 10}, {}, {4, 1, 4});
            },
            {{0, 0, 0}, {0, 0, 1}},
            1,
            {0, -0.5f, 8},
            {0, slant, -slant}},
       }) {
    SCOPED_TRACE(c.name);
    Collider& collider = c.make();
    auto hit = Casts::WithSphere(c.ray, c.radius);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, &collider);
    ExpectNear(hit->point, c.point, 0.01f);
    if (c.radius == 0) ExpectNear(hit->normal, c.normal, 0.02f);
    // Otherwise the next case could hit this shape instead of its own.
    collider.object->DestroyNow();
  }
}

TEST_F(SpaceTest, CastsAskLayersAndLengthAndStartOutside) {
  auto& near = Make<SphereCollider>("near", {0, 0, 5});
  auto& far = Make<SphereCollider>("far", {0, 0, 9});
  near.object->layer = 3;
  EXPECT_EQ(Casts::Along({})->collider, &near);
  EXPECT_EQ(Casts::All({}).size(), 2u);
  // The mask has a bit for each layer; this one leaves out layer 3, where the near ball is.
  EXPECT_EQ(Casts::Along({}, 100, ~(1 << 3))->collider, &far);
  // The near ball begins at 5 - 0.5 = 4.5, just out of reach.
  EXPECT_FALSE(Casts::Along({}, 4));
  EXPECT_EQ(Casts::Along({{0, 0, 5}, {0, 0, 1}})->collider, &far) << "it begins inside the near one";
  near.isSensor = true;
  EXPECT_EQ(Casts::Along({})->collider, &far);
  far.object->SetActive(false);
  EXPECT_FALSE(Casts::Along({}));
}

TEST_F(SpaceTest, AWideFloorIsMetAtAShallowAngle) {
  auto& floor = Make<BoxCollider>("floor", {0, -0.5f, 0});
  floor.size = {400, 1, 400};
  // The ray falls 10 while it goes 100 forward and 30 aside, which is still on the floor, as that
  // reaches 200 each way. Its top is at height 0.
  Ray ray{{0, 10, 0}, glm::normalize(vec3(0.3f, -0.1f, 1))};
  auto hit = Casts::Along(ray);
  ASSERT_TRUE(hit);
  ExpectNear(hit->point, *ray.AtHeight(0), 0.05f);
  ExpectNear(hit->normal, {0, 1, 0}, 0.01f);
}

// Writes down each contact as + or - and the other's name, so that order and repetition can be
// compared too.
struct Feeler : Component {
  std::vector<std::string> felt;
  DESCRIBED_CLASS(Feeler)
  void OnContact(Object& other, bool entered) override { felt.push_back((entered ? "+" : "-") + other.name); }
};
DESCRIBE(Feeler) { type.Base<Component>(); }

TEST_F(SpaceTest, SensorsFeelWhoComesAndGoes) {
  auto& trap = Make<BoxCollider>("trap");
  trap.isSensor = true;
  auto& feeler = trap.object->Add<Feeler>();
  auto& fighter = Make<CapsuleCollider>("fighter", {5, 0, 0});
  auto& hurt = fighter.object->Add<Feeler>();
  auto walk = [&](float x) {
    fighter.object->SetPosition({x, 0, 0});
    world.Frame(1.0 / 60);
  };
  walk(5);
  EXPECT_TRUE(feeler.felt.empty());
  // Trap and fighter each reach 0.5 to the side, so they touch below a distance of 1. At 0.9 the
  // contact begins, at 0.5 it goes on without a second report, and at 1.1 it ends.
  walk(0.9f);
  walk(0.5f);
  walk(1.1f);
  EXPECT_EQ(feeler.felt, (std::vector<std::string>{"+fighter", "-fighter"}));
  EXPECT_EQ(hurt.felt, (std::vector<std::string>{"+trap", "-trap"}));
  walk(0);
  // No frame follows, so the end must be reported by the switching itself.
  fighter.SetEnabled(false);
  EXPECT_EQ(feeler.felt.back(), "-fighter") << "switching it off ends the contact at once";
}
}  // namespace
