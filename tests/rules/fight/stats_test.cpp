/*
 * Checks the arithmetic that fights rest on: seeded streams of random numbers, stat factors that
 * can be taken off again, and a life bar taken through cap, healing, invulnerability and death.
 */
#include <gtest/gtest.h>

#include "engine/world/world.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/stats/FighterStats.h"

namespace {
TEST(CombatRandomTest, StreamsRepeatAndNeverMix) {
  EXPECT_EQ(CombatRandom::RandInt("never seeded", ""), 16838);
  CombatRandom::SetSeed("a", 77, "");
  CombatRandom::SetSeed("b", 77, "");
  int first = CombatRandom::Range("a", 0, 1000, "");
  // Both streams have seed 77, so b must repeat a's two real draws; if this call drew a number
  // too, the second comparison would fail.
  CombatRandom::Range("a", 5, 5, "");
  int second = CombatRandom::Range("a", 0, 1000, "");
  EXPECT_EQ(CombatRandom::Range("b", 0, 1000, ""), first);
  EXPECT_EQ(CombatRandom::Range("b", 0, 1000, ""), second) << "an empty range takes no draw";
}

TEST(FighterStatsTest, AFactorOfNothingCanBeTakenOffAgain) {
  FighterStats::StatEntry entry;
  entry.BaseValue = 10;
  entry.AddMultiplicativeModifier(1.5f);
  entry.AddMultiplicativeModifier(0);
  EXPECT_EQ(entry.GetTotalValue(), 0);
  FighterStats::Factor factor;
  factor.Add(2);
  factor.Add(0);
  // Zeros have to be kept apart from the product: 2 * 0 is 0, and no division brings the 2 back.
  factor.Remove(0);
  factor.Remove(2);
  EXPECT_FLOAT_EQ(factor.Get(), 1);
}

TEST(FighterStatsTest, AFactorCostsNoWholePoint) {
  FighterStats::StatEntry entry;
  entry.BaseValue = 100;
  entry.AddMultiplicativeModifier(1.18f);
  // As a float, 100 * 1.18f lies just under 118, so plain truncation would give 117.
  EXPECT_EQ(entry.GetTotalIntValue(), 118);
}

class LifeTest : public testing::Test {
 protected:
  World world;
  LifeModule& life = world.Create("fighter").Add<LifeModule>();
};

TEST_F(LifeTest, LifeStaysBelowItsCapAndItsEndIsToldOnce) {
  int deaths = 0;
  life.OnKill.Add(&life, [&](Object*) { ++deaths; });
  life.SetMaxLife(100);
  life.ClampMaxLife(0.5f);
  EXPECT_EQ(life.GetCurrentLife(), 50);
  life.AddLife(30);
  EXPECT_EQ(life.GetCurrentLife(), 50);
  life.invulnerable = true;
  life.DoDamage(80);
  EXPECT_FALSE(life.IsDead());
  life.invulnerable = false;
  // The sign of damage does not count: -80 kills instead of healing.
  life.DoDamage(-80);
  EXPECT_TRUE(life.IsDead());
  EXPECT_EQ(deaths, 1);
}
}  // namespace
