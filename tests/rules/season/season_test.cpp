/*
 * Takes a season pass through its life: how it opens, how missions bring points, how points reach
 * stages, how stages are claimed and how one season follows another. The tests drive a
 * SeasonPassManager in a running city and read the results from the player's SeasonPassData and
 * his pending rewards. Most begin with Initialize, which opens the first season and draws three
 * missions; Open then replaces one of these with the mission that the test needs. Time passes only
 * through the fixture's clock.
 */
#include "core/Singleton.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchResult.h"
#include "engine/base/log.h"
#include "online/QevOnlineManager.h"
#include "rules/city/buildings/Forge.h"
#include "rules/fight/FighterKinds.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/rewards/daily/DailyRewardManager.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/season/SeasonPassMissionKinds.h"
#include "services/standins/StandIns.h"
#include "support/in_city.h"

namespace {
// Can be cut and restored by a test through isUp.
struct Connection : QevOnlineManager {
  StandIns outside;
  bool isUp = true;
  bool IsReady() const override { return isUp; }
};

// A player whose headquarters has the level for the season, in his city.
class SeasonTest : public InCity {
 protected:
  // Fulfils what Initialize asks for, which is a headquarters of level 4 and a heard server, so
  // that a test has to undo just what it wants to see refused. The first cost, 500, is the price
  // of a whole season from which the sums below follow.
  SeasonTest() {
    CurrentGame::hasServerTime = [] { return true; };
    game->InitArmory(50, true);
    game->InitInventoryConsumable(50, true);
    RaiseHeadquarters(4);
    season.m_totalCostOfSkipByLevel = {500, 800, 1200};
    season.m_categoryWeights = {{SeasonPassMissionCategory::WinBattle, 1}, {SeasonPassMissionCategory::City, 1}};
  }
  // The function is global and would still answer in later tests.
  ~SeasonTest() override { CurrentGame::hasServerTime = nullptr; }
  void StayForASecond() {
    for (int i = 0; i < 90; ++i) world.Frame(STAGE_STEP);
  }
  SeasonPassData& Data() { return game->m_seasonPassData; }
  static const SeasonPassDefinitionSO& Definition() { return *SeasonPassManager::GetCurrentDefinition(); }
  // Puts a mission into the first place.
  const SeasonPassMission& Open(const std::string& id, int difficulty, int slot = 0) {
    // Returns the mission itself, so a test can read its progress, score and price while it is
    // open. The text in EXPECT_TRUE names the mission if it cannot be placed.
    const SeasonPassMission* mission = SeasonPassMission::Find(id);
    EXPECT_TRUE(SeasonPassMissionSystem::AssignMissionToSlot(Data(), slot, *mission, difficulty)) << id;
    return *mission;
  }
  MatchResult Win(std::vector<FighterTypes> team, MatchTypes type = MatchTypes::CAMPAIGN, bool isFirst = true,
                  int rounds = 1) {
    // Builds a match that the current player has won with the given team. Each fighter also joins
    // his game, so that the ids in the result lead to somebody with a type.
    MatchResult result;
    result.matchSnapshot = std::make_shared<MatchSnapshot>();
    result.matchSnapshot->type = type;
    result.isFirstWin = isFirst;
    result.winner.emplace().id = CurrentGame::UserId();
    MatchResult::RoundResult round;
    round.winner = result.winner;
    for (FighterTypes kind : team) {
      auto fighter = std::make_shared<FighterData>();
      // The number of fighters grows with each one added, so no two made here share an id.
      fighter->id = "fighter " + std::to_string(game->fighters.size());
      fighter->type = kind;
      game->fighters.push_back(fighter);
      round.winnerFightersResults[fighter->id] = FighterResult(fighter->id);
    }
    // All rounds are copies of one, with the same winner and team.
    result.roundResults.assign(size_t(rounds), round);
    return result;
  }

  SeasonPassManager& season = *MakeManager("Season Pass Manager").Get<SeasonPassManager>();  // as designers have it
};

TEST_F(SeasonTest, EachPresentCanSayWhatItIs) {
  for (auto& each : SeasonPassDefinitionSO::GetAll())
    for (auto& stage : each.m_seasonPassStages)
      for (auto* presents : {&stage.m_normalReward, &stage.m_premiumReward})
        for (auto& present : *presents) {
          if (!present.fixedItems.empty()) continue;  // the season's weapon, which has a card of its own
          auto info = DailyRewardManager::GetRewardInfo(SeasonPassManager::GetRewardOfSpecialTokens(present));
          // A key that comes back unchanged has no text.
          EXPECT_NE(VeltrinLocalization::Get(info.titleKey), info.titleKey) << info.sprite;
          EXPECT_NE(VeltrinLocalization::Get(info.descriptionKey), info.descriptionKey) << info.sprite;
        }
}

TEST_F(SeasonTest, TheFirstSeasonBeginsOnceTheHeadquartersIsLargeEnoughAndTheServerWasHeard) {
  // The fixture has raised it to 4 already; this sets it back to one level too few.
  RaiseHeadquarters(3);
  EXPECT_FALSE(season.Initialize());
  EXPECT_EQ(SeasonPassManager::WhyClosed().key, "SEASON_PASS_LEVEL_ERROR");
  RaiseHeadquarters(4);
  CurrentGame::hasServerTime = [] { return false; };
  EXPECT_FALSE(season.Initialize());
  EXPECT_EQ(SeasonPassManager::WhyClosed().key, "INTERNET_CONNECTION_ERROR");
  // Two refusals must not have begun a season on the way.
  EXPECT_EQ(Data().m_seasonPassId, SeasonPassIds::None);

  CurrentGame::hasServerTime = [] { return true; };
  EXPECT_TRUE(season.Initialize());
  EXPECT_EQ(Data().m_seasonPassId, SeasonPassIds::BattlePass1);
  EXPECT_EQ(SeasonPassManager::GetEndDateUtc(), Data().m_creationDate + TimeSpan::Days(30));
  std::set<std::string> open;
  for (auto* mission : SeasonPassManager::GetActiveMissions()) open.insert(mission->m_uniqueId);
  EXPECT_EQ(open.size(), 3) << "three different ones";
}

TEST_F(SeasonTest, PointsPassStagesAndStopAtTheSeasonsEnd) {
  season.Initialize();
  int first = Definition().m_seasonPassStages[0].m_score, second = Definition().m_seasonPassStages[1].m_score;
  // Passes the first stage and leaves 50 points in the second, which the three stage scores below
  // show as full, 50 and 0.
  season.AddScore(first + 50);
  EXPECT_EQ(Data().m_stage, 1);
  EXPECT_EQ(SeasonPassManager::GetStageScore(0), first);
  EXPECT_EQ(SeasonPassManager::GetStageScore(1), 50);
  EXPECT_EQ(SeasonPassManager::GetStageScore(2), 0);
  // Adds just what the second stage still lacks, and not its whole score on top of the 50.
  season.CompleteStage(1);
  EXPECT_EQ(Data().m_score, first + second);
  season.AddScore(1'000'000);
  EXPECT_EQ(Data().m_score, Definition().GetTotalScore());
  // Once all is reached the stage stays at the last index and does not run past the end.
  EXPECT_EQ(Data().m_stage, Definition().GetStageCount() - 1);
  EXPECT_EQ(SeasonPassManager::GetTotalProgress(), 1);
}

TEST_F(SeasonTest, AMissionGivesItsPointsOnceAndTwiceAsManyWithThePass) {
  season.Initialize();
  const SeasonPassMission& training = Open("SPM_TRAINING", 1);  // twice
  PlainSeasonMissions::GladiatorTrained();
  EXPECT_FALSE(season.CompleteMission(0)) << "half done";
  PlainSeasonMissions::GladiatorTrained();
  // The third training comes when the mission is already done and must not raise the count beyond
  // 2.
  PlainSeasonMissions::GladiatorTrained();
  EXPECT_EQ(training.GetCurrentQuantity(), 2) << "what is done counts no more";
  // Read before the mission is completed, since completing it puts another one in its place.
  int points = training.GetScore();
  EXPECT_TRUE(season.CompleteMission(0));
  EXPECT_EQ(Data().m_score, points);
  EXPECT_FALSE(season.CompleteMission(0)) << "another one has come";

  SeasonPassManager::SetCurrentSeasonAsPurchased(true);
  Open("SPM_TRAINING", 0);
  PlainSeasonMissions::GladiatorTrained();
  // Read anew after each Open, for the difficulty has changed. With the pass the same mission
  // brings twice this score.
  int before = Data().m_score, score = training.GetScore();
  EXPECT_TRUE(season.CompleteMission(0));
  EXPECT_EQ(Data().m_score, before + 2 * score);

  Open("SPM_TRAINING", 1);
  before = Data().m_score, score = training.GetScore();
  EXPECT_TRUE(season.CompleteMission(0, true)) << "developers need not do it";
  EXPECT_EQ(Data().m_score, before + 2 * score);
}

TEST_F(SeasonTest, AMissionIsSkippedForHardCoinsOrNotAtAll) {
  season.Initialize();
  const SeasonPassMission& mission = Open("SPM_KILL", 1);
  int price = mission.GetSkipCost(), points = mission.GetScore();
  // Give sets the amount and does not add to it: of price + 3 below, 3 are left after paying,
  // whatever was held before.
  Give(R::HARD_COIN, price - 1);
  EXPECT_FALSE(season.SkipMission(0));
  // A refused skip leaves both the mission and the coins as they were.
  EXPECT_EQ(Data().m_selectedMissions[0]->m_id, "SPM_KILL");
  EXPECT_EQ(Held(R::HARD_COIN), price - 1);
  Give(R::HARD_COIN, price + 3);
  EXPECT_TRUE(season.SkipMission(0));
  EXPECT_EQ(Held(R::HARD_COIN), 3);
  EXPECT_EQ(Data().m_score, points);
  // The mission just skipped must not be drawn again for the same place.
  EXPECT_NE(Data().m_selectedMissions[0]->m_id, "SPM_KILL");
}

TEST_F(SeasonTest, TheRestOfTheSeasonCostsLessTheFartherOneIs) {
  season.Initialize();
  season.m_debug = true;
  season.AddScore(Definition().GetTotalScore() / 4);
  // A quarter of the season is done, so three quarters of the 500 are left to pay: 375. With 374
  // it is refused, and of 400 there remain 25.
  EXPECT_EQ(season.GetSkipSeasonCost(), 375);
  Give(R::HARD_COIN, 374);
  EXPECT_FALSE(season.CompleteAllStages());
  Give(R::HARD_COIN, 400);
  EXPECT_TRUE(season.CompleteAllStages());
  EXPECT_EQ(Held(R::HARD_COIN), 25);
  EXPECT_EQ(SeasonPassManager::GetTotalProgress(), 1);
  // Nothing is left to buy at the end of the season.
  EXPECT_FALSE(season.CompleteAllStages());
}

TEST_F(SeasonTest, AStageIsClaimedOnceAndItsPremiumPresentWaitsForThePass) {
  season.Initialize();
  EXPECT_EQ(season.ClaimStage(0), nullptr) << "not reached";
  season.CompleteStage(0);
  EXPECT_EQ(SeasonPassManager::GetSeasonPassNotifications(), 1);
  auto bundle = season.ClaimStage(0);
  ASSERT_TRUE(bundle);
  EXPECT_TRUE(bundle->HasRewards());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1) << "before anybody has seen it";
  EXPECT_EQ(season.ClaimStage(0), nullptr);
  EXPECT_EQ(SeasonPassManager::GetSeasonPassNotifications(), 0);

  SeasonPassManager::SetCurrentSeasonAsPurchased(true);
  // The normal present was taken, but the pass opens the premium one of the same stage, so it is
  // announced again. The second claim makes a bundle of its own, and two are waiting.
  EXPECT_EQ(SeasonPassManager::GetSeasonPassNotifications(), 1);
  EXPECT_TRUE(season.ClaimStage(0));
  EXPECT_EQ(season.ClaimStage(0), nullptr);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 2);
}

TEST_F(SeasonTest, AfterItsDaysTheSeasonWaitsForThePlayerAndHandsOutWhatWasReached) {
  auto& connection = world.Create("Online").Add<Connection>();
  season.Initialize();
  season.AddScore(Definition().m_seasonPassStages[0].m_score);
  // Refused while the season still has days left.
  EXPECT_FALSE(season.GoToNextSeason(false));
  Pass(60 * 86400.0);  // two months away
  StayForASecond();
  // The days are over, yet the old season stays until the player moves on, so that he can still
  // buy the pass for what he has reached.
  EXPECT_EQ(Data().m_seasonPassId, SeasonPassIds::BattlePass1);
  Give(R::HARD_COIN, 1000);
  EXPECT_FALSE(season.SkipMission(0)) << "its points would come too late";
  EXPECT_TRUE(SeasonPassManager::DoesPassBringMore());
  SeasonPassManager::SetCurrentSeasonAsPurchased(true);
  // The season is over and the pass bought, so the connection is the one thing that holds it back
  // here.
  connection.isUp = false;
  EXPECT_FALSE(season.GoToNextSeason(false)) << "not without a connection";
  connection.isUp = true;
  EXPECT_TRUE(season.GoToNextSeason(false));
  EXPECT_EQ(Data().m_seasonPassId, SeasonPassIds::BattlePass2);
  // The new season counts its days from the moment of moving on, not from the end of the old one.
  EXPECT_EQ(Data().m_creationDate, now);
  EXPECT_EQ(Data().m_score, 0);
  EXPECT_FALSE(Data().m_purchased);
  ASSERT_EQ(RewardsManager::CountPendingRewards(true), 1);
  auto& reached = SeasonPassDefinitionSO::GetAll()[0].m_seasonPassStages[0];
  EXPECT_GT(RewardsManager::GetFirstPendingReward(true)->GetAllRewards().size(),
            reached.m_normalReward.size() + reached.m_premiumReward.size())
      << "the stage under way is given as well";
  EXPECT_TRUE(SeasonPassManager::DoesPassBringMore()) << "its stages are still to come";
  Pass(31 * 86400.0);
  EXPECT_FALSE(SeasonPassManager::DoesPassBringMore()) << "nobody is sold what is over";
  // Pretends that the last season is the current one to see the step back to the first.
  Data().m_seasonPassId = SeasonPassDefinitionSO::GetAll().back().m_seasonPassId;
  season.GoToNextSeason(true);
  EXPECT_EQ(Data().m_seasonPassId, SeasonPassIds::BattlePass1) << "after the last comes the first";
  // The season just left had no points, but a bundle comes from it as well and joins the one
  // before.
  EXPECT_EQ(RewardsManager::CountPendingRewards(true), 2);
}

TEST_F(SeasonTest, WhoeverBuysSeasonAfterSeasonPaysTheSameForEachAndMoreThanItGivesBack) {
  // A patron gets the premium presents without buying the pass, so each season gives back as many
  // coins as it can.
  game->imVIP = true;
  season.Initialize();
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Data().m_creationDate, now);
    // The price on offer has to be the price that the mission itself names.
    EXPECT_EQ(season.OfferSkip(0).cost.at(0).quantity, SeasonPassManager::GetActiveMissions()[0]->GetSkipCost());
    const int price = season.OfferAllStages().cost.at(0).quantity;
    // Nothing has been reached yet, so the full first cost is due. It must not climb to 800 or
    // 1200 in the seasons after.
    EXPECT_EQ(price, 500);
    Give(R::HARD_COIN, price);
    EXPECT_TRUE(season.CompleteAllStages());
    EXPECT_EQ(Held(R::HARD_COIN), 0);
    // Removes what the season before handed out, so that the bundle read at the end belongs to
    // this one.
    game->pendingRewardsFromGifts.clear();
    // An hour later, so that a creation date carried over from the old season would be noticed at
    // the top of the next round.
    Pass(3600);
    EXPECT_TRUE(season.GoToNextSeason(true));
    EXPECT_LT(RewardsManager::GetFirstPendingReward(true)->GetNumberOfHardCoinsAndRemoveFromReward(), price);
  }
}

TEST_F(SeasonTest, APassIsForOneSeasonAndForTheFirstWhenNoneHadBegun) {
  // Bought before there is a season. Initialize has to carry it into the first one, and the step
  // to the next has to drop it.
  Data().m_purchased = true;
  season.Initialize();
  EXPECT_TRUE(SeasonPassManager::IsCurrentSeasonPurchased());
  // With true the season changes although its days are not over.
  season.GoToNextSeason(true);
  EXPECT_FALSE(SeasonPassManager::IsCurrentSeasonPurchased());
}

TEST_F(SeasonTest, WhoHadItsPresentsAsAPatronIsNotSoldThePassForThem) {
  season.Initialize();
  season.CompleteStage(0);
  game->imVIP = true;
  // As a patron he gets the premium present of this stage too, so the pass has nothing to add for
  // it later.
  EXPECT_TRUE(season.ClaimStage(0));
  game->imVIP = false;
  EXPECT_TRUE(SeasonPassManager::DoesPassBringMore());
  // Reaches the end of the season, so from here on it depends just on which premium presents are
  // still unclaimed.
  season.AddScore(Definition().GetTotalScore());
  EXPECT_TRUE(SeasonPassManager::DoesPassBringMore()) << "the first stage's are taken, the others' are not";
  game->imVIP = true;
  // Starts at 1, because the first stage was claimed above.
  for (int stage = 1; stage < Definition().GetStageCount(); ++stage) EXPECT_TRUE(season.ClaimStage(stage));
  game->imVIP = false;
  EXPECT_FALSE(SeasonPassManager::DoesPassBringMore());
}

// They end while the game starts, before anybody has opened the season.
TEST_F(SeasonTest, WhatAPatronHasReachedStaysHisWhenHisDaysEnd) {
  const SeasonPassDefinitionSO& first = *SeasonPassDefinitionSO::Of(SeasonPassIds::BattlePass1);
  // Written straight into the data without Initialize, because here nobody has opened the season.
  Data() = SeasonPassData(first.m_seasonPassId, first.GetStageCount(), now);
  // As many points as the stages 0 and 1 need together, so stage 2 is the first one not reached.
  Data().m_score = first.GetScoreBefore(2);
  // The order matters: with the pass nothing is handed out, and the second round can count from
  // zero. The other way round its bundle would still be waiting.
  for (bool hasPass : {true, false}) {
    Data().m_purchased = hasPass;
    game->imVIP = true;
    // His days end at this very moment. With the pass he can still claim the presents himself;
    // without it they are handed out now and marked as claimed.
    game->SetVip(now);
    EXPECT_EQ(RewardsManager::CountPendingRewards(true), hasPass ? 0 : 1);
    EXPECT_EQ(Data().IsRewardClaimed(true, 1), !hasPass);
    EXPECT_FALSE(Data().IsRewardClaimed(true, 2)) << "not reached";
  }
}

TEST_F(SeasonTest, EveryStageOfEverySeasonPaysWhatItShows) {
  season.Initialize();
  SeasonPassManager::SetCurrentSeasonAsPurchased(true);
  // One round for each season. The definition is fetched anew in each, since the step at the end
  // has changed the season.
  for (size_t i = 0; i < SeasonPassDefinitionSO::GetAll().size(); ++i) {
    const SeasonPassDefinitionSO& definition = Definition();
    for (int stage = 0; stage < definition.GetStageCount(); ++stage) {
      season.CompleteStage(stage);
      auto bundle = season.ClaimStage(stage);
      ASSERT_TRUE(bundle) << stage;
      auto& shown = definition.m_seasonPassStages[size_t(stage)];
      EXPECT_FALSE(shown.m_normalReward.empty() || shown.m_premiumReward.empty()) << stage;
      // At least one normal and one premium present, as both lists were just found not to be
      // empty.
      EXPECT_GE(bundle->GetTotalNumberOfRewards(false), 2) << stage;
      // The weapon is looked for in the last stage alone.
      if (stage < definition.GetStageCount() - 1) continue;
      auto& lines = bundle->GetAllRewards();
      EXPECT_TRUE(std::any_of(lines.begin(), lines.end(), [&](auto& line) {
        return line->kind->GetResourcesPath() == definition.seasonPassSpecialWeaponPrefabPath;
      })) << "what the whole season promises";
    }
    season.GoToNextSeason(true);
    // The pass ended with the season before, and without it the premium presents would be missing.
    SeasonPassManager::SetCurrentSeasonAsPurchased(true);
  }
}

TEST_F(SeasonTest, ASeasonsTokenIsWorthDecorationToWhoeverHasItAlready) {
  ChestReward::ChestRewardInfo recipe;
  recipe.guaranteeResources = {{2, "Season Pass 3 Token"}};
  // The player does not have this token yet, so it stays as it is.
  auto kept = SeasonPassManager::GetRewardOfSpecialTokens(recipe).guaranteeResources[0];
  EXPECT_EQ(kept.reward, "Season Pass 3 Token");
  Give(R::SEASON_PASS_3_TOKEN, 1);
  auto changed = SeasonPassManager::GetRewardOfSpecialTokens(recipe).guaranteeResources[0];
  EXPECT_EQ(changed.reward, "Decoration Token");
  // The replacement brings its own quantity: 10, and not the 2 of the recipe.
  EXPECT_EQ(changed.quantity, 10);
  recipe.guaranteeResources = {{2, "Gold Reward"}};
  EXPECT_EQ(SeasonPassManager::GetRewardOfSpecialTokens(recipe).guaranteeResources[0].reward, "Gold Reward");
  recipe.guaranteeResources = {{1, "Season Ticket"}};
  // The ticket depends on the player's XP and not on what he holds: at 0 it stays, at 5 it is
  // exchanged.
  for (int xp : {0, 5}) {
    CurrentGame::User()->OverrideXp(xp);
    EXPECT_EQ(SeasonPassManager::GetRewardOfSpecialTokens(recipe).guaranteeResources[0].reward,
              xp ? "Decoration Token" : "Season Ticket");
  }
}

TEST_F(SeasonTest, WhichWinsCountForWhichMission) {
  season.Initialize();
  using enum FighterTypes;
  // Each case is a team, a kind of match and how many wins it should count for. A campaign win
  // that is not the first counts for nothing, while a multiplayer match of two rounds counts
  // twice. SPBM_TWO wants two fighters and no third, and SPBM_SHIELD counts one bearer of a shield
  // but not two.
  const struct {
    const char* mission;
    std::vector<FighterTypes> team;
    MatchTypes type;
    bool isFirst;
    int rounds, counted;
  } CASES[] = {
      {"SPBM_ANY", {SPEAR, SPEAR, SPEAR}, MatchTypes::CAMPAIGN, true, 1, 1},
      {"SPBM_ANY", {SPEAR}, MatchTypes::CAMPAIGN, false, 1, 0},
      {"SPBM_ANY", {SPEAR}, MatchTypes::MULTIPLAYER, false, 2, 2},
      {"SPBM_TWO", {SPEAR, SPEAR}, MatchTypes::CAMPAIGN, true, 1, 1},
      {"SPBM_TWO", {SPEAR, SPEAR, SPEAR}, MatchTypes::CAMPAIGN, true, 1, 0},
      {"SPBM_SHIELD", {SWORD_SHIELD, SPEAR}, MatchTypes::CAMPAIGN, true, 1, 1},
      {"SPBM_SHIELD", {SWORD_SHIELD, SWORD_SHIELD}, MatchTypes::CAMPAIGN, true, 1, 0},
      {"SPBM_SHIELD", {SPEAR}, MatchTypes::CAMPAIGN, true, 1, 0},
  };
  for (auto& c : CASES) {
    // Opening a mission again has to start its count at zero. Otherwise the second case would
    // still show the 1 of the first.
    const SeasonPassMission& mission = Open(c.mission, 2);
    WinBattleMission::RegisterBattleWinMission(Win(c.team, c.type, c.isFirst, c.rounds));
    EXPECT_EQ(mission.GetCurrentQuantity(), c.counted) << c.mission << " with " << c.team.size();
  }
}

TEST_F(SeasonTest, OnlyTheGoldThatIsSpentAtTheForgeCountsForItsMission) {
  season.Initialize();
  const SeasonPassMission& mission = Open("SPM_FORGE_GOLD", 0);
  // Iron and gold are spent in one go: of 300 and 120 just the 120 may count.
  Forge::OnLevelsForged.Raise(1, {{R::IRON, 300}, {R::GOLD, 120}});
  EXPECT_EQ(mission.GetCurrentQuantity(), 120);
}

TEST_F(SeasonTest, ADeadEnemyCountsForTheFirstMissionOfItsKind) {
  season.Initialize();
  auto& combat = world.Create("Fight").Add<CombatManager>();
  combat.Arena.MatchSnapshot = std::make_shared<MatchSnapshot>();
  auto& dead = world.Create("Dead").Add<SpearFighter>();
  dead.Data = std::make_shared<FighterData>();
  dead.Data->type = FighterTypes::SPEAR;
  // A dead spear fighter suits both missions, and the one in the earlier place takes him.
  const SeasonPassMission &all = Open("SPM_KILL", 0, 0), &spears = Open("SPM_KILL_SPEAR", 0, 1);
  // Kills just as many as the first mission asks for. One more follows, which must not pass on to
  // the second while the first is done but not yet completed.
  for (int i = 0; i < all.GetTargetQuantity(); ++i) KillGladiatorMission::GladiatorKilled(dead);
  EXPECT_TRUE(all.IsCompleted());
  KillGladiatorMission::GladiatorKilled(dead);
  EXPECT_EQ(spears.GetCurrentQuantity(), 0) << "also while its points wait";
}

TEST_F(SeasonTest, WhatWasSeldomOpenComesSooner) {
  season.Initialize();
  // A single category, so that the missions compete by their counters alone.
  season.m_categoryWeights = {{SeasonPassMissionCategory::Combat, 1}};
  Data().m_selectedMissions.clear();
  // All have been open 20 times but one, which never was and should therefore be drawn more often.
  for (auto& mission : SeasonPassMission::GetAll()) Data().m_missionSelectionCounters[mission->m_uniqueId] = 20;
  Data().m_missionSelectionCounters["SPM_STUN"] = 0;
  SeasonPassMissionSystem system(season.m_categoryWeights);
  int stuns = 0;
  for (int i = 0; i < 1000; ++i) {
    auto draw = system.GetRandomMission(Data(), 10);
    ASSERT_EQ(draw.mission->m_category, SeasonPassMissionCategory::Combat);
    stuns += draw.mission->m_uniqueId == "SPM_STUN";
  }
  // Equal chances would give about 1000 / 9 = 111, so more than 130 shows that the counters weigh
  // in.
  EXPECT_GT(stuns, 130) << "one of nine";
}
}  // namespace
