#include <gtest/gtest.h>

#include "data/player/GameData.h"
#include "engine/world/world.h"
#include "online/PlayFabCore.h"
#include "rules/analytics/EventTracker.h"
#include "rules/clans/Clan.h"
#include "services/standins/StandIns.h"

namespace {
TEST(EventTrackerTest, NothingThatThePlayerDoesIsToldUnlessTheServerWantsIt) {
  StandIns outside;
  World world;
  PlayFabCore& core = world.Create("Core").Add<PlayFabCore>();
  core.enableAnalyticsFirebase = true;
  EventTracker::VIPChestOpened();
  EXPECT_EQ(outside.analytics.CountAsked("vipChestOpened"), 0);
  core.enableEventTracker = true;
  EventTracker::VIPChestOpened();
  EXPECT_EQ(outside.analytics.CountAsked("vipChestOpened"), 1);
}

TEST(EventTrackerTest, WhoBecomesAVipIsToldOnceAndOnlyWhereEventsGo) {
  StandIns outside;
  World world;
  PlayFabCore& core = world.Create("Core").Add<PlayFabCore>();
  world.Create("Tracker").Add<EventTracker>();
  for (int told : {0, 1}) {
    core.enableAnalyticsFirebase = told > 0;
    GameData game;
    game.SetImVIP(true);
    game.SetImVIP(true);
    EXPECT_EQ(outside.analytics.CountAsked("vip_update"), told);
  }
}

TEST(EventTrackerTest, WhatGoesWrongWithAClanIsTold) {
  StandIns outside;
  World world;
  world.Create("Core").Add<PlayFabCore>().enableAnalyticsFirebase = true;
  outside.backend.fails = true;
  Clan::LeaveClan({});
  outside.Update(0.1);
  EXPECT_EQ(outside.analytics.CountAsked("LeaveClanFailed"), 1);
}
}  // namespace
