/*
 * Checks when a weekly campaign runs, whom a segment admits, and whether a feature that the server
 * switched on is remembered offline. The first two tests work on plain objects without a game; the
 * last one starts a game twice, the second time without a network.
 */
#include <gtest/gtest.h>

#include "data/player/GameData.h"
#include "rules/shop/CampaignsManager.h"
#include "support/running_game.h"

namespace {
DateTime At(int day, int hour) { return DateTime(2026, 5, day, hour, 0, 0, DateKind::Utc); }

TEST(CampaignTest, AWeeklyCampaignRunsFromItsDayToItsDayAlsoOverTheEndOfTheWeek) {
  Campaign campaign;
  campaign.m_weeklyCampaign = true;
  // Day 5 is Friday and day 1 Monday, so the end has the smaller number. 8 May 2026 is a Friday:
  // the run goes from the 8th at 18:00 to the 11th at 06:00.
  campaign.m_weekStartDay = 5;
  campaign.m_weekEndDay = 1;
  campaign.m_weekStartHour = "18:00";
  campaign.m_weekEndHour = "06:00";
  struct {
    const char* when;
    DateTime now, start, end;
  } cases[] = {
      {"on Saturday", At(9, 12), At(8, 18), At(11, 6)},
      {"on Sunday", At(10, 12), At(8, 18), At(11, 6)},
      {"on Monday before it ends", At(11, 5), At(8, 18), At(11, 6)},
      {"on Monday after it has ended", At(11, 7), At(15, 18), At(18, 6)},
  };
  // An hour after the end the dates are already those of the next run, 15 to 18 May.
  for (auto& c : cases) {
    DateTime start, end;
    ASSERT_TRUE(campaign.GetWeeklyStartAndEndDate(c.now, start, end));
    EXPECT_EQ(start, c.start) << c.when;
    EXPECT_EQ(end, c.end) << c.when;
  }
  // An hour that cannot be read yields false instead of dates.
  campaign.m_weekEndHour = "soon";
  DateTime start, end;
  EXPECT_FALSE(campaign.GetWeeklyStartAndEndDate(At(9, 12), start, end));
}

TEST(CampaignTest, ASegmentTakesWhoeverFitsAllThatItAsks) {
  Segment segment;
  UserSegmentationData user;
  EXPECT_TRUE(segment.Fits(user));
  segment.m_hqLevelMin = 4;
  EXPECT_FALSE(segment.Fits(user));
  user.m_hqLevel = 4;
  EXPECT_TRUE(segment.Fits(user));
  segment.m_countryCodes = {"ES"};
  EXPECT_FALSE(segment.Fits(user));
  user.m_country = "ES";
  segment.m_nonPayer = true;
  EXPECT_TRUE(segment.Fits(user));
  user.m_quantityOfPayments = 1;
  EXPECT_FALSE(segment.Fits(user));
  // The new segment drops the earlier demands. An unknown last payment must stay distinct from one
  // made 0 days ago, which does fit a maximum of 30.
  segment = {.m_daysSinceLastPaymentMax = 30};
  EXPECT_FALSE(segment.Fits(user)) << "nobody knows of a payment";
  user.m_daysSinceLastPayment = 0;
  EXPECT_TRUE(segment.Fits(user));
  segment.m_daysSinceLastPaymentMin = 7;
  EXPECT_FALSE(segment.Fits(user));
}

class CampaignsTest : public RunningGame {};

TEST_F(CampaignsTest, WhatTheServerSwitchesOnStaysOnWithoutAConnection) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  EXPECT_FALSE(CampaignsManager::IsAbFeatureActive(CampaignTypes::FreeButton));
  Pass(2);
  Start();
  // The network goes down before the city is reached, so the feature can only be known from the
  // first run.
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  EXPECT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
}
}  // namespace
