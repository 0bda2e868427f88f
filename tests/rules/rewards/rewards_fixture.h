/*
 * Sets up a player, his resources and a captured log for the tests of rewards. The code under test
 * finds the player through the global CurrentGame::gameData, which the constructor sets and the
 * destructor clears.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/rewards/RewardsManager.h"

// A new player with room for 5 items of each kind and 1500 of each material.
class RewardsFixture : public testing::Test {
 protected:
  RewardsFixture() {
    // Some tests compare names in English, such as "Wooden Sword".
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    CurrentGame::gameData = game;
    game->InitArmory(5, true);
    game->InitInventoryConsumable(5, true);
    resources.Initialize(game);
    ResourcesManager::Amounts capacities;
    for (const char* material : {"GOLD", "WOOD", "STONE", "IRON"}) capacities[material] = 1500;
    resources.OverwriteCapacities(std::make_shared<ResourcesManager::Amounts>(capacities));
    // A fixed seed makes the draws from the general generator the same in each run.
    Random::General().Seed(7);
  }
  ~RewardsFixture() override { CurrentGame::gameData = nullptr; }
  // "Gold Reward 160; Statues/Fighter_Statue_Wood 1"
  static RewardsRegistry Bundle(const std::string& lines) {
    // Text that cannot be read fails the test but does not stop it.
    FixedRewardArray rewards;
    EXPECT_TRUE(ValueFromText(rewards, lines)) << lines;
    RewardsRegistry made;
    made.RegisterFixedRewardsHelper(rewards.array);
    return made;
  }
  // Asking for a resource that is not there adds it with 0.
  int Held(const char* resource) { return game->resources[resource]; }
  size_t Armoury() { return game->armory.GetAllItems(true).size(); }

  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  // Refers into world, which therefore has to be declared before it.
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
  Log::Capture log;
};
