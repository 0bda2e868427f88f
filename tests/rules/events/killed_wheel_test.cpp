/*
 * Checks that killing the game neither loses nor doubles the tickets and coins of the wheel.
 * PlayWheel plays game after game, and look examines the saves that are found: tickets must go
 * down by whole prices, and won coins must lie in the open game's bag or in a pending bundle. The
 * run has seen enough once it has met both a game left open and a bag taken home.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/world/world.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/carnival/SpinController.h"
#include "rules/rewards/RewardSO.h"
#include "support/killed_saves.h"

namespace {
constexpr int TICKETS_AT_FIRST = 30'000, GAME_PRICE = 3;
const char* const TICKET = "WEEKEND_SPECIAL_TICKET";

// A wheel whose every live slice gives one hard coin: three rounds, so that a bag taken home whole holds three.
std::shared_ptr<SerializableCarnival> CoinCarnival() {
  // Static because the carnival keeps only a pointer to it; the first call fills it and later ones
  // use it again.
  static SpinConfigurator wheel;
  if (wheel.rounds.empty()) {
    SpinPrize dead{.isDead = true, .visualWeight = 1, .realWeight = 1};
    SpinPrize coin{.itemOrLootTable = "LootTables/Fixed/Hard Coins 1", .visualWeight = 2, .realWeight = 2};
    // The third round has no dead slice, so whoever reaches it wins and can bring home three
    // coins.
    wheel.rounds = {{false, {dead, coin}}, {false, {coin, dead}}, {true, {coin}}};
    wheel.deadReductionChancesByRetry = Curve::Through({{0, 1}});
  }
  auto carnival = std::make_shared<SerializableCarnival>();
  carnival->id = "Coins";
  carnival->m_carnivalSpinCost = {ResourceTypes::WEEKEND_SPECIAL_TICKET, GAME_PRICE};
  carnival->SpinConfiguratorSO = &wheel;
  return carnival;
}

// Game after game: to the end, into a skull, or left after the first round.
void PlayWheel() {
  World world;
  CurrentGame::serverClock = [] { return DateTime(2026, 5, 2); };
  CurrentGame::hasServerTime = [] { return true; };
  world.Create("Game").Add<SaveGameManager>();
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  auto event = std::make_shared<SerializableLiveEvent>();
  event->m_carnival = CoinCarnival();
  event->SetDates(DateTime(2026, 5, 1), DateTime(2026, 5, 1), DateTime(2026, 6, 1));
  world.Create("Events").Add<LiveEventManager>().currentEvent = event;
  SpinController wheel;
  wheel.Init();
  for (int i = 0;; ++i) {
    auto pass = [&](int frames) {
      for (int f = 0; f < frames; ++f) world.Frame(1 / 60.0);
    };
    if (!wheel.HasGame() && !wheel.StartGame()) return;
    pass(i % 3);
    // A game found in the save may have been killed just after a win, and then it must move to the
    // next round before it can spin.
    if (wheel.IsRoundWon()) wheel.NextRound();
    wheel.Spin();
    pass(i % 4);
    if (wheel.IsDead()) wheel.GoBackSpin();
    if (wheel.IsRoundWon()) wheel.NextRound();
    if (wheel.IsFinalRound() || i % 5 == 0) wheel.TakeBag();
    pass(i % 2);
  }
}

int CoinsInBag(const SaveableRegistry& bundle) {
  return RewardsRegistry::LoadRegistry(bundle).GetNumberOfHardCoinsAndRemoveFromReward();
}

TEST(KilledWheelTest, AGameKilledAtAnyMomentKeepsEveryCoinInOnePlace) {
  int left = 0, taken = 0, tickets = TICKETS_AT_FIRST;
  Assets::LoadAll<RewardSO>("Rewards");  // once for all starts
  auto look = [&](SavedGame& found) {
    GameData& game = *found.gameData;
    if (found.isNew) game.resources[TICKET] = TICKETS_AT_FIRST;
    // Here tickets still holds the number from the save before, so a ticket that came back would
    // show.
    EXPECT_LE(game.resources[TICKET], tickets);
    EXPECT_EQ((TICKETS_AT_FIRST - game.resources[TICKET]) % GAME_PRICE, 0) << "a game is paid for whole";
    tickets = game.resources[TICKET];
    if (game.spinGame) {
      ++left;
      const SpinGameData& wheel = *game.spinGame;
      // An empty wheel before round 3 stands for a round that is won but not yet left: actualRound
      // 1 with an empty wheel asks for 2 prizes, with a full one for 1.
      int rounds = wheel.actualRound + (wheel.wheel.empty() && wheel.actualRound < 3 ? 1 : 0);
      EXPECT_EQ(int(wheel.bag.size()), rounds) << "one prize for each round that was won";
      for (const SaveableRegistry& won : wheel.bag) EXPECT_EQ(CoinsInBag(won), 1);
    }
    for (auto& bundle : game.pendingRewards) {
      int coins = CoinsInBag(*bundle);
      EXPECT_TRUE(coins >= 1 && coins <= 3) << coins;
      ++taken;
    }
    // At 29,994 tickets two games have been paid for, so at most two bags may be waiting.
    EXPECT_LE(int(game.pendingRewards.size()), (TICKETS_AT_FIRST - tickets) / GAME_PRICE) << "no bag comes home twice";
  };
  KilledGame{"killed_wheel", PlayWheel, look, [&] { return left > 0 && taken > 0; }}.Run();
}
}  // namespace
