/*
 * Checks how stages of a chained match are grouped by checkpoints, which of them a headquarters of
 * a given level may play, and what winning their rounds pays. Chain builds the stages and has them
 * counted, which must happen before a test asks for places or the next stage. The later tests ask
 * the difficulty tables directly and follow one stage from its configuration to its rewards.
 */
#include <gtest/gtest.h>

#include "data/matches/MatchSnapshot.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/events/LiveMatchesFixedConfigurator.h"
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
SerializableChainedMatch Chain(std::initializer_list<bool> checkpoints) {
  SerializableChainedMatch chain;
  for (bool c : checkpoints) chain.stages.emplace_back().isCheckpoint = c;
  chain.CountAndSetConsecutiveStages();
  return chain;
}

TEST(ChainedMatchTest, StagesUpToACheckpointAreOneRow) {
  // The first three stages end at a checkpoint and form a row of 3. The next is a checkpoint by
  // itself, and the last has none after it, so both are rows of 1. A checkpoint has place 0 even
  // at the end of a longer row.
  auto chain = Chain({false, false, true, true, false});
  std::vector<int> places, rows;
  for (auto& s : chain.stages) {
    places.push_back(s.indexInSequence);
    rows.push_back(s.consecutiveStages);
  }
  EXPECT_EQ(places, (std::vector{0, 1, 0, 0, 0}));
  EXPECT_EQ(rows, (std::vector{3, 3, 3, 1, 1}));
}

TEST(ChainedMatchTest, ASmallHeadquartersSkipsWhatItMayNotPlay) {
  World world;
  auto chain = Chain({false, false, true, true});
  // Without a good headquarters, only the first of three matches in a row is open.
  EXPECT_EQ(chain.GetNextStageIndex(0, 0), 3);
  EXPECT_EQ(chain.GetNextStageIndex(0, 19), 1);
  EXPECT_FALSE(chain.ThereIsAnotherStage(3, 19));
}

TEST(ChainedMatchTest, CheckpointsAloneAreOpenToEverybody) {
  World world;
  auto chain = Chain({true, true, true});
  for (int hqLevel : {0, 5, 19})
    for (int i = 0; i < 3; ++i) {
      EXPECT_TRUE(chain.stages[i].StageCanBePlayed(hqLevel));
      // After the last stage the index stays where it is: for i = 2 the answer is 2, not 3.
      EXPECT_EQ(chain.GetNextStageIndex(i, hqLevel), std::min(i + 1, 2));
    }
}

TEST(ChainedMatchTest, ASmallHeadquartersPlaysFewerCombats) {
  World world;
  SerializableChainedMatch::Stage stage;
  stage.combats.resize(2);
  // The level limits the rounds only when the first argument is true: two combats then shrink to
  // one at level 0.
  EXPECT_EQ(stage.GetRoundsCount(false, 0), 2);
  EXPECT_EQ(stage.GetRoundsCount(true, 0), 1);
  EXPECT_EQ(stage.GetRoundsCount(true, 19), 2);
  auto& tables = ConsecutiveMatchesTables::Instance();
  EXPECT_FALSE(tables.IsMatchPlayable(2, 0, 1));
  EXPECT_EQ(tables.GetMatchDifficultyModifier(2, 0, 1), 1);
  EXPECT_EQ(tables.GetPlayableMatchesCount(1, 0), 1);
}

TEST(ChainedMatchTest, TablesAnswerBeyondTheirEnds) {
  ConsecutiveMatchesDifficultyTable table;
  // The second row has two matches before its -1, hence the count of 2, though the match at index
  // 3 is still playable. Level 7 is past the end and gets this last row with one line in the log,
  // and match 9 gets the last value, 1.5.
  table.matchesDifficultyByHqLevel = {{{1, -1}}, {{1, 1.2f, -1, 1.5f}}};
  Log::Capture log;
  auto& best = table.GetMatchesDifficulty(7);
  EXPECT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(best.GetPlayableMatchesCount(), 2);
  EXPECT_TRUE(best.IsMatchPlayable(3));
  EXPECT_FLOAT_EQ(best.GetMatchDifficulty(9), 1.5f);
}

TEST(ChainedMatchTest, ExtraRewardsComeWithEveryRoundForWhoWinsThemAll) {
  World world;
  auto chain = Chain({true});
  auto& stage = chain.stages[0];
  stage.matchMode = MatchMode::ROUNDS;
  stage.scene = "Battle_Arena_1";
  stage.combats.resize(2);
  // Configures the chain again at each call, so that rewards added to the stage in between have an
  // effect. The snapshot has two rounds, of which the given number is won.
  auto gold = [&](int roundsWon) {
    EXPECT_TRUE(LiveMatchesFixedConfigurator::Get().ConfigureEvent(chain, {}, 19));
    auto made = chain.GenerateMatchSnapshot(0);
    made->maxRounds = 2;
    auto& match = *chain.configuredBaseMatches[0];
    MatchsFactory::SetRewardsOfRounds(*made, *match.GetCombatModeSO<RoundsCombatMode>(), roundsWon);
    auto& line = made->fixedRewardsRegistry->saveableRewards["ResourceReward"]["Gold Reward"];
    return line ? line->quantity : 0;
  };
  int one = gold(1), both = gold(2);
  // The extra 70 count for each of the two rounds, 140 in all, but are paid only when both are
  // won. One win pays what it did before.
  stage.extraFixedRewards = {{ResourceTypes::GOLD, 70}};
  EXPECT_EQ(gold(1), one);
  EXPECT_EQ(gold(2), both + 140);
  Log::Capture log;
  EXPECT_FALSE(chain.GenerateMatchSnapshot(5));
}
}  // namespace
