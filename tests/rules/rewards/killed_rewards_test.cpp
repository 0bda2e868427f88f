#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "rules/rewards/rewards_fixture.h"
#include "support/killed_saves.h"

namespace {
// Every win is worth one piece of gold, which first waits and is claimed later. Whatever has been given up to a save,
// together with what waits in it, is as much as was won.
struct Balance {
  int won = 0, given = 0, waiting = 0;
};
Balance Count(const GameData& game) {
  Balance balance{game.numOfPayments, game.resources.contains("GOLD") ? game.resources.at("GOLD") : 0};
  for (auto& bundle : game.pendingRewards)
    balance.waiting += RewardsRegistry::LoadRegistry(*bundle).GetAllRewards()[0]->quantity;
  return balance;
}

void WinAndClaim() {
  World world;
  auto& saves = world.Create("Game").Add<SaveGameManager>();
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  auto pass = [&](int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(1 / 60.0);
  };
  for (int i = CurrentGame::gameData->numOfPayments;; ++i) {
    RewardsRegistry chest;
    ++CurrentGame::gameData->numOfPayments;
    RewardCollection gold;
    ValueFromText(gold, "Gold Reward 1");
    chest.RegisterReward(gold);
    chest.StoreInPendingRewards(true);
    pass(i % 3);
    auto waiting = RewardsManager::GetFirstPendingReward();
    RewardsManager::Claim(*waiting, "Test", false);
    pass(i % 4);
    while (i % 5 == 0 && saves.IsSaving()) pass(1);
  }
}

TEST(KilledRewardsTest, AGameKilledAtAnyMomentNeitherLosesNorDoublesARewards) {
  int waited = 0, given = 0;
  auto look = [&](SavedGame& found) {
    if (found.isNew) found.gameData->resources["GOLD"] = 0;
    Balance balance = Count(*found.gameData);
    EXPECT_EQ(balance.given + balance.waiting, balance.won);
    waited += balance.waiting > 0;  // killed before it was claimed
    given = balance.given;
  };
  KilledGame{"killed_rewards", WinAndClaim, look, [&] { return given > 0 && waited > 0; }}.Run();
}
}  // namespace
