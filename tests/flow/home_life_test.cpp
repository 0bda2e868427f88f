/*
 * Gives one of two new gladiators 300 points of experience and lets RaiseLevels turn them into
 * levels. All his levels come in one call, the other gets none, and a second call returns false
 * because nothing is left to raise.
 */
#include <gtest/gtest.h>

#include "data/player/GameData.h"
#include "engine/world/world.h"
#include "flow/HomeLife.h"
#include "gladiators/FighterManager.h"

TEST(HomeLifeTest, ExperienceBecomesLevelsOnceAndOnlyWhereItSuffices) {
  World world;
  FighterManager& gladiators = FighterManager::Instance();
  GameData game;
  while (game.fighters.size() < 2)
    game.AddFighter(gladiators.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 100}, nullptr, false));
  FighterData &wise = *game.fighters[0], &young = *game.fighters[1];
  wise.lvlData = young.lvlData = {};
  wise.totalExperience = 300;
  EXPECT_TRUE(HomeLife::RaiseLevels(game));
  EXPECT_GT(wise.lvlData.metaLvl, 1) << "several at once";
  EXPECT_EQ(young.lvlData.metaLvl, 0);
  EXPECT_FALSE(HomeLife::RaiseLevels(game));
}
