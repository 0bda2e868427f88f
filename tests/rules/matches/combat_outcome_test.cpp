/*
 * Checks SimulateMatch, which settles a fight by arithmetic from the power and health of two
 * sides. Side builds such a list, and LifeLeft adds up what a side keeps, so that one number can
 * be compared. The tests cover the relation between the sides, how the winners share their wounds,
 * and a side with nobody in it.
 */
#include <gtest/gtest.h>

#include "rules/matches/simulation/CombatOutcome.h"

namespace {
using namespace CombatOutcome;

std::vector<FighterSimulatorData> Side(std::initializer_list<float> powers, float health = 1) {
  std::vector<FighterSimulatorData> side;
  for (float power : powers) side.push_back({power, health, 200, "of power " + std::to_string(int(power))});
  return side;
}

float LifeLeft(const std::vector<FighterSimulatorResult>& side) {
  float sum = 0;
  for (auto& fighter : side) {
    EXPECT_GE(fighter.healthRemaining, 0);
    EXPECT_LE(fighter.healthRemaining, 1);
    sum += fighter.healthRemaining;
  }
  return sum;
}

TEST(CombatOutcomeTest, TheStrongerSideWinsAndKeepsMoreTheStrongerItIs) {
  struct Case {
    const char* what;
    std::vector<FighterSimulatorData> attackers, defenders;
    float relation;
    bool attackerWins;
    float attackersKeep, defendersKeep;  // lives
  };
  // With equal numbers the relation is the difference of power times health, divided by 3.5: 1800
  // - 200 = 1600 gives 457.14, and 200 at half health against 100 gives 0. Two against one gives
  // 57.14, twice that quotient. A winner keeps relation / 100 of a life, at most 1, so 457.14
  // leaves two fighters 2 lives. At 0 the defenders win with nothing left.
  const Case CASES[] = {
      {"alike: the defence holds", Side({100, 100}), Side({100, 100}), 0, false, 0, 0},
      {"one against his like", Side({100}), Side({100}), 0, false, 0, 0},
      {"a little stronger", Side({135}), Side({100}), 10, true, 0.1f, 0},
      {"half as strong again", Side({150, 150, 150}), Side({100, 100, 100}), 42.857f, true, 3 * 0.42857f, 0},
      {"far stronger", Side({900, 900}), Side({100, 100}), 457.14f, true, 2, 0},
      {"weaker", Side({100}), Side({135}), -10, false, 0, 0.1f},
      {"far weaker", Side({100}), Side({900}), -228.57f, false, 0, 1},
      {"wounded", Side({200}, 0.5f), Side({100}), 0, false, 0, 0},
      {"two to one", Side({100, 100}), Side({100}), 57.14f, true, 2 * 0.5714f, 0},
  };
  for (auto& c : CASES) {
    SCOPED_TRACE(c.what);
    auto result = SimulateMatch({c.attackers, c.defenders});
    ASSERT_TRUE(result);
    EXPECT_NEAR(result->attackerDefenderRelation, c.relation, 0.01);
    EXPECT_EQ(result->attackerWon, c.attackerWins);
    EXPECT_NEAR(LifeLeft(result->attackerFighterResults), c.attackersKeep, 0.01);
    EXPECT_NEAR(LifeLeft(result->defenderFighterResults), c.defendersKeep, 0.01);
  }
}

TEST(CombatOutcomeTest, TheWeakerLoseMoreButNeverMoreThanTheyHave) {
  auto result = SimulateMatch({Side({200, 120, 110}), Side({100, 120, 100})});
  ASSERT_TRUE(result && result->attackerWon);
  auto& kept = result->attackerFighterResults;
  EXPECT_GT(kept[0].healthRemaining, kept[1].healthRemaining);
  EXPECT_GT(kept[1].healthRemaining, kept[2].healthRemaining);
  // Wounds are shared unevenly, yet the total is the same as if all three had kept relation / 100.
  EXPECT_NEAR(LifeLeft(kept), 3 * result->attackerDefenderRelation / 100, 0.01);
}

TEST(CombatOutcomeTest, ASideWithoutAnybodyHasNoResult) {
  EXPECT_FALSE(SimulateMatch({Side({}), Side({100})}));
  EXPECT_FALSE(SimulateMatch({Side({100}), Side({})}));
}
}  // namespace
