/*
 * Checks the small numeric types by fixed examples: seeded draws that repeat and stay in range,
 * curves evaluated at and far beyond their keys, and colours taken through text and hue and back.
 */
#include <gtest/gtest.h>

#include "engine/base/colour.h"
#include "engine/base/curve.h"
#include "engine/base/random.h"

namespace {
TEST(RandomTest, ASeedOrAKeptStateRepeatsTheDraws) {
  Random a(7), b(7), c(8);
  EXPECT_EQ(a.Next(), b.Next());
  EXPECT_NE(a.Next(), c.Next());
  Random::State kept = a.GetState();
  float first = a.Value();
  a.SetState(kept);
  EXPECT_EQ(a.Value(), first);
}

TEST(RandomTest, IntegersExcludeTheirUpperBoundAndSpreadEvenly) {
  Random random(1);
  std::map<int, int> drawn;
  // The upper bound is excluded, so -1, 0, 1 and 2 share 40000 draws, about 10000 each.
  for (int i = 0; i < 40000; ++i) ++drawn[random.Range(-1, 3)];
  ASSERT_EQ(drawn.size(), 4u);
  for (auto [value, times] : drawn) EXPECT_NEAR(times, 10000, 500) << value;
  // An empty range gives its lower bound.
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_GE(random.Range(INT32_MIN, INT32_MAX), INT32_MIN);
  for (int i = 0; i < 1000; ++i) {
    float f = random.Range(2.0f, 2.5f);
    ASSERT_TRUE(f >= 2 && f <= 2.5f);
    ASSERT_LE(glm::length(random.InUnitCircle()), 1.0001f);
  }
}

TEST(CurveTest, KeepsItsEndValuesWhateverIsAsked) {
  Curve line = Curve::Through({{0, 1}, {10, 2}, {20, 0}});
  // Time 15 lies midway between the keys 2 and 0, hence 1. Times outside the keys take the nearest
  // end value, and NAN takes the first.
  for (auto [time, value] : std::initializer_list<std::pair<float, float>>{
           {-1, 1}, {0, 1}, {5, 1.5f}, {10, 2}, {15, 1}, {20, 0}, {1e30f, 0}, {INFINITY, 0}, {-INFINITY, 1}, {NAN, 1}})
    EXPECT_FLOAT_EQ(line.At(time), value) << time;
  EXPECT_EQ(Curve().At(3), 0);

  // With flat tangents the curve is 3t² - 2t³, so 0.25 gives 0.1875 - 0.03125 = 0.15625.
  Curve smooth{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
  EXPECT_FLOAT_EQ(smooth.At(0.5f), 0.5f);
  EXPECT_FLOAT_EQ(smooth.At(0.25f), 0.15625f);
  // An infinite tangent makes a step: 3 holds right up to the next key.
  Curve step{{{0, 3, 0, INFINITY}, {1, 5, INFINITY, 0}}};
  EXPECT_EQ(step.At(0.99f), 3);
  EXPECT_EQ(step.At(1), 5);
}

TEST(ColourTest, TextAndHueReadBack) {
  using Form = type_detail::TextForm<Colour>;
  for (const char* text : {"#e9cf9c", "#e9cf9c80", "#00000000"}) EXPECT_EQ(Form::To(*Colour::Parse(text)), text);
  for (const char* bad : {"", "#fff", "#12345g", "e9cf9c", "#e9cf9c8", "#-12345"})
    EXPECT_FALSE(Colour::Parse(bad)) << bad;
  for (uint32_t rgb : {0x000000u, 0xffffffu, 0xff0000u, 0x12c9a4u, 0x7a14ffu, 0xffee01u}) {
    Colour c = Colour::Hex(rgb);
    vec3 hsv = c.ToHsv();
    EXPECT_EQ(Form::To(Colour::FromHsv(hsv.x, hsv.y, hsv.z)), Form::To(c));
  }
}
}  // namespace
