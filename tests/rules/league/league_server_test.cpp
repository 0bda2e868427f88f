#include <chrono>

#include "data/pvp_events/MatchResultSummary.h"
#include "rules/clans/clans_on_server.h"
#include "rules/league/server/LeagueRequests.h"

namespace {
class LeagueOnServer : public ClansOnServer {
 protected:
  std::string Defend(const std::string& name, int power) {
    SignIn(name, power);
    Ask(PlaceDefence{"League"});
    return me;
  }
  void Score(int points) {
    for (; points > 0; points -= 200) Ask(ReportMatch{"nobody", "{}", std::min(points, 200)});
  }
  GetLeague::Answer League() { return Ask(GetLeague{}).answer; }
};

TEST_F(LeagueOnServer, OpponentsAreThoseOfLikeStrengthWhoCanBeAttacked) {
  SignIn("without a defence", 1000);
  std::string with = Defend("with one", 1000);
  SignIn("me", 1000);
  auto found = Ask(FindOpponents{1000, 9}).answer.players;
  ASSERT_EQ(found.size(), 9u);
  EXPECT_EQ(found[0].playerId, with);
  for (size_t i = 1; i < found.size(); ++i) EXPECT_TRUE(found[i].isRival);
  double worst = double(found.back().power) / 1000;
  EXPECT_LT(std::max(worst, 1 / worst), 1.35) << "nobody is hopeless";
  FindOpponents again{1000, 9};
  for (auto& seen : found) again.except.push_back(seen.playerId);
  for (auto& next : Ask(again).answer.players)
    EXPECT_EQ(std::count(again.except.begin(), again.except.end(), next.playerId), 0) << next.name;
}

TEST_F(LeagueOnServer, AShieldIsItsGiversAlone) {
  std::string defender = Defend("defender", 1000);
  EXPECT_NE(Refused(ShieldPlayer{defender}), "") << "nobody hides";
  auto isFound = [&] { return Ask(FindOpponents{1000, 1}).answer.players.at(0).playerId == defender; };
  SignIn("first", 1000);
  ASSERT_TRUE(isFound());
  Ask(ShieldPlayer{defender});
  SignIn("second", 1000);
  Ask(ShieldPlayer{defender, false});
  EXPECT_FALSE(isFound());
  SignIn("first", 1000);
  Ask(ShieldPlayer{defender, false});
  EXPECT_TRUE(isFound());
}

TEST_F(LeagueOnServer, AMatchCountsOnceHoweverOftenItIsReported) {
  std::string defender = Defend("defender", 500);
  SignIn("attacker");
  ReportMatch report{defender, "{\"winnerId\": \"somebody\"}", 165};
  Ask(report);
  EXPECT_EQ(Ask(report).answer.score, 165);
  EXPECT_EQ(League().score, 165);
  EXPECT_NE(Refused(ReportMatch{defender, "{}", 5000}), "");
  SignIn("defender");
  auto attacks = Ask(GetAttacks{}).answer.attacks;
  ASSERT_EQ(attacks.size(), 1u);
  EXPECT_EQ(attacks[0].summary, report.summary);
  Ask(ForgetAttacks{attacks[0].number});
  EXPECT_TRUE(Ask(GetAttacks{}).answer.attacks.empty());
}

TEST_F(LeagueOnServer, RivalsAttackADefenceWhileItsOwnerIsAway) {
  SignIn("nobody to attack", 900);
  Pass(24 * 7);
  EXPECT_TRUE(Ask(GetAttacks{}).answer.attacks.empty());
  Defend("defender", 900);
  Pass(9);
  EXPECT_EQ(Ask(GetAttacks{}).answer.attacks.size(), 1u) << "the first night tells something";
  Pass(24 * 10);
  auto attacks = Ask(GetAttacks{}).answer.attacks;
  EXPECT_GE(attacks.size(), 15u);
  EXPECT_LE(attacks.size(), 30u);
  int won = 0;
  for (auto& attack : attacks) {
    MatchResultSummary summary;
    ASSERT_TRUE(FromJson(attack.summary, summary));
    EXPECT_EQ(summary.defender.playerId, me);
    EXPECT_TRUE(summary.attacker.DataIsValidForRevenge());
    EXPECT_NEAR(double(summary.attacker.playerPower) / 900, 1, 0.35);
    won += summary.winnerId == me;
  }
  EXPECT_GT(won, 0);
  EXPECT_LT(won, int(attacks.size()));
  Pass(24 * 100);
  EXPECT_LE(Ask(GetAttacks{}).answer.attacks.size(), 30u);
}

TEST_F(LeagueOnServer, ASeasonEndsByItselfAlsoWhileNobodyIsThere) {
  SignIn("idle");
  SignIn("good");
  Score(3000);
  SignIn("me");
  Score(650);
  int season = League().season;
  EXPECT_FALSE(League().ended);
  Pass(24 * 21);
  auto begun = std::chrono::steady_clock::now();
  auto now = League();
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(2));
  ASSERT_TRUE(now.ended);
  EXPECT_EQ(now.ended->season, season);
  EXPECT_EQ(now.ended->score, 650);
  EXPECT_EQ(now.season, season + 3);
  EXPECT_EQ(now.score, 0);
  int place = now.ended->place;
  SignIn("good");
  EXPECT_LT(League().ended->place, place);
  SignIn("idle");
  EXPECT_FALSE(League().ended) << "without a point there is nothing to tell";
  SignIn("me");
  Ask(ForgetSeason{season});
  Ask(ForgetSeason{season});
  EXPECT_FALSE(League().ended);
}
}  // namespace
