/*
 * Checks the rules of a clan war on a plain record, without server or database. The first tests
 * call the rules directly at chosen minutes and follow score, points and orders. The later ones
 * let WarLife play the server's mates over a stretch of time and look at the outcome: that orders
 * matter, that the way time is cut up does not, what it costs, and how open a war stays. Times
 * given in minutes count from the beginning of the fights, not from the preview.
 */
#include <gtest/gtest.h>

#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/WarLife.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "support/spent_time.h"

namespace {
using ClanWarRules::Begin;
using ClanWarRules::CancelOrder;
using ClanWarRules::EndAttack;
using ClanWarRules::EndOf;
using ClanWarRules::FightsBegin;
using ClanWarRules::FindParticipant;
using ClanWarRules::GiveOrder;
using ClanWarRules::HolderOf;
using ClanWarRules::PointsOf;
using ClanWarRules::SeenBy;
using ClanWarRules::WhyNotAttack;
using ClanWarRules::WhyNotOrder;

// Members are named after the clan and their number, so clan "one" has "one0", "one1" and so on;
// the tests address them by these names.
ClanInfoData Clan(const std::string& id, int members) {
  ClanInfoData clan;
  clan.teamId = clan.teamName = id;
  clan.members.resize(size_t(members));
  for (int i = 0; i < members; ++i)
    clan.members[size_t(i)].playFabPlayerId = clan.members[size_t(i)].name = id + std::to_string(i);
  return clan;
}

// The first three members of either clan, in the naming of Clan.
const std::vector<std::string> OFFICERS{"one0", "one1", "one2", "two0", "two1", "two2"};

class WarRulesTest : public testing::Test {
 protected:
  const DateTime start{2026, 5, 4, 12, 0, 0, DateKind::Utc};
  // The order of these members matters: the war needs its start, and the hours need the war.
  ClanWarDetails war = Begin(Clan("one", 5), Clan("two", 5), start);
  const int hours = int((EndOf(war) - start).TotalHours());
  DateTime at(double minutes) const { return FightsBegin(war) + TimeSpan::Minutes(minutes); }
  // Books a result without asking WhyNotAttack, so tests can record fights at moments when an
  // attack would be refused. It gives the change of the place's score, and the name has to belong
  // to a participant.
  int Win(const std::string& who, int place, int points, double minutes) {
    return EndAttack(war, *FindParticipant(war, who), place, points, at(minutes));
  }
};

TEST_F(WarRulesTest, APlaceIsHeldFromItsDeadZoneOnAndPaysByTheMinute) {
  EXPECT_EQ(WhyNotAttack(war, 0, 0, at(-1)), WarRefusals::IN_PREVIEW);
  EXPECT_EQ(WhyNotAttack(war, 0, 1, at(0)), WarRefusals::OUT_OF_REACH);
  // The score is now 3, which is still inside the dead zone, so the place has paid nothing by
  // minute 60.
  EXPECT_EQ(Win("one0", 0, 3, 0), 3);
  EXPECT_EQ(PointsOf(war, 0, at(60)), 0);
  EXPECT_EQ(WhyNotAttack(war, 0, 0, at(1)), WarRefusals::TOO_SOON);
  EXPECT_EQ(WhyNotAttack(war, 1, 0, at(1)), WarRefusals::OUT_OF_REACH);
  // One more point makes 4 and the place is held from minute 60 on: 30 points by minute 90, 100 by
  // minute 160.
  Win("one1", 0, 1, 60);
  EXPECT_EQ(HolderOf(war.extraData->arenas[0]), 0);
  EXPECT_EQ(PointsOf(war, 0, at(90)), 30);
  EXPECT_EQ(WhyNotAttack(war, 0, 1, at(90)), "") << "beside what is held";
  EXPECT_EQ(Win("one0", 0, 3, 90), 3);
  // The score stands at 3 + 1 + 3 = 7 and cannot rise any further.
  EXPECT_EQ(Win("one0", 0, 3, 95), 0);
  EXPECT_EQ(WhyNotAttack(war, 0, 0, at(100)), WarRefusals::MOST_POINTS);
  EXPECT_EQ(PointsOf(war, 0, at(160)), 100) << "a higher score pays no more";
  // The second clan's base is the last place; its wins lower the score.
  EXPECT_EQ(WhyNotAttack(war, 1, 10, at(100)), "");
  EXPECT_EQ(Win("two0", 10, 3, 100), -3);
  // Only the second win leads out of the dead zone, from -3 to -6, so the place pays from minute
  // 110: 60 points by minute 170.
  EXPECT_EQ(Win("two0", 10, 3, 110), -3);
  EXPECT_EQ(PointsOf(war, 1, at(170)), 60);
  // What was earned stays with whoever loses the place.
  for (int i = 0; i < 4; ++i) Win("two0", 0, 3, 170 + i);
  EXPECT_EQ(HolderOf(war.extraData->arenas[0]), 1);
  // The wins from minute 170 on take the score from 7 to 4, 1, -2 and -5. At minute 171 it falls
  // back into the dead zone, so the first clan keeps 171 - 60 = 111 points.
  EXPECT_EQ(PointsOf(war, 0, at(500)), 111);
  // The moment of the end already lies outside the war.
  EXPECT_EQ(WhyNotAttack(war, 0, 0, EndOf(war)), WarRefusals::NO_WAR);
}

TEST_F(WarRulesTest, BothSidesSeeTheMapFromTheirOwnBase) {
  GiveOrder(war, 1, "two0", 10, at(0));
  Win("two0", 10, 2, 0);
  ClanWarDetails theirs = SeenBy(war, "two", "two0", at(0)), ours = SeenBy(war, "one", "one0", at(0));
  // For the second clan the order's target is counted from its own base, so place 10 becomes 0.
  // The list of arenas keeps its order, which is why index 10 is used below.
  EXPECT_EQ(theirs.extraData->teams[1].orders.at(0).targetIndex, 0);
  EXPECT_TRUE(theirs.extraData->arenas[10].attackers.at(0).isYourTeam);
  EXPECT_FALSE(ours.extraData->arenas[10].attackers.at(0).isYourTeam);
  EXPECT_EQ(theirs.reward1, 2);
  EXPECT_TRUE(theirs.isParticipant);
  EXPECT_EQ(theirs.extraData->arenas[10].heat2, 1);
  ClanWarDetails later = SeenBy(war, "two", "somebody", at(60 * 10));
  EXPECT_FALSE(later.isParticipant);
  EXPECT_EQ(later.extraData->arenas[10].heat2, 0) << "nobody has fought there since";
  // Whoever enters an arena again is taken off its list of attackers until the new fight has a
  // result.
  ClanWarRules::EnterArena(war, *FindParticipant(war, "two0"), 10, at(60));
  EXPECT_TRUE(SeenBy(war, "one", "one0", at(60)).extraData->arenas[10].attackers.empty()) << "he fights there again";
}

TEST_F(WarRulesTest, AnOrderStandsUntilItIsTakenBack) {
  auto orders = [&] { return SeenBy(war, "one", "one0", at(0)).extraData->teams[0].orders.size(); };
  GiveOrder(war, 0, "one0", 0, at(0));
  // Three wins of three points fill the score, so nobody of the clan can attack there any more.
  for (int i = 0; i < 3; ++i) Win("one1", 0, 3, i * 10);
  ASSERT_EQ(WhyNotAttack(war, 0, 0, at(60)), WarRefusals::MOST_POINTS);
  EXPECT_EQ(orders(), 1u) << "also where there is nothing left to win";
  // Four more orders from four more members make five, the most a clan may have; taking one back
  // leaves room for another.
  for (int i = 1; i < 5; ++i) GiveOrder(war, 0, "one" + std::to_string(i), i, at(0));
  EXPECT_EQ(WhyNotOrder(war, 0, "one0", 5, at(60)), WarRefusals::MOST_ORDERS);
  CancelOrder(war, 0, "one0");
  EXPECT_EQ(orders(), 4u);
  EXPECT_EQ(WhyNotOrder(war, 0, "one0", 5, at(60)), "");
}

TEST_F(WarRulesTest, MatesFollowOrders) {
  auto fightsAt = [&](int place) {
    int fights = 0;
    for (auto& attacker : war.extraData->arenas[size_t(place)].attackers) fights += attacker.attackCount;
    return fights;
  };
  int with = 0, without = 0;
  for (int i = 0; i < 20; ++i)
    for (bool ordered : {true, false}) {
      // The start moves by a minute each time, which gives different wars, while the pair with and
      // without the order shares the same start. The new war must be in place before at() is
      // called, since at() reads it.
      war = Begin(Clan("one", 20), Clan("two", 20), start + TimeSpan::Minutes(i));
      if (ordered) GiveOrder(war, 0, "one0", 2, at(0));
      WarLife(war, 0, {}, OFFICERS).LiveThrough(start, at(14 * 60));
      (ordered ? with : without) += fightsAt(2);
    }
  // Summed over 20 pairs, the ordered place has to see at least 30 percent more fights, so chance
  // in a single war does not decide.
  EXPECT_GT(with, without * 1.3);
}

// Members look whenever they like: that changes nothing.
TEST_F(WarRulesTest, AWarGoesTheSameWayHoweverOftenSomebodyLooks) {
  // One copy is lived through in a single stretch, the other hour by hour. Both records must match
  // to the letter, so chance may not depend on how often LiveThrough is called.
  ClanWarDetails once = war, often = war;
  WarLife(once, 0, {}, OFFICERS).LiveThrough(start, EndOf(war));
  for (int hour = 0; hour < hours; ++hour)
    WarLife(often, 0, {}, OFFICERS).LiveThrough(start + TimeSpan::Hours(hour), start + TimeSpan::Hours(hour + 1));
  EXPECT_EQ(ToJson(once), ToJson(often));
}

// Somebody looks each ten minutes, and each time the server reads the record, lives through it and writes it.
TEST_F(WarRulesTest, AWholeWarCostsTheServerLittle) {
  std::string record = ToJson(Begin(Clan("one", 20), Clan("two", 20), start));
  SpentTime spent;
  for (int minutes = 0; minutes < hours * 60; minutes += 10) {
    ClanWarDetails read;
    ASSERT_TRUE(FromJson(record, read));
    DateTime from = start + TimeSpan::Minutes(minutes);
    // The record is written only when something has happened, so quiet stretches cost a read but
    // no write.
    if (WarLife(read, 0, {}, OFFICERS).LiveThrough(from, from + TimeSpan::Minutes(10)) > 0) record = ToJson(read);
  }
  EXPECT_LT(spent.Seconds(), 0.5) << "mostly 0.02";
}

// Who leads early may still lose, who leads late seldom does, and the stronger clan mostly wins.
TEST_F(WarRulesTest, WarsStayOpenForLong) {
  constexpr int WARS = 400;
  for (int members : {5, 10, 15, 20}) {
    int turnedAtHalf = 0, turnedLate = 0, wonByStronger = 0;
    for (int i = 0; i < WARS; ++i) {
      // Plays one war and notes at half, three quarters and the end whether the first clan is
      // ahead: 1 if so, 0 if it is behind or level. A lead above zero makes the first clan the
      // stronger one.
      auto play = [&](double lead) {
        std::vector<int> leads;
        ClanWarDetails played = Begin(Clan("one", members), Clan("two", members), start + TimeSpan::Minutes(i));
        WarLife life(played, lead, {}, OFFICERS);
        DateTime from = FightsBegin(played);
        double fights = (EndOf(played) - from).TotalHours();
        for (double share : {0.5, 0.75, 1.0}) {
          DateTime until = FightsBegin(played) + TimeSpan::Hours(fights * share);
          life.LiveThrough(from, until);
          leads.push_back(PointsOf(played, 0, until) - PointsOf(played, 1, until) > 0 ? 1 : 0);
          // The next stretch begins where this one ended, so no time is lived through twice.
          from = until;
        }
        return leads;
      };
      auto equals = play(0);
      // A war has turned if whoever was ahead at that point is not the one ahead at the end.
      turnedAtHalf += equals[0] != equals[2];
      turnedLate += equals[1] != equals[2];
      wonByStronger += play(0.4)[2];
    }
    // Of 400 wars between equals, 52 to 108 may still turn in the last quarter.
    EXPECT_NEAR(double(turnedLate) / WARS, 0.2, 0.07) << members;
    EXPECT_GT(turnedAtHalf, turnedLate) << members;
    // The stronger clan has to win more than 300 of the 400.
    EXPECT_GT(wonByStronger, WARS * 3 / 4) << members;
  }
}
}  // namespace
