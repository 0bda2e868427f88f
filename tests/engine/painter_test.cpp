/*
 * Draws small scenes with Painter into a hidden window and checks single points of the picture
 * read back. The fixture's Draw wraps a scene in the Begin and End of both screen and painter, and
 * At turns a point into a Colour. Other tests count draw calls, or compare the brightness of
 * pictures. The last two need no window: they check the painter's bookkeeping without a display
 * and the theme's tokens.
 */
#include "engine/paint/painter.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/parts.h"
#include "engine/render/screen.h"

namespace {
constexpr Colour RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1};

// Both ends of the gradient get the same colour, so points can be compared exactly.
BoxStyle Plain(Colour colour, float radius = 0) { return {.radius = radius, .top = colour, .bottom = colour}; }

class PainterTest : public testing::Test {
 protected:
  // Without OpenGL the tests are skipped, not failed. The painter is made after the window and
  // given up in TearDown, while the window is still open.
  void SetUp() override {
    screen_ = Screen::Open({"test", 320, 180, false});
    if (!screen_) GTEST_SKIP() << "no OpenGL here";
    painter_ = std::make_unique<Painter>();
  }
  void TearDown() override { painter_.reset(); }

  // The window stays 320 by 180 whatever the scale; a larger scale only shrinks the canvas that
  // fits in it. The painter must End before Read, as it gathers shapes into joint calls.
  Picture Draw(const std::function<void(Painter&)>& draw, float scale = 1) {
    screen_->Begin();
    painter_->Begin(320, 180, scale);
    draw(*painter_);
    painter_->End();
    return screen_->Read();
  }
  static Colour At(const Picture& picture, int x, int y) {
    const uint8_t* p = picture.At(x, y);
    return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255};
  }

  std::unique_ptr<Screen> screen_;
  std::unique_ptr<Painter> painter_;
};

// The fourth box touches neither the bar nor the blue box, so it may be drawn with the first one
// without changing what covers what. That makes three calls: red boxes, letter, blue box.
TEST_F(PainterTest, WhatIsDrawnLaterLiesOnTop) {
  // Boxes and letters take different calls, yet each covers what came before it.
  const TextStyle style{.font = "figures", .size = 60, .colour = GREEN};
  TextLayout block("\u2014", style);  // a thick bar
  Picture picture = Draw([&](Painter& p) {
    p.Box({0, 0, 100, 100}, Plain(RED));
    p.Text(block, {0, 0}, style);
    p.Box({0, 0, 30, 100}, Plain(BLUE));
    p.Box({200, 0, 50, 50}, Plain(RED));
  });
  // How high the bar sits depends on the font, so it is searched for downwards at x = 40, where
  // only red and the bar can be.
  int y = 0;
  while (y < 90 && At(picture, 40, y).g < 0.5f) ++y;
  ASSERT_LT(y, 90) << "the letter is on the red box";
  EXPECT_GT(At(picture, 10, y).b, 0.9f) << "and under the blue one";
  EXPECT_EQ(At(picture, 40, 5), RED);
  EXPECT_EQ(At(picture, 220, 20), RED);
  EXPECT_EQ(painter_->DrawCalls(), 3) << "the last box joins the first";
}

TEST_F(PainterTest, TheDotsOverALetterStayTwoInBoldHeadings) {
  const TextStyle style{.font = "heading", .size = 36, .colour = GREEN};
  for (const char* letter : {"\u00c4", "\u00d6", "\u00dc", "\u00e4"}) {
    TextLayout text(letter, style);
    Picture picture = Draw([&](Painter& p) { p.Text(text, {20, 20}, style); });
    // Counts the runs of green in a row by their left edges, which is why x starts at 1 and looks
    // back at x - 1.
    auto partsAt = [&](int y) {
      int parts = 0;
      for (int x = 1; x < 320; ++x) parts += At(picture, x, y).g > 0.6f && At(picture, x - 1, y).g <= 0.6f;
      return parts;
    };
    int top = 0;
    while (top < 170 && !partsAt(top)) ++top;
    // The first row with green is the top of the dots. Three rows further down they must still be
    // two; had the bold strokes run together, it would be one.
    EXPECT_EQ(partsAt(top + 3), 2) << letter;
  }
}

TEST_F(PainterTest, ClipsPosesAndFadesNest) {
  Picture picture = Draw([](Painter& p) {
    // Nested clips keep what they share: x from 50 to 110 and y from 10 to 60. So 49 is black and
    // 50 red, 109 is red and 110 black.
    p.PushClip({10, 10, 100, 100});
    p.PushClip({50, 0, 300, 60});
    p.Box({0, 0, 320, 180}, Plain(RED));
    p.PopClip();
    // The pivot is 200, 0: x goes to 200 - 10 * 2 - 100 = 80 and y to 5 * 2 + 70 = 80. The outer
    // clip was pushed before the pose and stays unmoved.
    p.PushPose({200, 0}, {2, 2}, 0, {-100, 70});
    p.Box({190, 5, 10, 10}, Plain(GREEN));  // lands at 80 80, twice as large
    p.PopPose();
    p.PopClip();
    // Fades multiply, 0.5 * 0.5, so full blue arrives as 0.25.
    p.PushFade(0.5f);
    p.PushFade(0.5f);
    p.Box({200, 100, 50, 50}, Plain(BLUE));
    p.PopFade();
    p.PopFade();
    // A clip pushed under a pose turns with it. The square of 20 becomes a diamond that reaches
    // 14.1 from its middle: 293, 50 is now inside, while the old corner at 271, 41 is outside.
    p.PushPose({280, 50}, {1, 1}, 45, {});
    p.PushClip({270, 40, 20, 20});
    p.Box({240, 0, 80, 100}, Plain(BLUE));  // only the turned square shows
    p.PopClip();
    p.PopPose();
  });
  struct {
    int x, y;
    Colour colour;
  } expected[] = {{49, 30, {0, 0, 0}}, {50, 30, RED},        {109, 59, RED},  {110, 30, {0, 0, 0}},
                  {60, 60, {0, 0, 0}}, {82, 82, GREEN},      {99, 99, GREEN}, {79, 85, {0, 0, 0}},
                  {280, 38, BLUE},     {271, 41, {0, 0, 0}}, {293, 50, BLUE}};
  for (auto& e : expected) EXPECT_EQ(At(picture, e.x, e.y), e.colour) << e.x << " " << e.y;
  EXPECT_NEAR(At(picture, 220, 120).b, 0.25f, 0.01f);
}

// The row at 40 would cross the button if its width were not scaled to 0.
TEST_F(PainterTest, WhatHasShrunkToNothingIsNotSeen) {
  Picture picture = Draw([](Painter& p) {
    p.PushPose({50, 50}, {0, 1}, 0, {});
    DrawButton(p, {0, 0, 200, 68}, {.label = "Sign in", .icon = "gold"});
    p.PopPose();
  });
  for (int x = 0; x < 320; ++x) ASSERT_EQ(At(picture, x, 40), Colour(0, 0, 0));
}

// A radius of half the side makes the clip a circle; the point 5, 5 lies 63 from its middle.
// Sectors start straight up and run clockwise, the order in which the quarters are listed, so a
// sweep of 90 shows the first and 270 the first three.
TEST_F(PainterTest, RoundClipsAndSectorsCutWhatLiesInThem) {
  Picture picture = Draw([](Painter& p) {
    p.PushClip({0, 0, 100, 100}, 50);
    p.Box({0, 0, 100, 100}, Plain(RED));
    p.PopClip();
    for (float sweep : {90.0f, 270.0f}) {
      vec2 middle{sweep == 90 ? 150.0f : 250.0f, 50};
      p.PushSector(middle, 0, sweep);
      p.Box({middle.x - 40, 10, 80, 80}, Plain(GREEN));
      p.PopSector();
    }
  });
  EXPECT_EQ(At(picture, 50, 50), RED);
  EXPECT_EQ(At(picture, 5, 5), Colour(0, 0, 0));
  // Right above, right below, left below, left above of each middle.
  std::pair<int, int> quarters[] = {{10, -10}, {10, 10}, {-10, 10}, {-10, -10}};
  for (int i = 0; i < 4; ++i) {
    auto [x, y] = quarters[i];
    EXPECT_EQ(At(picture, 150 + x, 50 + y).g, i < 1) << i;
    EXPECT_EQ(At(picture, 250 + x, 50 + y).g, i < 3) << i;
  }
}

// Neither the places nor the scales give whole pixels: 20.3 * 1.25 is 25.375. A point that is
// neither black nor full red would be a blurred edge.
TEST_F(PainterTest, EdgesAreCrispAtEveryScale) {
  for (float scale : {1.0f, 1.25f, 1.5f, 1.777f}) {
    Picture picture = Draw([](Painter& p) { p.Box({20.3f, 20.6f, 61.1f, 40.2f}, Plain(RED)); }, scale);
    for (int x = 0; x < 320; ++x) {
      float red = At(picture, x, int(40 * scale)).r;
      ASSERT_TRUE(red == 0 || red == 1) << "scale " << scale << " at " << x;
    }
  }
}

// The 160 sizes of four letters ask for 640 drawn letters. A black box then hides them, so green
// can only come from the bar drawn last, after room had to be found again. Each TextLayout is a
// temporary that is gone before the painter's End.
TEST_F(PainterTest, MoreLettersThanFitAreStillDrawn) {
  // Each size is drawn anew; together they need many times the room that there is.
  const TextStyle last{.font = "figures", .size = 120, .colour = GREEN};
  Picture picture = Draw([&](Painter& p) {
    for (float size = 60; size < 300; size += 1.5f) {
      TextStyle style{.font = "figures", .size = size, .colour = RED};
      p.Text(TextLayout("WMQ8", style), {0, -200}, style);
    }
    p.Box({0, 0, 320, 180}, Plain({0, 0, 0}));
    p.Text(TextLayout("\u2014", last), {0, 0}, last);
  });
  int green = 0;
  for (int y = 0; y < 180; ++y) green += At(picture, 60, y).g == 1;
  EXPECT_GT(green, 5);
}

TEST_F(PainterTest, EveryIconCanBeSeen) {
  Log::Capture log;
  for (const std::string& path : Assets::List("icons", ".svg")) {
    std::string name = path.substr(strlen("icons/"));
    Picture picture = Draw([&](Painter& p) {
      p.Box({0, 0, 320, 180}, Plain(BLUE));
      p.Icon(name, {10, 10, 36, 36});
    });
    int drawn = 0;
    for (int y = 10; y < 46; ++y)
      for (int x = 10; x < 46; ++x) drawn += !(At(picture, x, y) == BLUE);
    bool isPart = name.starts_with("banners/");  // small ones too, and the plain pattern is nothing
    // 200 of the 36 * 36 = 1296 points must differ from the ground. For banner parts this asks
    // nothing, and only the error count below speaks for them.
    EXPECT_GE(drawn, isPart ? 0 : 200) << name;
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// One man in twelve sees red and green as the same yellow; a lighter and a darker one he tells apart.
TEST_F(PainterTest, NothingIsToldApartByRedAndGreenAlone) {
  // Brightness is red's share of r plus the rest of g; blue is left out. Pure green against pure
  // red gives 0.89 - 0.11 = 0.78 for the first share and 0.71 - 0.29 = 0.42 for the second. The
  // mean is taken only over points that differ, and two equal pictures give 0 / 0, which fails the
  // comparison as well.
  auto expectLighter = [&](const std::string& one, const Picture& first, const Picture& second, float by) {
    for (float red : {0.11f, 0.29f}) {  // its share in that yellow, for both kinds of such eyes
      float lighter = 0;
      int differ = 0;
      for (int y = 0; y < 66; ++y)
        for (int x = 0; x < 66; ++x) {
          Colour a = At(first, x, y), b = At(second, x, y);
          lighter += glm::mix(a.g - b.g, a.r - b.r, red);
          differ += !(a == b);
        }
      EXPECT_GT(lighter / float(differ), by) << one << ", " << red;
    }
  };
  auto life = [&](bool enemy) { return Draw([&](Painter& p) { DrawLifeBar(p, {0, 0, 66, 14}, {.enemy = enemy}); }); };
  expectLighter("own life", life(false), life(true), 0.25f);  // small, and seen in a crowd
  for (std::string size : {"small", "medium", "big"}) {
    auto orb = [&](const std::string& colour) {
      return Draw([&](Painter& p) { p.Icon("orb-" + colour + "-" + size, {0, 0, 66, 66}); });
    };
    expectLighter("green orb, " + size, orb("green"), orb("orange"), 0.12f);
    expectLighter("pink orb, " + size, orb("pink"), orb("blue"), 0.12f);
  }
}

// Draw is fixed to 320 by 180, so this test begins and ends by hand. The buttons are 280 by 40 in
// steps of 290 and 46 and never overlap, so their like parts may share calls.
TEST_F(PainterTest, AListOfButtonsTakesFewCalls) {
  screen_->Resize(1280, 720);
  screen_->Begin();
  painter_->Begin(1280, 720, 1);
  DrawPanel(*painter_, {40, 14, 1200, 690}, "Options");
  for (int i = 0; i < 40; ++i) {
    Area row{60.0f + float(i % 4) * 290, 100.0f + float(i / 4) * 46, 280, 40};
    DrawButton(*painter_, row, {.label = "Sign in", .icon = "gold"});
  }
  painter_->End();
  EXPECT_LE(painter_->DrawCalls(), 12);
}

// Uses no fixture, because Screen::Get must be null here. The painter still tracks canvas size and
// open clips and fades, but makes no calls.
TEST(HeadlessPainterTest, KeepsItsBooksWithoutADisplay) {
  ASSERT_EQ(Screen::Get(), nullptr);
  Painter painter;
  Log::Capture log;
  painter.Begin(2560, 1440, 2);
  EXPECT_EQ(painter.CanvasSize(), vec2(1280, 720));
  DrawPanel(painter, {40, 14, 1200, 690}, "Options", "gear");
  painter.PopClip();
  painter.PushFade(0.5f);
  painter.End();
  EXPECT_EQ(log.Count(LogLevel::Error), 2) << "a clip too many taken back, a fade left open";
  EXPECT_EQ(painter.DrawCalls(), 0);
}

TEST(ThemeTest, EveryTokenIsSet) {
  Log::Capture log;
  const Theme& theme = Theme::Get();
  // Walks the described fields, so a new token is covered without a change here. A token counts as
  // unset when it still equals a default Colour, and FindFill must return the very same object,
  // not an equal one.
  for (const Field& field : TypeOf<Theme::Fills>().fields) {
    const Fill& fill = *static_cast<const Fill*>(field.In(&theme.fills));
    EXPECT_NE(fill.bottom, Colour()) << field.name;
    EXPECT_EQ(&Theme::FindFill(field.name), &fill);
  }
  for (const Field& field : TypeOf<Theme::Colours>().fields)
    EXPECT_NE(*static_cast<const Colour*>(field.In(&theme.colours)), Colour()) << field.name;
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  // An unknown name is logged once, however often it is asked for.
  Theme::FindFill("lilac");
  Theme::FindFill("lilac");
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}
}  // namespace
