#include <gtest/gtest.h>

#include "data/matches/MatchSnapshot.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"

namespace {
SerializableChainedMatch Chain(std::initializer_list<bool> checkpoints) {
  SerializableChainedMatch chain;
  for (bool c : checkpoints) chain.stages.emplace_back().isCheckpoint = c;
  chain.CountAndSetConsecutiveStages();
  return chain;
}

TEST(ChainedMatchTest, StagesUpToACheckpointAreOneRow) {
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
      EXPECT_EQ(chain.GetNextStageIndex(i, hqLevel), std::min(i + 1, 2));
    }
}

TEST(ChainedMatchTest, ASmallHeadquartersPlaysFewerCombats) {
  World world;
  SerializableChainedMatch::Stage stage;
  stage.combats.resize(2);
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
  table.matchesDifficultyByHqLevel = {{{1, -1}}, {{1, 1.2f, -1, 1.5f}}};
  Log::Capture log;
  auto& best = table.GetMatchesDifficulty(7);
  EXPECT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(best.GetPlayableMatchesCount(), 2);
  EXPECT_TRUE(best.IsMatchPlayable(3));
  EXPECT_FLOAT_EQ(best.GetMatchDifficulty(9), 1.5f);
}

TEST(ChainedMatchTest, ExtraRewardsComeOnTopOfTheMatchs) {
  World world;
  auto chain = Chain({true});
  auto match = std::make_shared<CampaignMatch>(*CampaignMatch::All().front());
  chain.configuredBaseMatches.push_back(match);
  auto gold = [&] {
    auto made = chain.GenerateMatchSnapshot(0);
    auto& all = made->fixedRewardsRegistry->saveableRewards;
    auto& line = all["ResourceReward"]["Gold Reward"];
    return line ? line->quantity : 0;
  };
  int before = gold();
  chain.stages[0].extraFixedRewards = {{ResourceTypes::GOLD, 70}};
  EXPECT_EQ(gold(), before + 70);
  Log::Capture log;
  EXPECT_FALSE(chain.GenerateMatchSnapshot(5));
}
}  // namespace
