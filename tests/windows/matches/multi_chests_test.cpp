/*
 * Tests how the chests after a fight hand out keys, prizes and window updates. Begin starts a new
 * draw on the shared controller, GetNextChestReward spends a key and returns what was won, and
 * raising OnChestOpened tells the window to show it. The controller outlives a single test, so
 * each test starts a draw before relying on its state. The player's saved data comes from the
 * FinishedMatch member, which is where pending rewards and remembered picks are counted.
 */
#include "data/resources/QevResourcesManager.h"
#include "engine/base/random.h"
#include "engine/ui/surface.h"
#include "rules/rewards/RewardsManager.h"
#include "services/standins/StandIns.h"
#include "support/at_windows.h"
#include "windows/matches/finished_match.h"
#include "windows/matches/multi_chests/ChestKey.h"
#include "windows/matches/multi_chests/MultiChestsController.h"
#include "windows/matches/multi_chests/MultiChestsRewardsWindow.h"
#include "windows/matches/multi_chests/RarityCard.h"
#include "windows/rewards/RewardInfoKinds.h"

namespace {
class MultiChestsTest : public AtWindows {
 protected:
  FinishedMatch match;  // for its player
  MultiChestsController& chests = MultiChestsController::Instance();

  // Reads a reward from text such as "EquipableItems/SHIELD/Shield Rust RK1 1", a path and then a
  // number. Text that can't be read marks the test as failed but doesn't stop it.
  static RandomReward Always(const char* what) {
    RandomReward reward;
    EXPECT_TRUE(type_detail::TextForm<RandomReward>::From(reward, what));
    return reward;
  }
  // Starts a draw with three keys, 100 of "Gold Reward" as the fixed part and, if given, the
  // rewards that the match itself promises.
  void Begin(const std::vector<RandomReward>& ofTheMatch = {}) {
    RewardsRegistry fixed;
    fixed.RegisterReward(Line("Gold Reward", 100));
    chests.InitializeRandomRewards(3, {}, fixed, &ofTheMatch, 9);
  }
  static RewardCollection Line(const char* kind, int quantity) {
    RewardCollection line;
    line.rewardType = AssetRef<RewardSO>(RewardCollection::PathOfKind(kind));
    line.quantity = quantity;
    return line;
  }
  // Adds up the counts of all loot tables in the saved game, so that a test can see whether a draw
  // was remembered or given back.
  int PicksRemembered() const {
    int picks = 0;
    for (auto& [table, items] : CurrentGame::gameData->lootItemsHaveBeenChosen)
      for (auto& [item, count] : items) picks += count;
    return picks;
  }
};

TEST_F(MultiChestsTest, KeysNeverOutnumberTheClosedChests) {
  Begin();
  EXPECT_EQ(chests.AvailableKeys, 3);
  // Each turn spends three keys, is refused a fourth chest and then gets a pack of three.
  // Afterwards six keys are used and three are at hand.
  for (int pack = 0; pack < 2; ++pack) {
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(chests.GetNextChestReward());
    EXPECT_FALSE(chests.GetNextChestReward()) << "without a key";
    chests.AddKeysPack();
  }
  EXPECT_TRUE(chests.GetNextChestReward());
  EXPECT_EQ(chests.UsedKeys(), 7);
  // Seven keys used and two left make 9, the last number that Begin passes. Three more would go
  // beyond it, so they are refused as a whole and the count stays at 2.
  EXPECT_FALSE(chests.AddKeys(3));
  EXPECT_EQ(chests.AvailableKeys, 2);
  EXPECT_EQ(chests.GetKeysPrice(0), 15);
  EXPECT_EQ(chests.GetKeysPrice(7), 20) << "the last price holds";

  // A VIP starts with one key more, 3 + 1, but this counts from the next draw, hence the second
  // Begin.
  CurrentGame::gameData->SetImVIP(true);
  Begin();
  EXPECT_EQ(chests.AvailableKeys, 4);
}

TEST_F(MultiChestsTest, EveryPackOfKeysIsPaidAndTheFirstOfEachFightIsTheCheapest) {
  auto& resources = world.Create("Resources").Add<QevResourcesManager>();
  resources.Initialize(CurrentGame::gameData);
  resources.SetResource(ResourceTypes::HARD_COIN, 50);
  // The first pack of a draw costs 15, so 50 falls to 35. Begin starts the prices anew, and the
  // next pack again costs 15, which leaves 20. The second pack of that same draw then takes these
  // 20, and a third is refused.
  for (int left : {35, 20}) {
    Begin();
    ASSERT_TRUE(chests.BuyKeys());
    EXPECT_EQ(chests.AvailableKeys, 6);
    EXPECT_EQ(resources.GetResource(ResourceTypes::HARD_COIN), left);
  }
  ASSERT_TRUE(chests.BuyKeys());
  EXPECT_FALSE(chests.BuyKeys());
  EXPECT_EQ(chests.AvailableKeys, 9);
  EXPECT_EQ(resources.GetResource(ResourceTypes::HARD_COIN), 0);
}

TEST_F(MultiChestsTest, EachChestTakesItsOwnKeyThoughTheNextOneIsPressedBeforeItIsOpen) {
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  Begin();
  auto& window = QevWindow::Of<MultiChestsRewardsWindow>();
  window.Open(chests);
  auto& chest = world.Create("Chest").Add<ChestController>();
  // Both prizes are taken before either chest reports that it is open, so AvailableKeys is already
  // 1 at the first event. The window must still show 2 keys and then 1, which it couldn't do by
  // copying that number.
  auto first = *chests.GetNextChestReward(), second = *chests.GetNextChestReward();
  for (auto& [reward, left] : {std::pair{&first, 2}, {&second, 1}}) {
    chests.OnChestOpened.Raise(chest, *reward, chests.AvailableKeys);
    EXPECT_EQ(int(window.object->GetAllInChildren<ChestKey>().size()), left);
  }
}

TEST_F(MultiChestsTest, AVideoForKeysComesBackWithTheConnection) {
  StandIns outside;
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  Begin();
  QevWindow::Of<MultiChestsRewardsWindow>().Open(chests);
  // The connection is cut before the keys run out, so the video button first appears while it
  // can't be used. It has to be there but disabled, and a tap on it has to give the reason.
  outside.network.SetUp(false);
  auto& chest = world.Create("Chest").Add<ChestController>();
  while (auto reward = chests.GetNextChestReward()) chests.OnChestOpened.Raise(chest, *reward, chests.AvailableKeys);
  Wait(1);
  auto watch = ScreenReader::Find("watchVideo");
  ASSERT_TRUE(watch && !watch->enabled);
  Tap(watch->area.Middle());
  EXPECT_TRUE(ScreenReader::Find("This needs the internet"));
  outside.network.SetUp(true);
  // Nothing waits between the return of the connection and this look, so the button has to be
  // enabled by then.
  EXPECT_TRUE(ScreenReader::Find("watchVideo")->enabled);
}

TEST_F(MultiChestsTest, WhoeverBecomesAPatronInTheShopComesBackToAnotherKey) {
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  Begin();
  auto& window = QevWindow::Of<MultiChestsRewardsWindow>();
  window.Open(chests);
  // An empty window beside the chests' window plays the shop, because what matters here is the
  // return from it.
  Object& page = world.Create("shop", window.object->Parent());
  page.Add<Panel>();
  auto& shop = page.Add<QevWindow>();
  // The first visit makes the player a VIP and turns three keys into four. The second changes
  // nothing, which shows that the extra key is granted once and not on every return.
  for (bool buys : {true, false}) {
    shop.Open();
    if (buys) CurrentGame::gameData->SetImVIP(true);
    shop.Close(true);
    EXPECT_EQ(chests.AvailableKeys, 4);
    EXPECT_EQ(int(window.object->GetAllInChildren<ChestKey>().size()), 4);
  }
}

TEST_F(MultiChestsTest, WhoeverFindsSomethingWithoutRoomForItReadsThatItWaits) {
  auto& resources = world.Create("Resources").Add<QevResourcesManager>();
  resources.Initialize(CurrentGame::gameData);
  resources.ModifyMaxCapacities({{ResourceTypes::GOLD, 1000}});
  Begin();
  QevWindow::Of<MultiChestsRewardsWindow>().Open(chests);
  auto& chest = world.Create("Chest").Add<ChestController>();
  // Shows one card with this much gold and tells whether the notice is on the screen. With room
  // for 1000, 10 fits and 5000 doesn't.
  auto reads = [&](int gold) {
    chests.OnChestOpened.Raise(chest, Line("Gold Reward", gold), 1);
    Wait(0.1f);
    return bool(ScreenReader::Find("Nothing is lost"));
  };
  EXPECT_FALSE(reads(10));
  EXPECT_TRUE(reads(5000));
  EXPECT_TRUE(reads(10)) << "the other card is still in sight";
}

TEST_F(MultiChestsTest, OfTheCardsThatAreAsRareAsWhatWasFoundTheFirstIsTicked) {
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  Begin({Always("EquipableItems/DUAL/DualSword Rust RK1 1"), Always("EquipableItems/SHIELD/Shield Rust RK1 1")});
  auto& window = QevWindow::Of<MultiChestsRewardsWindow>();
  window.Open(chests);
  // Promised rewards come first and in their order, so index 1 is the shield.
  const RewardCollection shield = chests.GetRewards()[1]->reward;
  chests.OnChestOpened.Raise(world.Create("Chest").Add<ChestController>(), shield, 2);
  auto* found = window.object->GetInChildren<EquipableItemRewardInfo>();
  EXPECT_EQ(found->object->Find("rank")->Get<Chip>()->text, "1");
  auto cards = window.object->GetAllInChildren<RarityCard>();
  // Leaves the cards of the shield's rarity. At least two are needed, or ticking the first would
  // look the same as ticking them all.
  std::erase_if(cards, [&](RarityCard* card) { return card->Rarity() != shield.rarity; });
  ASSERT_GE(cards.size(), 2u);
  for (RarityCard* card : cards) EXPECT_EQ(card->IsConsumed(), card == cards.front());
}

TEST_F(MultiChestsTest, WhatTheMatchPromisesComesFirstAndEachOfItOnce) {
  Begin({Always("EquipableItems/SCRAP/ForgeWildCard 2"), Always("EquipableItems/SHIELD/Shield Rust RK1 1")});
  // The number at the end of the text is not part of the path. The 2 of the first reward must not
  // take up two chests either, so the second chest already holds the shield.
  for (const char* promised : {"EquipableItems/SCRAP/ForgeWildCard", "EquipableItems/SHIELD/Shield Rust RK1"})
    EXPECT_EQ(RewardSO::Of(*chests.GetNextChestReward())->GetResourcesPath(), promised);
}

TEST_F(MultiChestsTest, KeysThatCameLaterAreKeptSafeAsWell) {
  Begin();
  // Counts the pieces in the first pending reward by adding up the quantities of its lines.
  auto waiting = [] {
    int things = 0;
    auto waits = RewardsManager::GetFirstPendingReward();
    for (auto& line : waits->GetAllRewards()) things += line->quantity;
    return things;
  };
  while (chests.AvailableKeys > 0) chests.GetNextChestReward();
  int before = waiting();
  // With every key spent, a new pack must add at least one piece per key to the saved reward
  // before any further chest is opened. A line may hold several pieces, hence "at least".
  chests.AddKeysPack();
  EXPECT_GE(waiting(), before + chests.initialKeys);
}

TEST_F(MultiChestsTest, WhoeverNeverOpensTheChestsIsNoLuckier) {
  Random::General().Seed(1);
  int kept = 0, found = 0;
  auto holdRareThings = [] { return RewardsManager::GetFirstPendingReward()->GetBestRarity() >= Rarity::R3; };
  // Each fight is looked at twice: before any chest is opened and after the last key is spent.
  // Pending rewards are cleared in between fights, since holdRareThings looks at the first one. If
  // 60 fights end with something rare, fewer than 120 may have held it unopened.
  for (int fight = 0; fight < 300; ++fight) {
    chests.InitializeRandomRewards(30, {}, {}, nullptr, 9);
    kept += holdRareThings();
    while (chests.AvailableKeys > 0) chests.GetNextChestReward();
    found += holdRareThings();
    CurrentGame::gameData->pendingRewards.clear();
  }
  EXPECT_LT(kept, 2 * found);
}

TEST_F(MultiChestsTest, EverythingWonWaitsInTheSavedGameUntilItIsGivenOnce) {
  int before = PicksRemembered();
  Begin();
  for (int opened = 0; opened < 3; ++opened) {
    ASSERT_EQ(RewardsManager::CountPendingRewards(), 1);
    int things = 0;
    auto waits = RewardsManager::GetFirstPendingReward();
    // A gold line counts as one thing if it holds at least the fixed 100, and as nothing
    // otherwise. Any other line counts as one.
    for (auto& line : waits->GetAllRewards()) things += line->kind->name == "Gold Reward" ? line->quantity >= 100 : 1;
    EXPECT_GE(things, 2) << "fixed rewards, and something for each key, after " << opened;
    EXPECT_TRUE(chests.GetNextChestReward());
  }
  int drawnForNine = PicksRemembered();
  int claims = 0;
  chests.OnChestsClaimed.Add(&chests, [&](const SaveableRegistry& won) { claims += won.HasRewards(); });
  // Claiming twice must reach the listener once. It also releases the picks of chests that stayed
  // closed, so the remembered count falls, though not below what it was before the draw.
  chests.TryToClaimRewards();
  chests.TryToClaimRewards();
  EXPECT_EQ(claims, 1);
  for (auto& waits : CurrentGame::gameData->pendingRewards) EXPECT_TRUE(waits->HasRewards());
  EXPECT_LT(PicksRemembered(), drawnForNine) << "what stayed hidden can be drawn again";
  EXPECT_GE(PicksRemembered(), before);
}
}  // namespace
