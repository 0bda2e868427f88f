/*
 * Follows a clan's weekly chest from two sides. The tests on ClanChestTest send requests to the
 * server, with `me` naming the account that asks and Pass moving the clock by hours; those on
 * GrownGame drive the client's controller, which learns of the chest from the server and turns it
 * into a reward. In both, points are posted, time carries the chest past its end, and what is left
 * is looked at: scores, ranking or pending rewards. A chest's id has to be taken while it runs,
 * since a week later Running() answers with the next one.
 */
#include "clans_on_server.h"
#include "engine/base/figures.h"
#include "online/server/SnapshotRequests.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/clans/server/ChatRequests.h"
#include "rules/clans/server/ChestRequests.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/rewards/RewardsRegistry.h"
#include "services/backend/StaffRequests.h"
#include "support/grown_game.h"
#include "support/in_city.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/rewards/PendingRewardsWindow.h"

namespace {
using Chests = ClanChestChallengeController;
using Tier = ClanChestChallengeRewardTier;

class ClanChestTest : public ClansOnServer {
 protected:
  // Asked without an id, the server tells of the chest that runs now, and of none to somebody who
  // has just founded a clan alone. Callers that dereference the result must be sure of a running
  // chest.
  std::optional<ClanChestChallenge> Running() { return Ask(GetClanChestChallengeData{}).answer.running; }
};

TEST_F(ClanChestTest, AClanGathersPointsForAWeekAndWhoeverTookPartFindsItsEnd) {
  SignIn("Marcellia");
  Found("The Third Legion");
  EXPECT_FALSE(Running()) << "one is no clan yet";
  Ask(LeaveClan{});
  std::string id = Ask(FindClans{"Bread and Honour"}).answer.clans.at(0).teamId;
  Ask(JoinClan{id});
  Pass(48);
  // Kept as a copy, because the requests below need this week's id, and `before` must hold the
  // mates' points from before the player adds his own.
  ClanChestChallenge chest = *Running();
  int before = chest.GetChallengeScore();
  EXPECT_GT(before, 0) << "mates fight too";
  // A post is the player's total so far and not an addition: after 700, 700 and 300 he has 700,
  // and the clan has risen by 700 once. A repeated or lower total changes nothing.
  Ask(PostClanChestLeaderBoard{chest.m_id, 700});
  Ask(PostClanChestLeaderBoard{chest.m_id, 700});
  Ask(PostClanChestLeaderBoard{chest.m_id, 300});
  EXPECT_EQ(Running()->GetUserScore(me), 700);
  EXPECT_EQ(Running()->GetChallengeScore(), before + 700);
  EXPECT_FALSE(Ask(GetClanChestChallengeData{chest.m_id}).answer.ended);
  // A full week passes the chest's end on whatever day it was found. Asked by the old id, the
  // server then tells of both, the old chest as ended and a new one as running.
  Pass(24 * 7);
  auto after = Ask(GetClanChestChallengeData{chest.m_id}).answer;
  ASSERT_TRUE(after.ended && after.running);
  EXPECT_NE(after.running->m_id, chest.m_id);
  // The goals depend on how many members the chest counts, so the first goal is worked out from
  // the ended chest itself.
  EXPECT_GE(after.ended->GetChallengeScore(), Chests::GetGoals(after.ended->m_members)[0]);
  int score = after.ended->GetChallengeScore();
  Ask(PostClanChestLeaderBoard{chest.m_id, 5000});
  EXPECT_EQ(Ask(GetClanChestChallengeData{chest.m_id}).answer.ended->GetChallengeScore(), score) << "too late";
  SignIn("Somebody else");
  EXPECT_FALSE(Ask(GetClanChestChallengeData{chest.m_id}).answer.ended);
}

// Whoever tidies up before he opens it finds the same chest.
TEST_F(ClanChestTest, WhatMembersHaveWonStaysInTheChestWhenTheyGo) {
  SignIn("Marcellia", 900);
  Found("The Third Legion");
  // Two weeks let others join the new clan; three more days let them fight after the chest's id is
  // taken.
  Pass(24 * 14);
  std::string id = Running()->m_id;
  Pass(24 * 3);
  Ask(PostClanChestLeaderBoard{id, 700});
  // Kicks one mate and returns, so that the next call walks a list asked anew. With nobody left
  // but the player it does nothing.
  auto removeOne = [&] {
    for (const ClanMember& member : Mine().members)
      if (member.playFabPlayerId != me) return void(Ask(KickPlayerFromClan{member.playFabPlayerId}));
  };
  int running = Running()->GetChallengeScore();
  while (Mine().memberCount > 1) removeOne();
  ASSERT_TRUE(Running()) << "it goes on for the last one";
  EXPECT_EQ(Running()->GetChallengeScore(), running);
  Pass(24 * 7);
  // Asks the server again at each call, so the same chest can be compared before and after more
  // mates have gone. It may be dereferenced only once the week is over.
  auto ended = [&] { return *Ask(GetClanChestChallengeData{id}).answer.ended; };
  int score = ended().GetChallengeScore();
  EXPECT_GT(score, 700);
  for (int i = 0; i < 3; ++i) removeOne();
  EXPECT_EQ(ended().GetChallengeScore(), score);
  auto ranking = ended().m_leaderBoard;
  EXPECT_GT(ranking.front().m_score, ranking.back().m_score);
  for (auto& entry : ranking) EXPECT_FALSE(entry.m_playerName.empty());
}

TEST_F(ClanChestTest, WhatAMemberHasWonStaysInTheChestWhenHeLeavesTheRankings) {
  SignIn("Marcellia");
  Ask(JoinClan{Ask(FindClans{"Bread and Honour"}).answer.clans.at(0).teamId});
  // The time left comes from the chest's own end date, as a chest need not begin when the player
  // joins; one hour more lands in the next.
  Pass((Running()->m_endDate - DeviceClock::UtcNow()).TotalHours() + 1);
  Running();
  Pass(24 * 4);
  // One of them becomes somebody whose time in the rankings is over: another one begins there in his place.
  Database world(folder + "/server");
  std::string rival;
  world.Each("SELECT player FROM clanMembers WHERE rival >= 0 AND clan = ? LIMIT 1", {Mine().teamId},
             [&](const Database::Row& row) { rival = row.Text(0); });
  // The id has to change in all three tables, or the member, his account and his rival would no
  // longer belong together.
  for (const char* table : {"clanMembers", "accounts", "rivals"})
    world.Run("UPDATE " + std::string(table) + " SET player = 'leaver' WHERE player = ?", {rival});
  world.Run("UPDATE rivals SET seed = seed - 1000 WHERE player = 'leaver'");
  // Taken while he is still a member. An hour later he is missing from the clan's list, but his
  // points must not have dropped.
  int score = Running()->GetUserScore("leaver");
  EXPECT_GT(score, 0);
  Pass(1);
  EXPECT_GE(Running()->GetUserScore("leaver"), score);
  for (const ClanMember& member : Mine().members) EXPECT_NE(member.playFabPlayerId, "leaver");
}

TEST_F(ClanChestTest, WhoeverPlaysOnWithAnotherAccountKeepsHisPointsAndTheOrbsOnTheirWay) {
  std::string next = SignIn("His next account");
  Ask(UpdateUserData{{{"UserInfo", "new"}}});
  std::string first = SignIn("Marcellia");
  Ask(JoinClan{Ask(FindClans{"Bread and Honour"}).answer.clans.at(0).teamId});
  std::string id = Running()->m_id;
  Ask(PostClanChestLeaderBoard{id, 700});
  Ask(RequestOrbs{});
  server->Employ(SignIn("Staff"));
  Ask(SetPlayerStanding{first, {.maintenance = true}});
  // The staff's account sends this, so `me` has to be set to the next account afterwards. An empty
  // text from Refused means that the request went through.
  EXPECT_EQ(Refused(ReplaceCity{.playerId = next, .profiles = {"new"}, .movedFrom = first}), "");
  me = next;
  EXPECT_EQ(Running()->GetUserScore(next), 700);
  EXPECT_EQ(Running()->GetUserScore(first), 0);
  // The orbs were requested by the first account; the donations are asked for by the next one, so
  // the open request must have moved along with the points.
  Pass(11);
  EXPECT_FALSE(Ask(GetMyOrbDonations{}).answer.donations.empty());
}

using ClanChestRewardsTest = InCity;
using ClanChestRoadTest = GrownGame;

TEST_F(ClanChestRewardsTest, EachGoalOpensItsChest) {
  // A goal counts from the very score that reaches it: with goals at 100, 200 and 300, a score of
  // 199 still gives Tier1 and 200 gives Tier2.
  const std::pair<int, Tier> cases[] = {{99, Tier::NoReward}, {100, Tier::Tier1}, {199, Tier::Tier1},
                                        {200, Tier::Tier2},   {299, Tier::Tier2}, {300, Tier::Tier3}};
  for (auto [score, tier] : cases) EXPECT_EQ(Chests::GetTierOfRewardFromScore(score, {100, 200, 300}), tier) << score;
  // Compares each goal per head with that of 20 members and allows a difference of 25. Were a goal
  // 20000 for twenty, that would be 1000 a head, and two members would need between 1950 and 2050.
  for (int members = 2; members <= 20; ++members)
    for (size_t i = 0; i < 3; ++i)
      EXPECT_NEAR(float(Chests::GetGoals(members)[i]) / float(members), float(Chests::GetGoals(20)[i]) / 20, 25)
          << "whoever is taken in adds his part and no more: " << members;
  for (Tier tier : {Tier::Tier1, Tier::Tier2, Tier::Tier3}) {
    ASSERT_TRUE(Chests::GetRecipe(tier));
    auto chest = ChestRewardGenerator::GenerateReward(*Chests::GetRecipe(tier), 10, "", false, false);
    ASSERT_TRUE(chest && chest->HasRewards());
    EXPECT_GE(chest->GetTotalNumberOfRewards(true), 2) << "orbs, and something else";
  }
}

// A fight that the last start did not live to settle is settled before the server is heard.
TEST_F(ClanChestRoadTest, PointsWonBeforeTheServerHasToldCountAndWhoeverLeavesGetsNoChest) {
  ASSERT_TRUE(ComesToCityGrown());
  Clan::FindClans("", [](bool, const auto& clans) { Clan::JoinClan(clans.at(0), {}); });
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Pass(1);
  Start();
  ASSERT_TRUE(PassUntil([] { return Chests::Instance && CurrentGame::gameData; }));
  ASSERT_EQ(Chests::Instance->GetState(), ClanChestChallengeState::None);
  // Posted while the state is still None, so the controller has to hold the 200 until the server
  // has told it of the chest.
  Chests::Instance->PostClanChestScore(200);
  EXPECT_TRUE(PassUntil([] {
    auto* chest = Chests::Instance->GetChallenge();
    return chest && chest->GetUserScore(CurrentGame::UserId()) == 200;
  }));
  ASSERT_TRUE(ReachesCity());
  DeviceClock::Advance(TimeSpan::Days(6));
  Pass(1);
  Clan::LeaveClan({});
  DeviceClock::Advance(TimeSpan::Days(2));
  // Counted before Initialize, which settles the old chest in the background. Once the chest is
  // gone from the progress, the further Pass gives an unwanted reward time to show up.
  int before = RewardsManager::CountPendingRewards(true);
  Chests::Instance->Initialize();
  EXPECT_TRUE(PassUntil([] { return !CurrentGame::Progress().m_currentClanChestChallenge; }));
  Pass(2);
  EXPECT_EQ(RewardsManager::CountPendingRewards(true), before);
  EXPECT_EQ(Chests::Instance->GetState(), ClanChestChallengeState::NoClan);
}

TEST_F(ClanChestRoadTest, WhoeverComesBackToAClanGoesOnWithWhatHeHadWonThere) {
  ASSERT_TRUE(ComesToCityGrown());
  std::vector<ClanInfoData> clans;
  Clan::FindClans("", [&](bool, const auto& found) { clans = found; });
  ASSERT_TRUE(PassUntil([&] { return clans.size() > 1; }));
  auto score = [] {
    auto* chest = Chests::Instance->GetChallenge();
    return chest ? chest->GetUserScore(CurrentGame::UserId()) : 0;
  };
  // Clan, points won now, and the sum expected there. Back in the first clan, 700 + 150 make 850,
  // without the 90 won in the second; 10 more make 860.
  const std::tuple<size_t, int, int> ways[] = {{0, 700, 700}, {1, 90, 90}, {0, 150, 850}, {0, 10, 860}};
  for (auto [clan, won, sum] : ways) {
    if (!Clan::IsCurrent(clans[clan].teamId)) {
      if (Clan::HasClan()) Clan::LeaveClan({});
      // Without this wait HasClan would still be true from the old clan, and the wait after
      // JoinClan would end at once.
      ASSERT_TRUE(PassUntil([] { return !Clan::HasClan(); }));
      Clan::JoinClan(clans[clan], {});
      ASSERT_TRUE(PassUntil(Clan::HasClan));
      Pass(2);
    }
    Chests::Instance->PostClanChestScore(won);
    Pass(2);
    EXPECT_EQ(score(), sum);
  }
}

TEST_F(ClanChestRoadTest, LastWeeksChestIsOpenedOnceBesideTheFightsThatFilledIt) {
  ASSERT_TRUE(ComesToCityGrown());
  Clan::FindClans("", [](bool, const auto& clans) { Clan::JoinClan(clans.at(0), {}); });
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Pass(2);
  Chests::Instance->PostClanChestScore(7'000);
  Pass(2);
  QevWindow::CloseAll();
  Pass(0.5);
  Press("arena");
  Pass(1);
  auto next = ScreenReader::Find("goalText");
  ASSERT_TRUE(next) << ScreenReader::Describe();
  // The text begins with the score of the whole clan, not the player's, and the goal follows after
  // the slash.
  EXPECT_TRUE(next->words.starts_with(Grouped(Chests::Instance->GetChallenge()->GetChallengeScore()) + "/"));
  QevWindow::CloseAll();
  DeviceClock::Advance(TimeSpan::Days(7));
  Pass(1);
  QevWindow::Of<MultiplayerEventsWindow>().Open();
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("m_getRewardButton").has_value(); }));
  Press("m_getRewardButton");
  EXPECT_TRUE(PassUntil([] { return QevWindow::Of<PendingGiftRewardsWindow>().IsOpened(); }));
  Pass(1);
  EXPECT_EQ(Chests::Instance->GetState(), ClanChestChallengeState::InProgress) << "this week's";
  // The finished chest has already been handed out by the button, so asking once more gives null,
  // although this week's is in progress.
  EXPECT_EQ(Chests::Instance->FinishClanChest(), nullptr);
}

TEST_F(ClanChestRoadTest, WhoeverHasNoArenaYetFindsTheChestAmongHisOtherRewards) {
  ASSERT_TRUE(ComesToCityGrown());
  Clan::FindClans("", [](bool, const auto& clans) { Clan::JoinClan(clans.at(0), {}); });
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Pass(2);
  Chests::Instance->PostClanChestScore(7'000);
  Pass(2);
  // Lowered only after the points are posted, so that the chest is filled as usual but ends while
  // the player is below the arena's level.
  CurrentGame::User()->OverrideLevel(MultiplayerManager::Instance->arenaLevel - 2);
  DeviceClock::Advance(TimeSpan::Days(7));
  int before = RewardsManager::CountPendingRewards(true);
  Chests::Instance->Initialize();
  EXPECT_TRUE(PassUntil([&] { return RewardsManager::CountPendingRewards(true) > before; }));
  EXPECT_FALSE(CurrentGame::Progress().m_currentClanChestChallenge);
}
}  // namespace
