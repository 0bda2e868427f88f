/*
 * Runs the league's requests against the test server: finding opponents, shields, reporting
 * matches, attacks by rivals, leaderboards and the end of seasons. The tests sign in as one player
 * after another and move the server's time forward with Pass, which counts in hours. Requests act
 * for whoever signed in last, whose id is in me, so the order of sign-ins matters throughout.
 */
#include <numeric>

#include "data/pvp_events/MatchResultSummary.h"
#include "rules/clans/clans_on_server.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/backend/TitleRequests.h"
#include "support/spent_time.h"

namespace {
class LeagueOnServer : public ClansOnServer {
 protected:
  // The new defender stays signed in afterwards, so a test that needs an attacker must sign in
  // again.
  std::string Defend(const std::string& name, int power) {
    SignIn(name, power);
    Ask(PlaceDefence{"League"});
    return me;
  }
  void Fight(const std::string& opponent) {
    Ask(BeginMatch{opponent});
    // A report is refused if it comes too soon after the match began, so the shortest duration,
    // given in seconds, has to pass first.
    Pass(BeginMatch::SHORTEST / 3600);
  }
  void Score(int points) {
    // One match brings at most 200 here, so larger totals are split: 650 becomes 200, 200, 200 and
    // 50.
    for (; points > 0; points -= 200) {
      Fight("nobody");
      Ask(ReportMatch{"nobody", "{}", std::min(points, 200)});
    }
  }
  // On a player who takes note of them every day.
  std::vector<MatchResultSummary> AttacksOfTenDays() {
    std::vector<MatchResultSummary> all;
    for (int day = 0; day < 10; ++day) {
      Pass(24);
      for (auto& attack : Ask(GetAttacks{}).answer.attacks) {
        EXPECT_TRUE(FromJson(attack.summary, all.emplace_back()));
        // Forgetting each attack keeps it from being counted again the next day. It also makes
        // room, since attacks that nobody collects stop piling up.
        Ask(ForgetAttacks{attack.number});
      }
    }
    return all;
  }
  int CountRepelled(const std::vector<int>& powers, size_t& all) {
    // The name is built from the line-up, so each one gets a player of its own: {150} gives 10150
    // and three of 900 give 30900.
    SignIn("defender " + std::to_string(powers.size() * 10000 + size_t(powers[0])), 1500);
    Ask(PlaceDefence{"League", powers});
    int repelled = 0;
    auto attacks = AttacksOfTenDays();
    all = attacks.size();
    for (const MatchResultSummary& summary : attacks) {
      repelled += summary.winnerId == me;
      // The defence is worth the sum of the placed fighters, not the 1500 of the account: three of
      // 900 make 2700.
      EXPECT_EQ(summary.defender.totalPower, std::accumulate(powers.begin(), powers.end(), 0));
      EXPECT_EQ(summary.defender.playerPower, summary.defender.totalPower) << "for whom fame is at stake";
    }
    return repelled;
  }
  GetLeague::Answer League() { return Ask(GetLeague{}).answer; }
};

TEST_F(LeagueOnServer, OpponentsAreThoseOfLikeStrengthWhoCanBeAttacked) {
  SignIn("without a defence", 1000);
  std::string with = Defend("with one", 1000);
  SignIn("me", 1000);
  auto found = Ask(FindOpponents{1000, 9}).answer.players;
  ASSERT_EQ(found.size(), 9u);
  // The real player with a defence comes first and rivals fill the other places, so the one
  // without a defence cannot be among them.
  EXPECT_EQ(found[0].playerId, with);
  for (size_t i = 1; i < found.size(); ++i) EXPECT_TRUE(found[i].isRival);
  double worst = double(found.back().power) / 1000;
  // Taking the larger of the ratio and its inverse treats weaker and stronger alike: 0.75 becomes
  // about 1.33 and still passes.
  EXPECT_LT(std::max(worst, 1 / worst), 1.35) << "nobody is hopeless";
  FindOpponents again{1000, 9};
  for (auto& seen : found) again.except.push_back(seen.playerId);
  for (auto& next : Ask(again).answer.players)
    EXPECT_EQ(std::count(again.except.begin(), again.except.end(), next.playerId), 0) << next.name;
}

TEST_F(LeagueOnServer, AShieldLastsAlsoWhenItsGiverPassesOver) {
  std::string defender = Defend("defender", 1000);
  EXPECT_NE(Refused(ShieldPlayer{defender}), "") << "nobody hides";
  auto isFound = [&] { return Ask(FindOpponents{1000, 1}).answer.players.at(0).playerId == defender; };
  SignIn("attacker", 1000);
  ASSERT_TRUE(isFound());
  Ask(ShieldPlayer{defender});
  // False withdraws the shield, yet the defender stays hidden until the time set before has run
  // out.
  Ask(ShieldPlayer{defender, false});
  EXPECT_FALSE(isFound());
  // Asking for shielded players as well proves that the defender is hidden only by the shield.
  EXPECT_EQ(Ask(FindOpponents{.power = 1000, .count = 1, .shielded = true}).answer.players.at(0).playerId, defender);
  Pass(10 / 60.0);
  EXPECT_TRUE(isFound());
}

TEST_F(LeagueOnServer, AMatchCountsOnceHoweverOftenItIsReported) {
  std::string defender = Defend("defender", 500);
  SignIn("attacker");
  Fight(defender);
  ReportMatch report{defender, "{\"winnerId\": \"somebody\"}", 165};
  Ask(report);
  // The repeated report answers with the same 165 and does not add it again.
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

TEST_F(LeagueOnServer, OnlyAMatchThatWasFoughtCounts) {
  SignIn("cheat");
  EXPECT_NE(Refused(ReportMatch{"rival", "{}", 200}), "") << "it never began";
  // No time passes between these, so beginning many matches at once must not gain anything.
  for (int i = 0; i < 50; ++i) Ask(BeginMatch{"rival"});
  EXPECT_NE(Refused(ReportMatch{"rival", "{}", 200}), "") << "it has just begun";
  // Time for exactly two matches goes by, so only two of the fifty reports count: 2 * 200 = 400.
  Pass(2 * BeginMatch::SHORTEST / 3600);
  for (int i = 0; i < 50; ++i) Ask(ReportMatch{"rival", "{}", 200});
  EXPECT_EQ(League().score, 400) << "one after the other";
}

TEST_F(LeagueOnServer, WhoeverWasPlacedDefends) {
  size_t all = 0;
  EXPECT_EQ(CountRepelled({150}, all), 0);
  EXPECT_GE(all, 10u);
  EXPECT_GT(CountRepelled({900, 900, 900}, all), int(all) * 3 / 4);
  EXPECT_GT(CountRepelled({400, 400, 400}, all), int(all) / 4) << "it fell behind, and meets its like";
}

TEST_F(LeagueOnServer, NobodyWeakerComesThanWasAskedFor) {
  SignIn("me", 1000);
  // The last value is the lowest power allowed and holds even though the player who asks has only
  // 1000.
  for (auto& player : Ask(FindOpponents{1250, 18, {}, 1250}).answer.players) EXPECT_GE(player.power, 1250);
}

TEST_F(LeagueOnServer, FriendsWithoutAPointStandLast) {
  std::string idle = SignIn("idle");
  SignIn("me");
  Score(100);
  // A week ends the season, so the first 100 points do not belong to the board asked for below.
  Pass(24 * 7);
  Score(100);
  auto board = Ask(GetLeaderboard{LEAGUE_SCORES, 100, "", false, {idle, me, "gone"}}).answer;
  // The unknown id is dropped, while the friend without points is kept and placed last. Places
  // count from zero.
  ASSERT_EQ(board.entries.size(), 2u);
  EXPECT_EQ(board.entries[1].player.playerId, idle);
  EXPECT_EQ(board.entries[1].place, 1);
}

TEST_F(LeagueOnServer, RivalsAttackADefenceWhileItsOwnerIsAway) {
  SignIn("nobody to attack", 900);
  Pass(24 * 7);
  // A week without a defence brings no attacks, which shows that those below come from placing
  // one.
  EXPECT_TRUE(Ask(GetAttacks{}).answer.attacks.empty());
  Defend("defender", 900);
  Pass(9);
  EXPECT_EQ(Ask(GetAttacks{}).answer.attacks.size(), 1u) << "the first night tells something";
  auto attacks = AttacksOfTenDays();
  EXPECT_GE(attacks.size(), 15u);
  EXPECT_LE(attacks.size(), 30u);
  int won = 0;
  for (const MatchResultSummary& summary : attacks) {
    EXPECT_EQ(summary.defender.playerId, me);
    EXPECT_TRUE(summary.attacker.DataIsValidForRevenge());
    EXPECT_NEAR(double(summary.attacker.playerPower) / 900, 1, 0.35);
    won += summary.winnerId == me;
  }
  EXPECT_GT(won, 0);
  EXPECT_LT(won, int(attacks.size()));
  Pass(24 * 100);
  EXPECT_LE(Ask(GetAttacks{}).answer.attacks.size(), 10u) << "months away leave the player some fame";
}

TEST_F(LeagueOnServer, RivalsAttackADefenceOnlyWhileItsEventGoesOn) {
  const std::string duels = "Duel Days_SERVER_DUEL-2026-05-12", older = "Duel Days_SERVER_DUEL-2026-04-28";
  SignIn("defender", 1500);
  DateTime end = Ask(GetServerTime{}).answer.time + TimeSpan::Days(4);
  // The end is four days away while attacks are collected for ten, so later ones would show up in
  // the checks below.
  Ask(PlaceDefence{duels, {500, 500, 500}, end});
  Ask(PlaceDefence{older, {500, 500, 500}});  // as games told it that knew no end
  auto attacks = AttacksOfTenDays();
  EXPECT_GE(attacks.size(), 5u);
  for (const MatchResultSummary& attack : attacks) {
    EXPECT_EQ(attack.eventId, duels);
    EXPECT_LT(attack.matchDate, end);
  }
}

TEST_F(LeagueOnServer, ASeasonEndsByItselfAlsoWhileNobodyIsThere) {
  SignIn("idle");
  SignIn("good");
  Score(3000);
  SignIn("me");
  Score(650);
  // Noted before time moves on, since the ended season has to be compared with the one in which
  // the points were made.
  int season = League().season;
  EXPECT_FALSE(League().ended);
  // Three weeks cover three seasons. What is reported as ended is the season in which the player
  // scored, not the latest one without points.
  Pass(24 * 21);
  // Started after the time has passed, so only the league request itself is measured.
  SpentTime spent;
  auto now = League();
  EXPECT_LT(spent.Seconds(), 2);
  ASSERT_TRUE(now.ended);
  EXPECT_EQ(now.ended->season, season);
  EXPECT_EQ(now.ended->score, 650);
  EXPECT_EQ(now.season, season + 3);
  EXPECT_EQ(now.score, 0);
  EXPECT_TRUE(Ask(GetLeaderboard{LEAGUE_SCORES, 10, "", true}).answer.own) << "who looks stands in the new season";
  int place = now.ended->place;
  SignIn("good");
  EXPECT_LT(League().ended->place, place);
  SignIn("idle");
  EXPECT_FALSE(League().ended) << "without a point there is nothing to tell";
  SignIn("me");
  Ask(ForgetSeason{season});
  // Forgetting the same season twice must be accepted, since a request may be sent again.
  Ask(ForgetSeason{season});
  EXPECT_FALSE(League().ended);
}
}  // namespace
