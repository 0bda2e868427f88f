/*
 * Sets the clan's level directly and reads its perks where they are felt: requests for orbs,
 * health after a fight, and training time.
 */
#include "core/perks/PerksManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/matches/factory/MatchResults.h"
#include "support/in_city.h"

namespace {
using ClanPerksTest = InCity;

TEST_F(ClanPerksTest, EveryStepBeginsWithItsLevelAndIsFeltWhereItWorks) {
  // Reads all three at one clan level, so that steps can be compared. The level stays set
  // afterwards.
  auto times = [&](int clanLevel) {
    game->clanLevel = clanLevel;
    return std::tuple(ClanBuilding::GetCalculatedMaxRequestOrbs(), MatchResults::CalculateFighterHealth(0.5f, 1, true),
                      PerksManager::GetBonus(PerkType::TRAINING_TIME));
  };
  auto [orbs, health, training] = times(0);
  EXPECT_EQ(orbs, 15);
  EXPECT_EQ(training, 0);
  EXPECT_EQ(std::get<0>(times(2)), 18);
  EXPECT_EQ(std::get<0>(times(12)), 24);
  EXPECT_NEAR(std::get<1>(times(1)), std::min(1.0f, health + 0.1f), 1e-5);
  EXPECT_FLOAT_EQ(MatchResults::CalculateFighterHealth(0.5f, 1, false), health) << "only who fights for the clan";
  EXPECT_FLOAT_EQ(std::get<2>(times(4)), 0.05f);
  RaiseHeadquarters(10);
  Rich();
  Building* built = Build("TrainingOneHand");
  ASSERT_TRUE(built);
  Building& yard = *built;
  float before = 0, after = 0;
  game->clanLevel = 0;
  yard.GetBonus(BonusTypes::HEALING_TRAINING_TIME, true, false, before);
  game->clanLevel = 14;
  EXPECT_TRUE(yard.GetBonus(BonusTypes::HEALING_TRAINING_TIME, true, false, after));
  // Both readings come from the same building, so the factor of 0.85 is the clan's share alone: 15
  // percent less time.
  EXPECT_FLOAT_EQ(after, before * 0.85f);
}
}  // namespace
