#include <gtest/gtest.h>

#include "core/scenes/QevSceneLoader.h"
#include "engine/world/world.h"
#include "flow/SceneOperations.h"
#include "gladiators/FighterManager.h"
#include "matches/ArenaFight.h"
#include "matches/CombatManager.h"
#include "matches/definitions/CampaignMatch.h"

TEST(SceneOperationsTest, AMissionWaitsInItsArenaForTheGladiators) {
  World world;
  FighterManager::Instance();
  SceneOperations::GoToCombatScene(ArenaFight::Prepare(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, 1));
  for (int i = 0;
       i < 1200 && !(CombatManager::Instance && CombatManager::Instance->IsIn(CombatManager::Instance->idleState)); ++i)
    world.Frame(1.0 / 60);
  ASSERT_TRUE(CombatManager::Instance);
  EXPECT_TRUE(CombatManager::Instance->IsIn(CombatManager::Instance->idleState));
  EXPECT_FALSE(CombatManager::Instance->GetFighters(false).empty());
  for (int i = 0; i < 120; ++i) world.Frame(1.0 / 60);
  EXPECT_FALSE(QevSceneLoader::ScemeTransitionRunning()) << "the cover has gone";
}
