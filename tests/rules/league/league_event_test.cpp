/*
 * Covers the rules that surround league and event matches: moving between divisions, difficulty
 * rating, prizes, the phases of an event, seasons, match scores and events made from server
 * entries. Simple rules run on values built in place, while others read the player from the
 * CurrentGame globals, which must be set up first. Event tests pass the time in explicitly, so
 * their results do not depend on the clock.
 */
#include <gtest/gtest.h>

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "rules/league/Divisions.h"
#include "rules/league/EloConfiguration.h"
#include "rules/league/EventStanding.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerPrize.h"
#include "support/test_event.h"

namespace {
// Each pair holds the fame at which a division is lost and the fame at which the next one is
// reached.
LeagueEvent WithDivisions(std::vector<std::pair<int, int>> limits) {
  LeagueEvent league;
  for (auto& [fall, ascend] : limits) {
    DivisionInfo division;
    division.fameToFallDivision = fall;
    division.fameToAscendDivision = ascend;
    league.divisions.push_back(division);
  }
  return league;
}

TEST(DivisionsTest, FameSettlesWhereItBelongs) {
  LeagueEvent league = WithDivisions({{0, 100}, {80, 250}, {200, 600}});
  // Neighbouring ranges overlap, so the result depends on where the player stands: 90 keeps
  // division 0 as well as division 1. One check may cross several divisions, as 700 goes from 0 to
  // 2, and a starting index past the end, like 9, is brought back into the list.
  const struct {
    int fame, from, to;
  } CASES[] = {{700, 0, 2}, {50, 2, 0}, {150, 1, 1}, {90, 1, 1}, {90, 0, 0}, {0, 0, 0}, {100, 0, 1}, {150, 9, 1}};
  for (auto& c : CASES) {
    // Starts at an impossible value, so a check that never writes its result fails even where the
    // division should stay the same.
    int now = -1;
    league.CheckDivisionChange(c.fame, c.from, now);
    EXPECT_EQ(now, c.to) << c.fame << " from " << c.from;
  }
  EXPECT_EQ(league.GetDivisionBasedOnFame(99), 0);
  EXPECT_EQ(league.GetDivisionBasedOnFame(100), 1);
  // This lookup counts the ascent limits reached, so it can return one past the last index, unlike
  // CheckDivisionChange.
  EXPECT_EQ(league.GetDivisionBasedOnFame(600), 3);
}

TEST(DivisionsTest, LimitsThatTouchDoNotSwingForEver) {
  LeagueEvent league = WithDivisions({{0, 100}, {100, 250}});
  int now = -1;
  // Fame of 100 is both the ascent limit of one division and the fall limit of the next. Either
  // answer is fine; what matters is that the call returns.
  league.CheckDivisionChange(100, 0, now);
  EXPECT_TRUE(now == 0 || now == 1);
}

TEST(DivisionsTest, ANewOneAsksForANewDefence) {
  CurrentGame::gameData = std::make_shared<GameData>();
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  const LeagueEvent& league = LeagueEvent::Get();
  auto defence = std::make_shared<MultiplayerEventData>();
  defence->eventId = league.GetName();
  defence->RefreshDate(CurrentGame::ServerTime());
  defence->RefreshSeasonIndex(0);
  CurrentGame::gameData->multiplayerEvents.push_back(defence);
  // This check leaves the defence valid, so what outdates it later is the change of division, not
  // the check itself.
  Divisions::CheckDivisionChange();
  EXPECT_FALSE(defence->IsOutdated(0));
  // Reaching the ascent limit exactly is enough to move up.
  CurrentGame::User()->OverrideFame(league.divisions[0].fameToAscendDivision);
  Divisions::CheckDivisionChange();
  EXPECT_EQ(CurrentGame::User()->GetDivision(), 1);
  EXPECT_TRUE(defence->IsOutdated(0));
}

TEST(DivisionsTest, TheGamesOwnLeagueIsALadder) {
  const LeagueEvent& league = LeagueEvent::Get();
  ASSERT_EQ(league.divisions.size(), 10u);
  UserInfo user;
  for (int i = 0; i < league.GetMaxDivisions(true); ++i) {
    const DivisionInfo& division = league.GetDivisionInfoAtIndex(i);
    // Falling must need less fame than rising did, or a player who has just moved up could drop
    // back at once.
    if (i > 0) EXPECT_LT(division.fameToFallDivision, league.GetDivisionInfoAtIndex(i - 1).fameToAscendDivision);
    EXPECT_LT(division.fameToFallDivision, division.fameToAscendDivision);
    EXPECT_TRUE(Assets::ReadText("icons/" + division.divisionSmallIcon + ".svg")) << division.divisionSmallIcon;
    user.SetDivision(i);
    // Steps of a week from day 0 to day 56 look at nine dates, so later seasons need their scene
    // and trap preset too.
    for (int day = 0; day < 60; day += 7) {
      auto* season = league.GetCurrentSeasonConfig(user, DateTime(2026, 12, 1, 0, 0, 0, DateKind::Utc).AddDays(day));
      ASSERT_TRUE(season);
      EXPECT_TRUE(Assets::Exists("scenes/" + season->levelName)) << season->levelName;
      EXPECT_TRUE(season->trapPreset.Get()) << season->trapPreset.Path();
    }
  }
}

TEST(EloTest, MovesByTheRules) {
  const EloConfiguration rules;
  using enum EloModifierType;
  // Purchase and WelcomeBack only ever lower the rating here: 5 drops to -8, but -9 stays.
  // ModifyElo does not limit its result, as -10 becoming -11 shows; that is left to Clamp.
  const struct {
    EloModifierType type;
    int from, to;
  } CASES[] = {{Win, 3, 4},        {Win, -3, -2},         {Loss, -10, -11},     {Purchase, 5, -8},
               {Purchase, -9, -9}, {WelcomeBack, -1, -2}, {WelcomeBack, -5, -5}};
  for (auto& c : CASES) EXPECT_EQ(rules.ModifyElo(c.type, c.from), c.to) << EnumName(c.type) << " from " << c.from;
  EXPECT_EQ(rules.Clamp(-15), -10);
  EXPECT_FLOAT_EQ(rules.GetEloModifier(0), 1);
  EXPECT_FLOAT_EQ(rules.GetEloModifier(10), 1.5f);
  EloConfiguration steep;
  // The curve itself gives -5 at a rating of -10, but the modifier has to stay above zero.
  steep.m_eloDifficultyCurve = Curve::Through({{-10, -5}, {10, 0}});
  EXPECT_GT(steep.GetEloModifier(-10), 0);
}

TEST(PrizeTest, ListsWhatThereIsOfIt) {
  MultiplayerPrize prize{0, 5, 0, 20};
  // Zero amounts are left out of both lists, which keep the same order: 5 belongs to the silver
  // tokens and 20 to the hard coins.
  EXPECT_EQ(prize.GetResourceTypes(), (std::vector{ResourceTypes::TOKEN_MULTIPLAYER_SILVER, ResourceTypes::HARD_COIN}));
  EXPECT_EQ(prize.GetAmounts(), (std::vector{5, 20}));
}

class EventTimesTest : public testing::Test {
 protected:
  EventTimesTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    // The score test tells a win from a loss by comparing the winner's id with this one.
    CurrentGame::User()->userID = "me";
  }
  ~EventTimesTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
  }
  static DateTime Day(int day) { return DateTime(2026, 6, day, 12, 0, 0, DateKind::Utc); }
  std::shared_ptr<MultiplayerEventData> Record() {
    auto record = std::make_shared<MultiplayerEventData>();
    record->eventId = event.GetName();
    // The record stays shared with the game data, so tests can change it afterwards and the event
    // sees the change.
    CurrentGame::gameData->UpdateOrCreateMultiplayerEvent(record);
    return record;
  }
  TestEvent event;
};

TEST_F(EventTimesTest, WhatCanBeDoneFollowsTheCalendarTheWordAndTheDefence) {
  using enum EventStanding::Phase;
  event.previewDate = "2026-06-03T00:00:00Z";
  event.startDate = "2026-06-05T00:00:00Z";
  event.endDate = "2026-06-09T00:00:00Z";
  auto phase = [&](int day) { return EventStanding::Of(event, Day(day)).phase; };
  // Days are taken at noon and the limits lie at midnight, so no case falls exactly on a boundary.
  EXPECT_EQ(phase(2), Hidden);
  EXPECT_EQ(phase(4), Preview);
  EXPECT_EQ(phase(6), ConfigureDefense);
  EXPECT_EQ(phase(10), Ended);
  EXPECT_EQ(EventStanding::Of(event, {}).phase, Hidden) << "nobody knows the time";
  event.password = "Ave";
  // A missing password comes before the missing defence; once it is saved, the phase returns to
  // ConfigureDefense.
  EXPECT_EQ(phase(6), PasswordProtected);
  auto record = Record();
  record->SavePassword("Ave");
  EXPECT_EQ(phase(6), ConfigureDefense);
  // A defence counts only with both a date within the event and the current season index.
  record->RefreshDate(Day(5));
  record->RefreshSeasonIndex(event.season);
  EXPECT_EQ(phase(6), ReadyToFight);
  event.combatsLimit = 10;
  // Wins and losses both use up the limit: 6 + 4 reaches 10.
  record->winCount = 6;
  record->lostCounts = 4;
  EXPECT_EQ(phase(6), HasError);
  EXPECT_EQ(EventStanding::Of(event, Day(6)).reason, MultiplayerEvent::COMBAT_LIMIT_ERROR);
}

TEST_F(EventTimesTest, SeasonsAreCountedInWholeDays) {
  class Plain : public TestEvent {
   public:
    int GetCurrentSeasonConfigIndex(const UserInfo& user, DateTime time) const override {
      // Calls the base version by name, so the real calendar rule is tested and not one that
      // TestEvent may supply.
      return MultiplayerEvent::GetCurrentSeasonConfigIndex(user, time);
    }
  } plain;
  plain.seasonLength = 7;
  plain.seasonsConfigs.resize(3);
  // 30 days hold 4 whole seasons of 7 days, and 4 modulo 3 configurations gives index 1.
  EXPECT_EQ(plain.GetCurrentSeasonConfigIndex({}, MultiplayerEvent::firstOfJanuary.AddDays(30)), 1);
  // A length of zero must not be divided by; the first configuration is used.
  plain.seasonLength = 0;
  EXPECT_EQ(plain.GetCurrentSeasonConfigIndex({}, MultiplayerEvent::firstOfJanuary.AddDays(30)), 0);
}

TEST_F(EventTimesTest, PointsFollowTheHealthThatTheWinnersKept) {
  const struct {
    bool won;
    float kept;
    int score;
  } CASES[] = {{true, 1, 200}, {true, 0.5f, 150}, {false, 1, 5}, {false, 0.5f, 50}};
  // A win earns more the more health its fighter kept: 200 for all of it, 150 for half. A loss
  // earns points for the damage done to the winner, 50 for half, and still 5 when there was none.
  for (auto& c : CASES) {
    MatchResult result;
    result.winner.emplace().id = c.won ? "me" : "other";
    FighterResult fighter("one");
    // Starting below full health shows that the score compares with the health at the start: 0.4
    // left of 0.8 counts as half.
    fighter.startingNormalizedHealth = 0.8f;
    fighter.unboostedHealthNormalized = 0.8f * c.kept;
    result.roundResults.emplace_back().AddFighterResults(fighter, true);
    EXPECT_EQ(event.CalculateMatchScore(result), c.score) << c.won << " " << c.kept;
  }
}

TEST_F(EventTimesTest, AnEntryOfTheBoardMakesAnEventOfItsOwn) {
  MultiplayerEventBoardEntry entry;
  entry.id = "42";
  entry.eventType = "League";
  entry.startDate = "2026-06-05T00:00:00Z";
  auto made = MultiplayerEvent::LoadEvent(entry);
  ASSERT_TRUE(made);
  EXPECT_EQ(made->GetName(), "League_SERVER_42");
  // The name alone is enough to build the event again after it has ended.
  EXPECT_EQ(MultiplayerEvent::LoadEndedEvent(made->GetName())->GetName(), made->GetName());
  EXPECT_FALSE(made->IsReleased(Day(4)));
  EXPECT_TRUE(LeagueEvent::Get().IsReleased(Day(4))) << "the template stays as it was";
  entry.id = "43";
  // Without a start date the event might count as released, so the check below would notice if the
  // foreign entry were applied.
  entry.startDate = "";
  made->UpdateWithMultiplayerEventBoardEntry(entry);
  EXPECT_FALSE(made->IsReleased(Day(4))) << "another one's entry";
  entry.eventType = "nothing";
  EXPECT_FALSE(MultiplayerEvent::LoadEvent(entry));
}
}  // namespace
