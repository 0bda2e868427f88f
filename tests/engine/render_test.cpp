/*
 * Renders small worlds into a hidden window or into a camera's own picture and judges the result
 * by covered points, mean colour or equal bytes. A test sets up objects, calls the renderer's Draw
 * and reads the picture; the world's Frame is called only where time has to pass. Many checks
 * compare two pictures of the same scene before and after one change, so their order matters. The
 * tests at the end need no display and cover the timing of particles and the halving of pictures.
 */
#include "core/utils/SortingRenderLayerChanger.h"
#include "engine/anim/clip_pose.h"
#include "engine/render/depth_only.h"
#include "engine/render/figure_view.h"
#include "engine/render/floor_marks.h"
#include "engine/render/model_view.h"
#include "engine/render/particle_view.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery_view.h"
#include "engine/render/screen.h"
#include "engine/world/world.h"

namespace {
class RenderTest : public testing::Test {
 protected:
  // A missing display fails these tests instead of skipping them.
  void SetUp() override {
    std::string error;
    screen = Screen::Open({.width = 160, .height = 90, .visible = false}, &error);
    ASSERT_TRUE(screen) << error;
    renderer = std::make_unique<Renderer>(world);
  }
  void TearDown() override { renderer.reset(); }

  CameraView& MakeCamera(vec3 at) {
    Object& o = world.Create("eye");
    o.SetPosition(at);
    return o.Add<CameraView>();
  }
  ModelView& MakeModel(const char* model, vec3 at = vec3(0)) {
    Object& o = world.Create(model);
    o.SetPosition(at);
    auto& view = o.Add<ModelView>();
    view.model = model;
    return view;
  }
  // Points of the picture that something covers.
  static int Covered(const Picture& p) {
    // Starts at 3 to look at alpha only; a point counts from about half coverage upwards.
    int n = 0;
    for (size_t i = 3; i < p.rgba.size(); i += 4) n += p.rgba[i] > 127;
    return n;
  }
  static vec3 Average(const Picture& p) {
    vec3 sum(0);
    for (size_t i = 0; i < p.rgba.size(); i += 4) sum += vec3(p.rgba[i], p.rgba[i + 1], p.rgba[i + 2]);
    return sum / float(p.width * p.height);
  }

  // Members go in reverse order, so the world is destroyed before the screen. TearDown gives up
  // the renderer, which was made from the world, before either.
  std::unique_ptr<Screen> screen;
  World world;
  std::unique_ptr<Renderer> renderer;
};

// With only set, the camera leaves out the second barrel, and points that nothing covers keep
// alpha 0. The first picture is kept as a copy because the tint at the end is judged against it.
TEST_F(RenderTest, AModelStandsAloneInItsPicture) {
  auto& camera = MakeCamera({0, 0.4f, -4});
  auto& barrel = MakeModel("parts/barrel");
  MakeModel("parts/barrel", {0.5f, 0, 0});
  camera.only = barrel.object;
  camera.SetPicture(64, 128);
  renderer->Draw();
  EXPECT_NE(camera.Texture(), 0u);
  Picture picture = renderer->Read(camera);
  ASSERT_EQ(picture.width, 64);
  ASSERT_EQ(picture.height, 128);
  EXPECT_EQ(picture.At(2, 2)[3], 0) << "nothing behind it";
  EXPECT_EQ(picture.At(32, 64)[3], 255);
  int alone = Covered(picture);
  camera.only = nullptr;
  renderer->Draw();
  EXPECT_GT(Covered(renderer->Read(camera)), alone) << "the other barrel is in the picture now";
  barrel.opacity = 0.5f;
  camera.only = barrel.object;
  renderer->Draw();
  // Half opacity is expected to cover about half as many points, so a fading model loses points
  // instead of turning evenly paler.
  EXPECT_NEAR(Covered(renderer->Read(camera)), alone / 2, alone / 8);
  barrel.opacity = 1;
  barrel.tint = {0, 0, 0.5f};
  renderer->Draw();
  EXPECT_GT(Average(renderer->Read(camera)).b, Average(picture).b * 1.2f);
}

TEST_F(RenderTest, PartsWithNamesCanBeHiddenAndTurned) {
  auto& camera = MakeCamera({0, 1.7f, -9});
  auto& mill = MakeModel("parts/windmill");
  mill.object->SetEuler({0, 180, 0});
  camera.only = mill.object;
  camera.SetPicture(100, 100);
  EXPECT_TRUE(mill.HasPart("Sails"));
  renderer->Draw();
  Picture whole = renderer->Read(camera);
  // GetPart hands out the view's own part, so a change shows in the next Draw.
  mill.GetPart("Sails").turn.z = 45;
  renderer->Draw();
  EXPECT_NE(renderer->Read(camera).rgba, whole.rgba);
  mill.GetPart("Sails").visible = false;
  renderer->Draw();
  EXPECT_LT(Covered(renderer->Read(camera)), Covered(whole) * 9 / 10);
}

TEST_F(RenderTest, ACameraCanShowHowFarThingsAre) {
  auto& camera = MakeCamera({0, 4, -8});
  camera.object->SetEuler({25, 0, 0});
  MakeModel("parts/barrel", {-1, 0, -1});
  MakeModel("parts/barrel", {1, 0, 2});
  camera.SetPicture(90, 90);
  auto& depth = camera.object->Add<DrawDepthOnly>();
  renderer->Draw();
  Picture picture = renderer->Read(camera);
  // The brightest red value in a range of columns, which stands for the nearest thing there. The
  // left barrel stands at z = -1 and the right one at 2, seen from -8, so the left half must be
  // brighter by more than 20.
  auto brightest = [&](int from, int to) {
    int most = 0;
    for (int x = from; x < to; ++x)
      for (int y = 0; y < picture.height; ++y) most = std::max<int>(most, picture.At(x, y)[0]);
    return most;
  };
  EXPECT_GT(brightest(0, 45), brightest(45, 90) + 20) << "the left one is nearer";
  EXPECT_GT(brightest(45, 90), 0);
  // The component works only while enabled; without it the same camera shows colours again.
  depth.SetEnabled(false);
  renderer->Draw();
  EXPECT_NE(renderer->Read(camera).rgba, picture.rgba);
}

// Both marks cover the same cell at the same height, so distance cannot decide which is seen. Red
// wins at first although its order is 0 against 9, because the layer counts before the order
// within it.
TEST_F(RenderTest, MarksLieOverEachOtherInTheOrderOfTheirLayers) {
  auto& camera = MakeCamera({0, 6, 0});
  camera.object->SetEuler({90, 0, 0});
  camera.SetPicture(40, 40);
  auto makeMark = [&](Colour colour, const char* layer, int order) -> SortingRenderLayerChanger& {
    auto& marks = world.Create("marks").Add<FloorMarks>();
    marks.showsGrid = false;
    marks.SetCells({vec3(0)});
    marks.Paint(0, colour);
    auto& sorting = marks.object->Add<SortingRenderLayerChanger>();
    sorting.sortingLayer = layer, sorting.orderInLayer = order;
    sorting.UpdateLayerOptions();
    return sorting;
  };
  auto& red = makeMark({1, 0, 0}, "Foreground", 0);
  makeMark({0, 0, 1}, "Default", 9);
  auto redness = [&] {
    renderer->Draw();
    vec3 average = Average(renderer->Read(camera));
    return average.r - average.b;
  };
  float above = redness();
  red.sortingLayer = "Background";
  // A new layer takes effect through this call, not through the assignment alone.
  red.UpdateLayerOptions();
  EXPECT_LT(redness(), above - 1);
}

TEST_F(RenderTest, PicturesBetweenTwoStepsShowWhatLiesBetween) {
  auto& camera = MakeCamera({0, 0.4f, -6});
  auto& barrel = MakeModel("parts/barrel");
  camera.SetPicture(90, 90);
  // The mean x of all covered points, in pixels. If nothing were covered this would be 0 / 0, and
  // the comparisons would fail.
  auto middle = [&] {
    renderer->Draw();
    Picture p = renderer->Read(camera);
    double sum = 0, n = 0;
    for (int y = 0; y < p.height; ++y)
      for (int x = 0; x < p.width; ++x)
        if (p.At(x, y)[3] > 127) sum += x, ++n;
    return sum / n;
  };
  double start = middle();
  // The half step left over is what the renderer uses: the barrel goes from 0 to 1 and is drawn
  // halfway. After another full frame it has stood at 1 in both steps and shows the whole way,
  // twice the shift.
  world.Frame(1.5 / 60);  // one step and half of the next
  barrel.object->SetPosition({1, 0, 0});
  double half = middle() - start;
  EXPECT_GT(half, 3);
  world.Frame(1.0 / 60);
  EXPECT_NEAR(middle() - start, half * 2, 1) << "it was there in both steps";
  // Only the last place before a picture counts. Halfway between 1 and -1 is 0, the start; the 50
  // in between must leave no trace.
  barrel.object->SetPosition({50, 0, 0});
  barrel.object->SetPosition({-1, 0, 0});
  EXPECT_NEAR(middle(), start, 1);
}

// The tower itself is out of view, so a drop in red of more than 3 in 100 can only come from its
// shadow. Once it is inactive, the mean must return to within 1 of the empty land.
TEST_F(RenderTest, ALandFillsTheScreenAndThrowsShadows) {
  Object& land = world.Create("land");
  auto& scenery = land.Add<SceneryView>();
  scenery.scenery = "yard";
  auto& camera = MakeCamera({0, 20, -10});
  camera.Look({{0, 0, 0}, 70, 0, 12, 40});
  auto draw = [&] {
    screen->Begin();
    renderer->Draw();
    screen->End();
    return screen->Read();
  };
  vec3 empty = Average(draw());
  EXPECT_GT(empty.r, 100);
  auto& tower = MakeModel("buildings/Tower", {-7, 0, 0});  // outside the picture, on the sun's side
  EXPECT_LT(Average(draw()).r, empty.r * 0.97f);
  tower.object->SetActive(false);
  EXPECT_NEAR(Average(draw()).r, empty.r, 1);
}

TEST_F(RenderTest, NobodyWaitsForNewWaysToBePainted) {
  auto& land = world.Create("land").Add<SceneryView>();
  land.scenery = "yard";
  MakeCamera({0, 20, -10}).Look({{0, 0, 0}, 70, 0, 12, 40});
  auto draw = [&] {
    screen->Begin();
    renderer->Draw();
    screen->End();
    return screen->Read().rgba;
  };
  auto before = draw();
  // Two sets of ways follow each other at once, and the picture right after them must still be the
  // old one byte for byte. The new ways may appear only after the world's next frame.
  for (float along : {9.0f, 0.0f}) land.SetWays({{.path = {{-9, along}, {9, along}}, .colour = "linen"}});
  EXPECT_EQ(draw(), before);
  world.Frame(1.0 / 30);
  auto after = draw();
  EXPECT_NE(after, before);
  // Taking the ways away must bring back exactly the first picture, with no remains of the paint.
  land.SetWays({});
  world.Frame(1.0 / 30);
  EXPECT_EQ(draw(), before);
}

// Where the processor draws, what stands is kept from picture to picture. Nobody may see that.
TEST_F(RenderTest, WhatIsKeptOfTheLastPictureLooksAsIfDrawnAnew) {
  auto& scenery = world.Create("land").Add<SceneryView>();
  scenery.scenery = "arena_harbour";
  auto& camera = MakeCamera({0, 20, -10});
  camera.Look({{0, 0, 0}, 50, 0, 30, 40});
  // The rig gets its own copy of the scenery's light, and the reference points into the rig. Later
  // changes to the sun and the snow therefore reach the camera without touching the scenery.
  auto& light = camera.object->Add<LightRig>().light;
  light = scenery.GetScenery()->light;
  camera.light = camera.object->Get<LightRig>();
  auto& tower = MakeModel("buildings/Tower", {-4, 0, 0});
  auto& barrel = MakeModel("parts/barrel", {2, 0, 0});
  auto draw = [&](float resolution) {
    renderer->quality.resolution = resolution;
    screen->Begin();
    renderer->Draw();
    screen->End();
    return screen->Read();
  };
  // Lets the kept picture settle while the barrel moves on by 0.02 with every frame, so there is
  // always something that must be drawn anew. The first 130 frames carry it 2.6 along.
  auto rest = [&](int pictures) {
    for (int i = 0; i < pictures; ++i) {
      world.Frame(1.0 / 30);
      barrel.object->SetPosition(barrel.object->Position() + vec3(0.02f, 0, 0));
      draw(1);
    }
  };
  rest(130);  // all but the barrel have settled
  // The changes run in this order and build on each other: the tint is taken back by the next
  // entry, and the tower is a windmill by the time it goes.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"only time passes", [] {}},
      {"the camera moves", [&] { camera.object->SetPosition(camera.object->Position() + vec3(1, 0, 0)); }},
      {"somebody is lit", [&] { tower.tint.b = 0.5f; }},
      {"and is not any more", [&] { tower.tint = {}; }},
      {"a building moves", [&] { tower.object->SetPosition(vec3(-2, 0, 0)); }},
      {"another comes", [&] { MakeModel("buildings/Tower", vec3(0, 0, 5)); }},
      {"one becomes another", [&] { tower.model = "parts/windmill"; }},
      {"one goes", [&] { tower.object->SetActive(false); }},
      {"the sun sinks", [&] { light.from.y = 0.2f; }},
      {"snow falls", [&] { light.cover = vec4(0.8f); }},
      {"the land is coarser", [&] { renderer->quality.coarsePaint = 2; }},
      {"metal mirrors nothing", [&] { renderer->quality.mirrors = false; }},
  };
  for (auto& [what, change] : changes) {
    rest(4);
    world.Frame(1.0 / 30);
    change();
    // This picture may use what was kept. The one at half size drops all that, and the next at
    // full size is drawn from nothing. No world frame lies between them, so both show the same
    // moment and must match in every byte.
    Picture next = draw(1);
    draw(0.5f);  // nothing is kept of a picture of another size
    EXPECT_EQ(next.rgba, draw(1).rgba) << what;
  }
}

TEST_F(RenderTest, ACameraThatDriftsIsFollowedInStepsTooSmallToSee) {
  world.Create("land").Add<SceneryView>().scenery = "yard";
  MakeModel("buildings/Tower");
  auto& camera = MakeCamera({0, 20, -10});
  camera.Look({{0, 0, 0}, 50, 0, 30, 40});
  const vec3 home = camera.object->Position();
  auto drawFrom = [&](float aside) {
    camera.object->SetPosition(home + vec3(aside, 0, 0));
    screen->Begin();
    renderer->Draw();
    screen->End();
    return screen->Read();
  };
  // The mean difference for each byte of two pictures of the same size.
  auto difference = [](const Picture& a, const Picture& b) {
    double sum = 0;
    for (size_t i = 0; i < a.rgba.size(); ++i) sum += std::abs(int(a.rgba[i]) - int(b.rgba[i]));
    return sum / double(a.rgba.size());
  };
  constexpr int STEPS = 100;
  constexpr float FAR = 2;  // eight pixels
  Picture first = drawFrom(0), last = first;
  int same = 0;
  for (int i = 1; i <= STEPS; ++i) {
    Picture next = drawFrom(FAR * float(i) / STEPS);
    // Each step moves the camera by 0.02, less than a tenth of a pixel. More than half of the
    // pictures must equal the one before, which works only if such small moves are held back until
    // they add up.
    same += next.rgba == last.rgba;
    last = std::move(next);
  }
  EXPECT_GT(same, STEPS / 2) << "nothing of a picture serves for the next";
  // Goes to the other side first, so that the next picture comes from a jump and not from the
  // drift. The end of the drift must look much more like it than like the start, or the held back
  // moves would have piled up.
  drawFrom(-FAR);
  EXPECT_LT(difference(last, drawFrom(FAR)), difference(last, first) / 4) << "it stays behind";
}

TEST_F(RenderTest, EveryKindOfViewCanBeDrawnInEveryState) {
  auto& camera = MakeCamera({0, 1, -8});
  Object& figure = world.Create("figure");
  auto& pose = figure.Add<ClipPose>();
  pose.clip = "strike_sword";
  pose.stance = "guard_sword";
  pose.time = 0.4f;
  auto& view = figure.Add<FigureView>();
  view.body = "fighters/shieldman";
  view.right = "items/sword";
  figure.Add<BladeTrail>();
  camera.SetPicture(100, 100);
  // Runs through body, item and blade trail both solid and half faded.
  for (float opacity : {1.0f, 0.5f}) {
    view.opacity = opacity;
    renderer->Draw();
    EXPECT_GT(Covered(renderer->Read(camera)), 80);
  }
  EXPECT_GT(view.PlaceOf("R_Hand").y, 1.5f);
  // A body that cannot be loaded, and after it a figure that is destroyed at once, must each
  // survive a Draw. At the end nothing of the figure may be left in the picture.
  view.body = "fighters/nobody";
  renderer->Draw();
  figure.DestroyNow();
  renderer->Draw();
  EXPECT_EQ(Covered(renderer->Read(camera)), 0);
}

TEST(ParticleTest, EffectsKeepTheirTimeWithoutADisplay) {
  World world;
  auto& sparks = world.Create("sparks").Add<ParticleView>();
  sparks.effect = "sparks";
  sparks.Play();
  EXPECT_TRUE(sparks.IsAlive());
  // Runs for the longest life and one second more; a life of 2 seconds would make 180 frames.
  for (int i = 0; i < 60 * (sparks.LongestLife() + 1); ++i) world.Frame(1.0 / 60);
  EXPECT_FALSE(sparks.IsAlive());
  // Emit throws single particles without starting the effect, so it is alive but not playing.
  sparks.Emit(3);
  EXPECT_TRUE(sparks.IsAlive());
  EXPECT_FALSE(sparks.IsPlaying());
}

TEST(ParticleTest, AnEffectThatIsNamedAfterwardsPlaysByItself) {
  World world;
  auto& early = world.Create("early").Add<ParticleView>();
  auto& quiet = world.Create("quiet").Add<ParticleView>();
  world.Frame(1.0 / 60);
  quiet.playsOnEnable = false;
  // The first frame passed with no effect named. Naming one later must start it in the next frame,
  // but only where playsOnEnable is still set.
  early.effect = quiet.effect = "confetti";
  world.Frame(1.0 / 60);
  EXPECT_TRUE(early.IsPlaying());
  EXPECT_FALSE(quiet.IsAlive());
}

TEST(PictureTest, HalfAPictureHasTheMeanOfEachFourPoints) {
  Picture picture{5, 2, {}};
  for (uint8_t row : {0, 100})
    for (uint8_t column = 0; column < 5; ++column) picture.rgba.insert(picture.rgba.end(), {row, column, 255, 0});
  Picture half = picture.Halved();
  ASSERT_EQ(std::pair(half.width, half.height), std::pair(2, 1));
  // The fifth column has no partner and is dropped. Red is the mean of 0, 0, 100 and 100; green is
  // 0.5 for columns 0 and 1 and 2.5 for columns 2 and 3, and halves are rounded up to 1 and 3.
  EXPECT_EQ(half.rgba, (std::vector<uint8_t>{50, 1, 255, 0, 50, 3, 255, 0}));
}
}  // namespace
