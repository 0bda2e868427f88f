/*
 * Builds small windows on a canvas and checks them as a player would meet them. ScreenReader tells
 * what can be seen and in which order, CheckLayout names faults in the layout, and the other tests
 * run frames to watch windows open and labels follow objects. Make and MakeButton put the parts
 * below a parent at a given place. Language and text source are shared beyond one test, so the
 * fixture reloads them at its end.
 */
#include "core/texts/LocalizationManager.h"
#include "engine/render/collider.h"
#include "engine/ui/button.h"
#include "engine/ui/check.h"
#include "engine/ui/display.h"
#include "engine/ui/follow.h"
#include "engine/ui/motion.h"
#include "engine/ui/reader.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"

namespace {
// What a person sees of a window, and what would be wrong with it.
class WindowTest : public testing::Test {
 protected:
  ~WindowTest() override { LocalizationManager::getInstance().Reload(); }
  template <class T>
  T& Make(Rect& parent, vec2 at, vec2 size, std::string name) {
    T& t = world.Create(std::move(name), parent.object).template Add<T>();
    t.at = at;
    t.size = size;
    return t;
  }
  // The size is fixed at 220 x 68, and places in the tests count on it: a button at {100, 300} has
  // its centre at 210,334.
  Button& MakeButton(Rect& parent, vec2 at, std::string name, Words label) {
    Button& b = Make<Button>(parent, at, {220, 68}, std::move(name));
    b.label = std::move(label);
    return b;
  }
  World world;
  Canvas& canvas = Canvas::Make("canvas");
};

// Parts are read row by row from the side where a line starts, so the names come in the same order
// in both directions. The last button lies 300 down in a list only 100 high, so it is neither read
// nor found.
TEST_F(WindowTest, TheScreenIsReadAsAPersonSeesIt) {
  Text& title = Make<Text>(canvas, {100, 20}, {200, 40}, "title");
  title.text = "Upgrades";
  MakeButton(canvas, {400, 300}, "sell", "Sell");
  Button& upgrade = MakeButton(canvas, {100, 300}, "upgrade", "Upgrade");
  Surface& card = Make<Surface>(canvas, {700, 300}, {200, 100}, "card");
  Make<Text>(card, {10, 10}, {100, 30}, "name").text = "Varro";
  ScrollView& list = Make<ScrollView>(canvas, {0, 400}, {300, 100}, "list");
  Rect& content = Make<Rect>(list, {}, {300, 400}, "content");
  MakeButton(content, {0, 300}, "hidden", "Hidden");

  for (bool rightToLeft : {true, false}) {
    Language::Set("EN", rightToLeft);
    std::string names;
    for (const Seen& seen : ScreenReader::Read()) names += seen.name + " ";
    EXPECT_EQ(names, "title upgrade sell name list ") << "from each line's start";
  }
  EXPECT_EQ(ScreenReader::Find("upgrade")->object, upgrade.object) << "what reacts comes before what is only read";
  EXPECT_FALSE(ScreenReader::Find("Hidden"));

  // The popup is on a canvas of its own above the first and spans 50 to 350 by 250 to 450, which
  // takes in the whole button. A covered and disabled button is still found, and only marked as
  // such.
  Canvas& above = Canvas::Make("above", 1);
  Make<Surface>(above, {50, 250}, {300, 200}, "popup");
  upgrade.interactable = false;
  auto seen = ScreenReader::Find("Upgrade");
  ASSERT_TRUE(seen);
  EXPECT_TRUE(seen->covered);
  EXPECT_FALSE(seen->enabled);
  EXPECT_NE(ScreenReader::Describe().find("Button upgrade \"Upgrade\" at 210,334, off, covered"), std::string::npos)
      << ScreenReader::Describe();
}

// Each row makes one faulty part, expects exactly one fault from it and removes it again. The
// window must therefore have no fault before the loop, not even for the badge that lies on its
// button.
TEST_F(WindowTest, FaultsThatAPlayerWouldSeeAreFound) {
  Language::SetSource(
      [](std::string_view key) { return key == "ok" ? std::optional<std::string>("Fine") : std::nullopt; });
  MakeButton(canvas, {100, 100}, "good", Words::Key("ok"));
  Badge& badge = Make<Badge>(*canvas.Children().front(), {0, 0}, {32, 32}, "badge");
  badge.text = "3";
  EXPECT_EQ(CheckLayout(canvas), std::vector<std::string>{});

  // The parts are made by functions, so that each exists only while its own row is checked. Places
  // are worked out against the button named good, which spans 100 to 320 by 100 to 168: one at
  // {250, 150} overlaps it by 70 x 18.
  struct {
    const char* fault;
    std::function<Rect&()> make;
  } rows[] = {
      {"cut",
       [&]() -> Rect& {
         Text& t = Make<Text>(canvas, {0, 400}, {90, 30}, "it");
         t.text = "A very long story that nobody will ever read to its end";
         return t;
       }},
      {"has no text",
       [&]() -> Rect& {
         return MakeButton(canvas, {400, 400}, "it", Words::Key("nonsense"));
       }},
      {"too small for a finger: 40 x 64",
       [&]() -> Rect& {
         return Make<Button>(canvas, {600, 100}, {40, 40}, "it");
       }},
      {"lies over good",
       [&]() -> Rect& {
         return MakeButton(canvas, {250, 150}, "it", "");
       }},
      {"partly outside the screen",
       [&]() -> Rect& {
         return MakeButton(canvas, {1200, 600}, "it", "");
       }},
      {"lies over \"Fine\"",
       [&]() -> Rect& {
         Text& t = Make<Text>(canvas, {180, 110}, {200, 40}, "it");
         t.text = "over the button";
         return t;
       }},
  };
  for (auto& row : rows) {
    Rect& made = row.make();
    auto faults = CheckLayout(canvas);
    ASSERT_EQ(faults.size(), 1u) << row.fault;
    EXPECT_TRUE(faults[0].starts_with("it: ") && faults[0].ends_with(row.fault)) << faults[0];
    // Destroy would leave the part in place until the frame ends, and no frame runs here, so the
    // next row would count its fault too.
    made.object->DestroyNow();
  }
  Surface& popup = Make<Surface>(canvas, {0, 0}, {600, 600}, "popup");
  MakeButton(popup, {150, 150}, "above", "Above");
  EXPECT_EQ(CheckLayout(canvas), std::vector<std::string>{}) << "what a window covers is none of its faults";
}

// All three texts have the same place. The backdrop comes between the first two and keeps them
// apart, while the third is on the same side as the second and is a fault with that one alone.
TEST_F(WindowTest, TextsInFrontOfADarkenedSceneKeepOffEachOther) {
  auto write = [&](const char* words) { Make<Text>(canvas, {100, 100}, {200, 40}, words).text = words; };
  write("Behind");
  world.Create("backdrop", canvas.object).Add<Backdrop>().blurred = false;
  write("In front");
  EXPECT_EQ(CheckLayout(canvas), std::vector<std::string>{});
  write("Over it");
  EXPECT_EQ(CheckLayout(canvas), std::vector<std::string>{"Over it: \"Over it\" lies over \"In front\""});
}

TEST_F(WindowTest, AWindowOpensAndClosesWithTheLook) {
  Panel& window = Make<Panel>(canvas, {}, {600, 400}, "window");
  CloseButton& close = Make<CloseButton>(window, {}, {64, 64}, "close");
  close.press = "Close";
  window.object->SetActive(false);
  Motion::Open(window);
  EXPECT_TRUE(window.object->IsActive());
  EXPECT_EQ(window.alpha, 0);
  // Opening has 20 frames, a third of a second, and closing below has 12, a fifth. A movement that
  // takes longer fails here.
  for (int i = 0; i < 20; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(window.alpha, 1);
  EXPECT_EQ(window.object->LocalScale(), vec3(1));
  close.Press();
  for (int i = 0; i < 12; ++i) world.Frame(1.0 / 60);
  EXPECT_FALSE(window.object->IsActive());
  EXPECT_EQ(window.alpha, 1) << "it can be shown again without a movement";
}

// A hundred canvas units to one of the world puts the figure, with its offset, at 640 - 300 = 340
// and 360 - 100 = 260. The pivot is the label's middle, so its corner is at {320, 250}, in both
// directions of reading.
TEST_F(WindowTest, LabelsFollowTheirFigureInEveryLanguage) {
  Object& figure = world.Create("figure");
  CameraView& camera = world.Create("camera").Add<CameraView>();
  camera.height = 7.2f;  // a hundred units of the canvas for one of the world
  camera.object->SetPosition({0, 0, -10});
  figure.SetPosition({-3, 0, 0});
  Rect& label = Make<Rect>(canvas, {}, {40, 20}, "label");
  Follow& follow = label.object->Add<Follow>();
  follow.target = figure;
  follow.offset = {0, 1, 0};
  for (bool rightToLeft : {false, true}) {
    Language::Set("EN", rightToLeft);
    label.anchor.pivot = vec2(0.5f);
    world.Frame(1.0 / 60);
    EXPECT_EQ(label.OnCanvas(), (Area{320, 250, 40, 20}));
  }
  figure.SetPosition({3, 0, -20});
  world.Frame(1.0 / 60);
  EXPECT_GT(std::abs(label.OnCanvas().x), 5000) << "behind the camera";
  follow.staysInside = follow.leaves = follow.lingers = true;
  figure.Add<SphereCollider>();
  // The figure's centre is now 40 units outside the left edge and its sphere still reaches in, so
  // the label stays at the edge. At -7 the centre is 60 outside, and the sphere no longer reaches.
  figure.SetPosition({-6.8f, 0, 0});
  world.Frame(1.0 / 60);
  EXPECT_EQ(label.OnCanvas().x, 0) << "some of it is still seen";
  figure.SetPosition({-7, 0, 0});
  world.Frame(1.0 / 60);
  EXPECT_GT(std::abs(label.OnCanvas().x), 5000) << "nothing of it is";
}

// All three belong at 140 across, so at 120 for their left side. The third is on the screen by
// itself, at 10 from the top. The other two lie far above and are pushed to the upper edge, where
// the third is in their way; they line up beside it at 160 and 200.
TEST_F(WindowTest, WhoIsPushedToTheEdgeStandsBesideThoseWhoAreThere) {
  CameraView& camera = world.Create("camera").Add<CameraView>();
  camera.height = 7.2f;
  camera.object->SetPosition({0, 0, -10});
  auto mark = [&](vec3 place) -> Rect& {
    Rect& rect = Make<Rect>(canvas, {}, {40, 40}, "mark");
    rect.anchor.pivot = vec2(0.5f);
    Object& thing = world.Create("thing");
    thing.SetPosition(place);
    Follow& follow = rect.object->Add<Follow>();
    follow.target = thing;
    follow.staysInside = follow.keepsApart = true;
    return rect;
  };
  Rect &first = mark({-5, 9, 0}), &second = mark({-5, 8, 0}), &third = mark({-5, 3.3f, 0});
  for (int i = 0; i < 3; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(third.OnCanvas(), (Area{120, 10, 40, 40})) << "it is where it belongs";
  EXPECT_EQ(first.OnCanvas(), (Area{160, 0, 40, 40}));
  EXPECT_EQ(second.OnCanvas(), (Area{200, 0, 40, 40}));
  first.object->SetActive(false);
  // The freed place is not taken at once: after half a second the second mark has not moved, and
  // after a second and a half it has.
  for (int i = 0; i < 30; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(second.OnCanvas(), (Area{200, 0, 40, 40})) << "the next finger finds it where it was";
  for (int i = 0; i < 60; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(second.OnCanvas(), (Area{160, 0, 40, 40}));
}
}  // namespace
