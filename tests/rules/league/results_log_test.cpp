/*
 * Feeds made-up fight summaries between "rival" and "me" to the events controller and checks what
 * they do to the player's fame, log and coins. TryRegisterNewMatchResult takes a summary in
 * without touching the balance, and the following Process settles what is waiting and reports the
 * change of fame. A test therefore calls Process before it looks at the log or at coins paid from
 * it. Two calls of Attack with equal arguments build separate objects that count as the same
 * match.
 */
#include "data/player/GameData.h"
#include "rules/league/MultiplayerEventsController.h"
#include "support/in_city.h"

namespace {
class ResultsLogTest : public InCity {
 protected:
  using Summary = MultiplayerEventsController::Summary;
  ResultsLogTest() : controller(world.Create("events").Add<MultiplayerEventsController>()) {
    CurrentGame::User()->userID = "me";
    CurrentGame::User()->fame = 100;
  }
  // The fame is the rival's gain, so a positive number is a loss for the player and a negative one
  // a gain. The hour is counted from a fixed midnight and decides which summaries are the oldest.
  Summary Attack(int hour, int fame, bool won = true) {
    auto summary = std::make_shared<MatchResultSummary>();
    summary->attacker.playerId = summary->attacker.gameDataUploadId = "rival";
    summary->defender.playerId = "me";
    summary->winnerId = won ? "rival" : "me";
    summary->matchDate = DateTime(2026, 4, 28, 0, 0, 0, DateKind::Utc) + TimeSpan::Hours(hour);
    summary->attackerFameDiff = fame;
    summary->eventId = "League";
    return summary;
  }
  int Process() {
    MultiplayerEventsController::Summaries log;
    int fame = 0;
    controller.ProcessAndRetrieveNewMultiplayerResults(true, log, fame);
    return fame;
  }
  MultiplayerEventsController& controller;
};

TEST_F(ResultsLogTest, WhatOthersWonThePlayerHasLostOnce) {
  // The rival's 20 cost the player 20 and the rival's loss of 5 brings him 5, so Process reports
  // -15 and 100 becomes 85.
  EXPECT_TRUE(controller.TryRegisterNewMatchResult(Attack(1, 20)));
  EXPECT_TRUE(controller.TryRegisterNewMatchResult(Attack(2, -5, false)));
  EXPECT_FALSE(controller.TryRegisterNewMatchResult(Attack(2, -5, false))) << "offered twice";
  EXPECT_EQ(CurrentGame::User()->GetFame(), 100) << "it counts when it is seen";
  EXPECT_EQ(Process(), -15);
  EXPECT_EQ(CurrentGame::User()->GetFame(), 85);
  EXPECT_FALSE(controller.TryRegisterNewMatchResult(Attack(1, 20))) << "in the log by now";
  EXPECT_EQ(Process(), 0);
  // With 85 left, a loss of 90 is still reported in full, while the balance stops at 0.
  controller.TryRegisterNewMatchResult(Attack(3, 90));
  EXPECT_EQ(Process(), -90);
  EXPECT_EQ(CurrentGame::User()->GetFame(), 0) << "no more is lost than there was";
}

TEST_F(ResultsLogTest, AnAttackByOtherRulesIsPassedOver) {
  auto attack = Attack(1, 20);
  attack->compatibilityVersion = CurrentGame::compatibilityVersion + 1;
  EXPECT_FALSE(controller.TryRegisterNewMatchResult(attack));
  EXPECT_EQ(Process(), 0);
}

TEST_F(ResultsLogTest, FameFollowsFromTheStrengthOfBothSides) {
  // The fame starts at 0 with 900 against 900, and registering alone fills it in. The test sees
  // this because the controller works on the same shared summary.
  auto summary = Attack(1, 0);
  summary->difficulty = MatchDifficulties::NORMAL;
  summary->attacker.totalPower = summary->attacker.playerPower = 900;
  summary->defender.totalPower = summary->defender.playerPower = 900;
  controller.TryRegisterNewMatchResult(summary);
  EXPECT_GT(summary->attackerFameDiff, 0);
}

TEST_F(ResultsLogTest, TheOldestMakeRoomAndPayWhatTheyOwe) {
  // These 29 and the three below make 32 for a log of 30, so hours 0 and 1 drop out. The player
  // won both and had not claimed them, which pays one coin each, hence the count of coins taken in
  // between.
  for (int i = 0; i < 29; ++i) controller.TryRegisterNewMatchResult(Attack(i, 1, false));
  Process();
  int coins = game->resources["HARD_COIN"];
  for (int i = 100; i < 103; ++i) controller.TryRegisterNewMatchResult(Attack(i, 1, false));
  Process();
  EXPECT_EQ(game->matchResultsLog.size(), 30u);
  EXPECT_FALSE(game->matchResultsLog.contains(Attack(0, 1)->GetId()));
  EXPECT_EQ(game->resources["HARD_COIN"], coins + 2);
}

TEST_F(ResultsLogTest, TheOldestAreGoneAlsoWhereTheyCouldBeAvenged) {
  for (int i = 0; i < 30; ++i) controller.TryRegisterNewMatchResult(Attack(i, 1));
  Process();
  controller.TryRegisterNewMatchResult(Attack(40, 1));
  Process();
  EXPECT_EQ(game->matchResultsLog.size(), 30u);
  EXPECT_FALSE(game->matchResultsLog.contains(Attack(0, 1)->GetId()));
}

TEST_F(ResultsLogTest, RevengeIsOfferedWhileItCanBeTaken) {
  MultiplayerEvent& duels = *controller.GetLocalEvent("Duel Days");
  // The reference leads to the controller's own event, so its end date is kept here and put back
  // at the end of the test.
  const std::string end = std::exchange(duels.endDate, (now + TimeSpan::Hours(1)).ToIso());
  auto lost = Attack(1, 1), held = Attack(1, 1, false), avenged = Attack(1, 1), inDuels = Attack(1, 1);
  avenged->SetAsAvenged("me", true);
  inDuels->eventId = "Duel Days";
  EXPECT_TRUE(controller.CanBeAvenged(*lost));
  EXPECT_FALSE(controller.CanBeAvenged(*held));
  EXPECT_FALSE(controller.CanBeAvenged(*avenged));
  EXPECT_TRUE(controller.CanBeAvenged(*inDuels));
  now = now + TimeSpan::Hours(2);
  EXPECT_FALSE(controller.CanBeAvenged(*inDuels)) << "they are over";
  duels.endDate = end;
}

TEST_F(ResultsLogTest, ARewardIsClaimedOnce) {
  auto held = Attack(1, -5, false);
  int coins = game->resources["HARD_COIN"];
  MultiplayerEventsController::ClaimOnlineMatchReward(*held);
  MultiplayerEventsController::ClaimOnlineMatchReward(*held);
  EXPECT_EQ(game->resources["HARD_COIN"], coins + 1);
  // A lost fight is marked as claimed as well, though it brings no coin even with the rival at 0.8
  // of his life.
  auto lost = Attack(2, 5);
  lost->attacker.remainingLifePercentage = 0.8f;
  MultiplayerEventsController::ClaimOnlineMatchReward(*lost);
  EXPECT_TRUE(lost->rewardClaimed);
  EXPECT_EQ(game->resources["HARD_COIN"], coins + 1);
}
}  // namespace
