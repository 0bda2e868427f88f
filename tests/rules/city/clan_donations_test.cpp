#include "rules/city/buildings/ClanBuilding.h"
#include "rules/matches/factory/MatchSides.h"
#include "support/in_city.h"

namespace {
class ClanDonationsTest : public InCity {
 protected:
  ClanDonationsTest() {
    RaiseHeadquarters(10);
    Rich();
  }
  size_t Records() const { return game->clanDonationsBonuses.size(); }
};

TEST_F(ClanDonationsTest, OneForGladiatorsRaisesAllItsStatsAndEndsWhole) {
  auto* kind = ClanBuilding::SearchDonationParameters(R::CLAN_ORANGE_ORB);
  ASSERT_TRUE(kind && kind->AffectsFighter() && kind->fighterStats.size() > 1);
  ClanBuilding::RegisterDonation(R::CLAN_ORANGE_ORB, 2);
  EXPECT_EQ(Records(), kind->fighterStats.size());
  double left = 0;
  ClanBuilding::Bonus bonus;
  ASSERT_TRUE(ClanBuilding::IsDonationActive(R::CLAN_ORANGE_ORB, left, bonus));
  EXPECT_EQ(left, kind->bonusDurationInHours * 3600.0);
  EXPECT_FLOAT_EQ(bonus->cachedValue, kind->bonusLevelValues[2]);
  EXPECT_FALSE(ClanBuilding::IsDonationActive(R::CLAN_GREEN_ORB, left, bonus)) << "others for gladiators stay apart";
  ClanBuilding::RemoveDonation(kind->GenerateFakeIdForBonusData());
  EXPECT_EQ(Records(), 0u);
}

TEST_F(ClanDonationsTest, OneForGladiatorsGoesWithThemIntoFights) {
  EXPECT_TRUE(MatchSides::GetPlayerInfo()->fighterStatBonus.empty());
  ClanBuilding::RegisterDonation(R::CLAN_ORANGE_ORB, 4);
  auto side = MatchSides::GetPlayerInfo();
  float promised = ClanBuilding::GetDonationBonusValue(R::CLAN_ORANGE_ORB, 4);
  EXPECT_GT(promised, 0);
  for (StatType stat : {StatType::ATTACK, StatType::DAMAGE}) EXPECT_FLOAT_EQ(side->GetStatBonus(stat), promised);
  EXPECT_EQ(side->fighterStatBonus.size(), 2u);
  EXPECT_TRUE(side->HasClanDonationActive());
}

TEST_F(ClanDonationsTest, WhatHasRunOutIsForgottenWhenTheCityIsEnteredAgain) {
  ASSERT_TRUE(Build("ClanBuilding"));
  ClanBuilding::RegisterDonation(R::CLAN_BLUE_ORB, 0);
  Pass(ClanBuilding::SearchDonationParameters(R::CLAN_BLUE_ORB)->bonusDurationInHours * 3600.0 + 1);
  ClanBuilding::RegisterDonation(R::CLAN_PINK_ORB, 99);
  EXPECT_EQ(Records(), 2u);
  Restart();
  ASSERT_EQ(Records(), 1u);
  EXPECT_EQ(ClanBuilding::GetFirstActiveDonation()->associatedResource, R::CLAN_PINK_ORB);
}
}  // namespace
