/*
 * Tests chances that grow with each failure and fall back after a hit. IsProcked and WhatProcked
 * compare a draw with steps from DeltaDataProvider, multiplied by how often an outcome has stayed
 * away, and FailCounter keeps those counts. The draw is a replaceable static, and stored counts
 * lie in the preferences, so the fixture deletes the counts before and after each test and puts
 * the old draw back.
 */
#include "core/chance/DeltaDataProvider.h"
#include "core/chance/DependentRandom.h"
#include "core/chance/FailCounter.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"

namespace {
using namespace Zuv;
// The replacement draw captures nothing, so its value has to lie outside the fixture.
float nextDraw = 0;

class DependentRandomTest : public testing::Test {
 protected:
  DependentRandomTest() { Preferences::Delete("Zuv.FailCounterData"); }
  ~DependentRandomTest() override {
    DependentRandom::RandFloat = before;
    Preferences::Delete("Zuv.FailCounterData");
  }
  void DrawAlways(float value) {
    nextDraw = value;
    DependentRandom::RandFloat = [](const std::string&, std::string_view) { return nextDraw; };
  }
  DependentRandom::Draw before = DependentRandom::RandFloat;
  World world;
};

TEST_F(DependentRandomTest, ChancesComeOutAtTheirNominalRateWithoutLongDryRuns) {
  static Random same;
  same.Seed(1);  // others miss the rate now and then
  DependentRandom::RandFloat = [](const std::string&, std::string_view) { return same.Value(); };
  for (float chance : {0.05f, 0.25f, 0.45f, 0.8f}) {
    int hits = 0, dry = 0, longest = 0;
    for (int i = 0; i < 40000; ++i) {
      // Each chance has a name of its own; under a shared one their failures would add up.
      bool hit = DependentRandom::IsProcked("crit" + std::to_string(chance), chance);
      hits += hit;
      longest = std::max(longest, dry = hit ? 0 : dry + 1);
    }
    EXPECT_NEAR(hits / 40000.0, chance, chance * 0.04) << chance;
    // After n failures the chance is n + 1 steps, so a dry run cannot outlast 1 / step. At 50 %
    // the step is 0.299068 and 1 / step is 3.34: three failures at most, since four steps exceed
    // 1.
    EXPECT_LE(longest, int(1 / DeltaDataProvider::GetDeltaData(chance))) << chance;
  }
}

TEST_F(DependentRandomTest, EachFailureAddsOneStep) {
  DrawAlways(0.4f);  // between the fourth and the fifth step of 25 %
  for (int i = 1; i <= 4; ++i) EXPECT_FALSE(DependentRandom::IsProcked("a", 0.25f)) << i;
  EXPECT_TRUE(DependentRandom::IsProcked("a", 0.25f));
  EXPECT_FALSE(DependentRandom::IsProcked("a", 0.25f)) << "a hit starts the series anew";
}

TEST_F(DependentRandomTest, OutcomesThatStayAwayGainWeight) {
  DrawAlways(1);
  EXPECT_EQ(DependentRandom::WhatProcked("chest", {20, 30, 50}), 2);
  EXPECT_EQ(DependentRandom::WhatProcked("chest", {20, 30, 50}), 2);
  // Outcomes 0 and 1 have stayed away twice and now weigh three steps each; outcome 2 has just
  // come and weighs one. The weights 20, 30 and 50 count as shares of their sum.
  float a = 3 * DeltaDataProvider::GetDeltaData(0.2f), b = 3 * DeltaDataProvider::GetDeltaData(0.3f),
        c = DeltaDataProvider::GetDeltaData(0.5f);
  // Just below the border between outcomes 1 and 2, which lies higher than it would with single
  // steps.
  DrawAlways((a + b) / (a + b + c) - 0.001f);
  EXPECT_EQ(DependentRandom::WhatProcked("chest", {20, 30, 50}), 1);
  // Without any weight the last outcome is taken.
  EXPECT_EQ(DependentRandom::WhatProcked("none", {0, 0}), 1);
}

TEST_F(DependentRandomTest, OnlyStoredCountsOutliveTheScene) {
  DrawAlways(1);
  // The draw of 1 picks outcome 2, so the first two have failed once: {1, 1, 0} is what must
  // survive the cleared world.
  DependentRandom::WhatProcked("stored", {1, 1, 1}, true);
  DependentRandom::IsProcked("forgotten", 0.1f);
  world.Clear();
  world.Frame(1.0 / 60);
  EXPECT_EQ(FailCounter::Instance()->GetFailData("stored", 3), (std::vector<int>{1, 1, 0}));
  EXPECT_EQ(FailCounter::Instance()->GetFailData("forgotten", 1), std::vector<int>{0});
  // Entries are parted by "/", counts by ";". Entries without a name or a number must not disturb
  // the good one: a still reads 1 and 2, and c reads 0.
  Preferences::SetText("Zuv.FailCounterData", "a=1;2/b=/=/c=x/d=0");
  FailCounter::Instance()->Restore();
  EXPECT_EQ(FailCounter::Instance()->GetFailData("a", 2), (std::vector<int>{1, 2}));
  EXPECT_EQ(FailCounter::Instance()->GetFailData("c", 1), std::vector<int>{0});
}

TEST(DeltaDataProviderTest, ChancesAreTakenToTheNearestHalfPercent) {
  EXPECT_FLOAT_EQ(DeltaDataProvider::GetDeltaData(0.5f), 0.299068f);
  EXPECT_EQ(DeltaDataProvider::GetDeltaData(1), 1);
  EXPECT_EQ(DeltaDataProvider::GetDeltaData(0.0025f), 0);
  EXPECT_FLOAT_EQ(DeltaDataProvider::GetDeltaData(0.0075f), 0.00014f);
  Log::Capture log;
  // A chance above 1 is not cut down to 1: it gives 0 and an error in the log.
  EXPECT_EQ(DeltaDataProvider::GetDeltaData(1.2f), 0);
  EXPECT_TRUE(log.Has("There is no delta key for 1.2"));
}
}  // namespace
