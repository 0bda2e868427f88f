/*
 * Checks what donations to the clan do for gladiators, production and healing, and when they end.
 * RegisterDonation writes bonus records into the game data, which IsDonationActive, the player's
 * side of a match and the running tasks then draw on. Time alone does not remove a record that has
 * run out: entering the city again does.
 */
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/matches/factory/MatchSides.h"
#include "support/in_city.h"

namespace {
class ClanDonationsTest : public InCity {
 protected:
  ClanDonationsTest() {
    RaiseHeadquarters(10);
    Rich();
  }
  // Counts records, not donations: one donation leaves as many as it raises stats.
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
  // The table counts in hours, the rest of the game in seconds.
  EXPECT_EQ(left, kind->bonusDurationInHours * 3600.0);
  EXPECT_FLOAT_EQ(bonus->cachedValue, kind->bonusLevelValues[2]);
  EXPECT_FALSE(ClanBuilding::IsDonationActive(R::CLAN_GREEN_ORB, left, bonus)) << "others for gladiators stay apart";
  // The records of one donation share an id made from its kind, so a single call takes all of them
  // away.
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
  // Attack and damage, one entry each, both with the full promised value.
  EXPECT_EQ(side->fighterStatBonus.size(), 2u);
  EXPECT_TRUE(side->HasClanDonationActive());
}

TEST_F(ClanDonationsTest, WhatHasRunOutIsForgottenWhenTheCityIsEnteredAgain) {
  ASSERT_TRUE(Build("ClanBuilding"));
  ClanBuilding::RegisterDonation(R::CLAN_BLUE_ORB, 0);
  Pass(ClanBuilding::SearchDonationParameters(R::CLAN_BLUE_ORB)->bonusDurationInHours * 3600.0 + 1);
  ClanBuilding::RegisterDonation(R::CLAN_PINK_ORB, 99);
  // The blue one is over by a second but still on record. The restart clears it and keeps the pink
  // one.
  EXPECT_EQ(Records(), 2u);
  Restart();
  ASSERT_EQ(Records(), 1u);
  EXPECT_EQ(ClanBuilding::GetFirstActiveDonation()->associatedResource, R::CLAN_PINK_ORB);
}

TEST_F(ClanDonationsTest, OneThatHasRunOutStillCountsWhereAnotherDoesNotHelp) {
  constexpr double BEFORE_ITS_END = 600;
  ASSERT_TRUE(Build("ClanBuilding") && Build("Sawmill", {20, 0, 10}) && Build("Infirmary", {10, 0, 20}));
  auto hurt = std::make_shared<FighterData>(FighterLevels::GetLevelDataFromMetaLevel(30));
  hurt->id = hurt->name = "Hurt";
  hurt->cityPrefab = "Normal_1_SS_City";
  hurt->normalizedHealth = 0;
  CityFighter& inBed = *city->gladiators.AddGladiator(hurt, true);
  for (R orb : {R::CLAN_BLUE_ORB, R::CLAN_PINK_ORB}) ClanBuilding::RegisterDonation(orb, 4);
  Pass(ClanBuilding::SearchDonationParameters(R::CLAN_BLUE_ORB)->bonusDurationInHours * 3600.0 - BEFORE_ITS_END);
  // Makes room, so that the collection goes through and new production begins while both donations
  // still last.
  Give(R::WOOD, 0);
  city->entities.FindBuilding("Sawmill")->GetProduction()->CollectResources("test");
  Rich();
  ASSERT_TRUE(dynamic_cast<Infirmary&>(*city->entities.FindBuilding("Infirmary"))
                  .DoAction(inBed, ActionBuilding::INFIRMARY_BUILDING));
  // Now both donations are over, yet the two works begun under them are still running.
  Pass(BEFORE_ITS_END + 1);
  Restart();
  ASSERT_EQ(Records(), 0u);
  // Each work is paired with the donation that does not help it. Registering that one must leave
  // the length fixed at the start alone.
  for (auto [work, other] :
       {std::pair(TaskTypes::PRODUCTION, R::CLAN_PINK_ORB), {TaskTypes::HEALING, R::CLAN_BLUE_ORB}}) {
    auto running = tasks.GetActiveTasks(work);
    ASSERT_EQ(running.size(), 1u);
    double seconds = running[0]->lengthInSeconds;
    ClanBuilding::RegisterDonation(other, 4);
    EXPECT_EQ(running[0]->lengthInSeconds, seconds);
    // The next round has to begin without the donation of this one.
    game->clanDonationsBonuses.clear();
  }
}
}  // namespace
