/*
 * Checks where widgets that float over the world come to stand on the canvas, and what they show.
 * The fixture sets up a camera under which one unit of the world is a hundred of the canvas, so
 * the expected places can be worked out by hand. Tests move the fighter or a point, let frames
 * pass with Wait and then read the widget's place.
 */
#include "core/Footprint.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/world.h"
#include "windows/common/floats/FixUIPositionToWorldPoint.h"
#include "windows/common/floats/FloatingLabel.h"
#include "windows/common/floats/FloatingText.h"
#include "windows/common/floats/FloatingWidget.h"

namespace {
// A building whose footprint the test can change between two openings.
struct TestBuilding : Component, Footprint {
  glm::ivec2 cells{1};
  glm::ivec2 Cells() const override { return cells; }
  DESCRIBED_CLASS(TestBuilding)
};
DESCRIBE(TestBuilding) { type.Base<Component>(); }

class FloatsTest : public testing::Test {
 protected:
  FloatsTest() {
    CameraView& camera = world.Create("camera").Add<CameraView>();
    camera.object->SetPosition({0, 0, -10});
    camera.height = 7.2f;  // a hundred units of the canvas for one of the world
  }
  // Runs whole frames until the time is reached, so a positive time gives at least one frame and
  // zero gives none.
  void Wait(float seconds) {
    for (float t = 0; t < seconds; t += 1 / 60.0f) world.Frame(1 / 60.0);
  }
  World world;
  // Has to stay below world, since members are made in the order of their declaration and this one
  // is created in it.
  Object& fighter = world.Create("fighter");
};

TEST_F(FloatsTest, AWidgetKeepsClearOfItsBuilding) {
  TestBuilding& building = fighter.Add<TestBuilding>();
  Rect& rect = world.Create("float", Canvas::Make("HUD").object).Add<Rect>();
  QevUIFloat& widget = rect.object->Add<QevUIFloat>();
  EXPECT_FALSE(rect.object->IsActive());
  struct Case {
    glm::ivec2 cells;
    bool isTop;
    vec3 offset, then;
  };
  // Open writes its result back into offset, so each case sets it afresh. At the top, a depth of 5
  // moves z from 1 to 4, a depth of 1 only to 2. The height stays as it was in all four.
  for (const Case& c : {Case{{3, 5}, true, {1, 0, 1}, {2, 0, 4}},
                        {{1, 1}, true, {1, 0, 1}, {2, 0, 2}},
                        {{3, 5}, false, {1, 7, 1}, {-3, 7, -5}},
                        {{1, 1}, false, {0, 0, 1}, {0, 0, -2}}}) {
    building.cells = c.cells;
    widget.isTop = c.isTop;
    widget.offset = c.offset;
    widget.Open(&fighter);
    EXPECT_EQ(widget.offset, c.then);
  }
  EXPECT_TRUE(rect.object->IsActive());
}

TEST_F(FloatsTest, WidgetsStandBesideThingsAndOverPlaces) {
  Object& hud = *Canvas::Make("HUD").object;
  auto& beside = world.Create("beside", &hud).Add<Rect>().object->Add<FloatingWidget>();
  beside.Init(fighter, {1, 2});
  auto& over = world.Create("over", &hud).Add<Rect>().object->Add<FixUIPositionToWorldPoint>();
  over.SetWorldAnchorPoint({-2, 0, 0});
  auto at = [](Component& widget) {
    Area place = widget.Get<Rect>()->OnCanvas();
    return vec2(std::round(place.x), std::round(place.y));
  };
  Wait(0.1f);
  // The canvas has its middle at 640, 360 and y grows downwards. From the origin, {1, 2} is
  // therefore 100 to the right and 200 less in y.
  EXPECT_EQ(at(beside), vec2(640 + 100, 360 - 200));
  EXPECT_EQ(at(over), vec2(640 - 200, 360));
  // The widget beside the fighter follows him without another Init, while the one over a place has
  // to be told the new place.
  fighter.SetPosition({1, 0, 0});
  over.SetWorldAnchorPoint({0, 1, 0});
  Wait(0.1f);
  EXPECT_EQ(at(beside), vec2(640 + 200, 360 - 200));
  EXPECT_EQ(at(over), vec2(640, 360 - 100));
}

TEST_F(FloatsTest, OnlyAWordStandsAboveTheNumber) {
  Object& object = world.Create("label", Canvas::Make("HUD").object);
  auto& drawn = object.Add<DamageText>();
  auto& label = object.Add<FloatingLabel>();
  // A plain space parts the number from the word, and a text without digits is all word. The
  // no-break space before the percent sign parts nothing, nor does a sign in front.
  for (auto [text, number, word] : {std::tuple("45 Critical", "45", "Critical"),
                                    {"Blocked", "", "Blocked"},
                                    {"+5\u00a0%", "+5\u00a0%", ""},
                                    {"+%5", "+%5", ""}}) {
    label.EnableLabel(text, fighter, 1, {});
    EXPECT_EQ(std::pair(drawn.text, drawn.word), std::pair(std::string(number), std::string(word)));
  }
}

TEST_F(FloatsTest, AGainRisesFromItsSourceAndCloses) {
  Object& original = *Assets::Template("layouts/FloatingText");
  auto& text = *world.Instantiate(original, Canvas::Make("HUD").object).Get<FloatingText>();
  text.Setup("+450", Colour(1, 1, 0));
  text.Open(&fighter);
  Wait(0.1f);
  float low = text.Get<Rect>()->OnCanvas().y;
  Wait(0.9f);
  // Rising makes y smaller, hence the earlier value minus the later one: about 45 units in 0.9
  // seconds. It has closed by about 1.3 seconds.
  EXPECT_NEAR(low - text.Get<Rect>()->OnCanvas().y, 45, 3);
  Wait(0.3f);
  EXPECT_FALSE(text.object->IsActive());
}
}  // namespace
