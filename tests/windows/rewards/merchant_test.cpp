/*
 * Tests the merchant's chests, the windows that open them and the daily calendar on a player with
 * 100 hard coins and 4 tokens. Buy takes the price and puts the contents among the pending rewards
 * at once; the windows then reveal and hand them over, so the pending count tells whether
 * something was lost, kept or given. Waiting times are passed by moving DeviceClock. The fixed
 * seed makes the random contents repeat from run to run.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/GameVars.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/ui/check.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/RewardsManager.h"
#include "support/at_windows.h"
#include "windows/rewards/ApplyRewardsErrorsWindow.h"
#include "windows/rewards/PendingRewardsWindow.h"
#include "windows/rewards/daily/DailyRewardWindow.h"
#include "windows/rewards/merchant/MerchantRewardPreviewWindow.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"
#include "windows/rewards/merchant/MerchantWindow.h"

namespace {
// Somebody with tokens and coins, at noon.
class MerchantTest : public AtWindows {
 protected:
  MerchantTest() {
    CurrentGame::gameData = game;
    game->InitArmory(50, true);
    game->InitInventoryConsumable(50, true);
    resources.Initialize(game);
    resources.SetResource(ResourceTypes::HARD_COIN, 100);
    resources.SetResource(ResourceTypes::TOKEN_CHALLENGE_WOOD, 4);
    Random::General().Seed(3);
  }
  ~MerchantTest() override { CurrentGame::gameData = nullptr; }
  // Returns the first chest of this kind by reference into the list of GetAll, and throws if there
  // is none.
  const MerchantRewardGenerator& Chest(KindOfChest kind) {
    for (auto& chest : MerchantRewardGenerator::GetAll())
      if (chest.kindOfChest == kind) return chest;
    throw std::runtime_error("no such chest");
  }
  int Waiting() { return RewardsManager::CountPendingRewards(); }
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
};

TEST_F(MerchantTest, AChestIsPaidAndThenOneHasToWait) {
  auto& chest = Chest(KindOfChest::CHALLENGE);
  auto bought = chest.Buy();
  ASSERT_TRUE(bought);
  EXPECT_EQ(resources.GetResource(ResourceTypes::TOKEN_CHALLENGE_WOOD), 0);
  EXPECT_EQ(Waiting(), 1) << "killed now, it would still be there";
  EXPECT_GE(bought->GetTotalNumberOfRewards(false), 3);
  // The price is at hand again, so the refusal that follows can only come from the waiting time.
  resources.SetResource(ResourceTypes::TOKEN_CHALLENGE_WOOD, 4);
  EXPECT_FALSE(chest.Buy()) << "there is no other yet";
  EXPECT_NEAR(chest.GetSecondsToWait(), 3600, 1);
  DeviceClock::Advance(TimeSpan::Hours(1));
  EXPECT_TRUE(chest.Buy());
  EXPECT_FALSE(chest.Buy());
  // Now it is the other way round: the hour is over, but the second chest took the tokens.
  DeviceClock::Advance(TimeSpan::Hours(1));
  EXPECT_FALSE(chest.Buy()) << "no tokens";
  EXPECT_EQ(Waiting(), 2);
}

// Tokens that are missing can be bought.
TEST_F(MerchantTest, NobodyGetsAChestForHalfItsPriceThroughTokens) {
  constexpr int LEVELS = 11;
  for (auto& sold : MerchantRewardGenerator::GetAll())
    for (auto& won : MerchantRewardGenerator::GetAll()) {
      // Pairs a chest sold for hard coins with one of the same quality that costs something else.
      // All other combinations skip the loop below.
      bool isPair = sold.kindOfChest == KindOfChest::HARDCOINS && won.kindOfChest != KindOfChest::HARDCOINS &&
                    sold.chestQuality == won.chestQuality;
      for (int level = 0; isPair && level < LEVELS; ++level) {
        int tokens = int(won.chestInfoScriptable->GetMerchantInfo(level, won.chestQuality)->cost);
        int price = int(sold.chestInfoScriptable->GetMerchantInfo(level, sold.chestQuality)->cost);
        // Buying the tokens with hard coins must cost more than half of the direct price. If the
        // chest costs 100, tokens worth 51 coins pass, while 50 fail because 2 * 50 is not above
        // 100.
        EXPECT_GT(2 * resources.ConvertToHardCoin(won.GetChestCost().front().type, tokens), price)
            << won.chestName << " at level " << level;
      }
    }
}

// His window shows a sword for it.
TEST_F(MerchantTest, WhatAChestGuaranteesAsEquipmentIsNeverAPotion) {
  Log::Silence silence;  // of levels that have nothing so rare
  for (auto& chest : MerchantRewardGenerator::GetAll())
    for (int level : {0, 2, 4, 9})
      for (auto& entry :
           chest.chestInfoScriptable->GetMerchantInfo(level, chest.chestQuality)->chestContent.guaranteeEquipable)
        for (int draw = 0; draw < 30; ++draw) {
          RewardsRegistry drawn;
          int lootLevel = level * MerchantRewardGenerator::CHEST_LEVEL_DENOMINATOR;
          ChestRewardGenerator::RegisterLootRewards(entry.itemOrPath, 1, lootLevel, entry.rarity, drawn, true);
          ASSERT_EQ(drawn.GetRegisteredRewardIfExist<EquipableReward>().size(), 1u)
              << chest.chestName << " at level " << level;
        }
}

TEST_F(MerchantTest, WhoeverDoesNotWaitForAChestPaysWhatChestsCost) {
  auto& chest = Chest(KindOfChest::CHALLENGE);
  ASSERT_TRUE(chest.Buy());
  QevWindow::Of<MerchantWindow>().Open();
  Wait(2.5f);  // its countdown runs
  Press("buyHardButton");
  // Skipping the wait has a tariff of its own. The next check makes sure that it is cheaper than
  // the general price for the same 3600 seconds, otherwise this one couldn't tell the two apart.
  EXPECT_EQ(resources.GetResource(ResourceTypes::HARD_COIN), 100 - resources.ConvertToHardCoinForChests(3600));
  EXPECT_LT(resources.ConvertToHardCoinForChests(3600), resources.ConvertToHardCoin(3600.0f));
  EXPECT_EQ(chest.GetSecondsToWait(), 0);
}

TEST_F(MerchantTest, ACountdownHasRoomInAllLanguages) {
  // The purchase starts the countdown, without which there would be no text to measure.
  ASSERT_TRUE(Chest(KindOfChest::CHALLENGE).Buy());
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    QevWindow::Of<MerchantWindow>().Open();
    Wait(0.5f);
    // Each fault is reported with its language and the loop goes on, so one run names them all.
    for (Canvas* canvas : Ui::Get().Canvases())
      for (const std::string& fault : CheckLayout(*canvas)) ADD_FAILURE() << language << ": " << fault;
    QevWindow::CloseAll();
  }
}

TEST_F(MerchantTest, ABoughtChestIsOpenedCardByCard) {
  auto& window = QevWindow::Of<MerchantRewardsWindow>();
  auto bought = Chest(KindOfChest::HARDCOINS).Buy();
  ASSERT_TRUE(bought);
  int cards = bought->GetTotalNumberOfRewards(true);
  // The cards are opened on a wide screen and the width changes later, to see whether their row is
  // centred again.
  Ui::Get().SetScreen(1680, 720);
  window.Open(bought, bought->chestPath);
  Wait(1.5f);
  Tap({640, 300});
  Wait(3);
  // The tap above opens the chest, and from here each tap turns one card. The claim button is
  // looked for before every tap, so it must stay hidden until the last card is open.
  for (int i = 0; i < cards; ++i) {
    EXPECT_FALSE(ScreenReader::Find("claimBtn")) << i;
    Tap({640, 300});
    Wait(4);
  }
  EXPECT_EQ(Waiting(), 1);
  Ui::Get().SetScreen(1280, 720);
  Wait(0.1f);
  auto row = window.object->Find("cards")->Get<Rect>()->Children();
  // The middle between the left edge of the first card and the right edge of the last has to be
  // half of 1280. A row from 340 to 940, for instance, gives 640.
  EXPECT_NEAR((row.front()->OnCanvas().x + row.back()->OnCanvas().Right()) / 2, 640, 1);
  Press("claimBtn");
  EXPECT_FALSE(window.IsOpened());
  EXPECT_EQ(Waiting(), 0);
  EXPECT_GT(game->armory.GetAllItems().size() + game->inventoryConsumable.GetAllItems().size(), 0u);
}

TEST_F(MerchantTest, WhoeverIsInAHurryTapsThroughAChest) {
  auto bought = Chest(KindOfChest::HARDCOINS).Buy();
  auto& window = QevWindow::Of<MerchantRewardsWindow>();
  window.Open(bought, "");
  Wait(0.5f);
  // Taps without any pause between them. The limit of 60 lets a chest that never finishes fail at
  // the button below instead of hanging the test.
  for (int i = 0; i < 60 && !ScreenReader::Find("claimBtn"); ++i) Tap({640, 300});
  Press("claimBtn");
  EXPECT_FALSE(window.IsOpened());
  EXPECT_EQ(Waiting(), 0);
}

TEST_F(MerchantTest, WhatIsTakenAwayFromThePlayerBeforeHeSeesItAllIsNotInTheNextChest) {
  auto& window = QevWindow::Of<MerchantRewardsWindow>();
  window.Open(Chest(KindOfChest::HARDCOINS).Buy(), "");
  Wait(0.5f);
  // Taps until the chest no longer asks to be opened, then closes everything before anything is
  // claimed.
  for (int i = 0; i < 60 && ScreenReader::Find("areaToClickAndOpenChest"); ++i) Tap({640, 300});
  ASSERT_FALSE(ScreenReader::Find("areaToClickAndOpenChest"));
  QevWindow::CloseAll();
  // The same window object is used again, so cards or a claim button left from the first chest
  // would show up here. Both chests stay pending, the interrupted one included.
  window.Open(Chest(KindOfChest::CHALLENGE).Buy(), "");
  Wait(2);
  EXPECT_FALSE(ScreenReader::Find("claimBtn"));
  EXPECT_EQ(Waiting(), 2);
}

TEST_F(MerchantTest, WhoeverLooksAtOtherChestsWithOneBeforeHimGetsItAllTheSame) {
  auto bought = [&] { return Chest(KindOfChest::HARDCOINS).Buy(); };
  auto& shop = QevWindow::Of<MerchantWindow>();
  auto& other = QevWindow::Of<MerchantRewardPreviewWindow>();
  // Runs the same interruption over both windows that can hand out a chest. The shop and the
  // preview cover it and close in reverse order, after which it has to reach its claim button
  // without a tap on the chest.
  for (bool isPresent : {false, true}) {
    SCOPED_TRACE(isPresent);
    if (isPresent)
      QevWindow::Of<PendingRewardsWindow>().Open(bought());
    else
      QevWindow::Of<MerchantRewardsWindow>().Open(bought(), "");
    Wait(0.5f);
    shop.Open();
    other.Open(Chest(KindOfChest::CHALLENGE));
    Wait(0.5f);
    other.Close(false);
    shop.Close(false);
    Wait(3);
    Press("claimBtn");
    EXPECT_EQ(Waiting(), 0);
  }
}

TEST_F(MerchantTest, AChestThatIsNoLongerFreeSaysItsPriceFirst) {
  constexpr int ENOUGH = 10000;
  // With plenty of coins, a purchase that doesn't happen can't be put down to an empty purse.
  resources.SetResource(ResourceTypes::HARD_COIN, ENOUGH);
  CurrentGame::gameVars = std::make_shared<GameVars>();
  CurrentGame::gameVars->freeChestForGlobalLaunchPromotion = true;
  const auto& chests = MerchantRewardGenerator::GetAll();
  auto free = std::ranges::find_if(chests, &MerchantRewardGenerator::IsOfferAvailable);
  ASSERT_NE(free, chests.end());
  QevWindow::Of<MerchantRewardPreviewWindow>().Open(*free);
  // The promotion ends while the window still offers the chest for nothing.
  CurrentGame::gameVars = nullptr;
  Wait(0.5f);
  // The first press must buy nothing, because the player has not yet seen a price. The second one
  // buys and pays.
  Press("buyButton");
  EXPECT_EQ(Waiting(), 0);
  EXPECT_EQ(resources.GetResource(ResourceTypes::HARD_COIN), ENOUGH);
  Press("buyButton");
  EXPECT_EQ(Waiting(), 1);
  EXPECT_LT(resources.GetResource(ResourceTypes::HARD_COIN), ENOUGH);
}

TEST_F(MerchantTest, AStoreThatCanNotBeBuiltYetIsNamedWithWhatItTakes) {
  resources.ModifyMaxCapacities({{ResourceTypes::GOLD, 1}});
  RewardsRegistry gold;
  RewardCollection line;
  line.rewardType = AssetRef<RewardSO>(RewardCollection::PathOfKind("Gold Reward"));
  line.quantity = 5000;
  gold.RegisterReward(line);
  auto& question = QevWindow::Of<ApplyRewardsErrorsWindow>();
  auto headquarters = std::make_shared<BuildingData>();
  headquarters->originalPrefab = "Headquarters";
  game->buildings["1"] = headquarters;
  // The game holds this same building object, so changing its level here is enough. At level 1 the
  // window must also name the headquarters level that is needed; at level 2 the Treasury alone
  // remains.
  for (int hq : {1, 2}) {
    headquarters->level = hq;
    question.Open(gold, nullptr);
    Wait(0.5f);
    EXPECT_TRUE(ScreenReader::Find("Treasury"));
    EXPECT_EQ(bool(ScreenReader::Find("Headquarters level 2")), hq < 2);
    question.Close(false);
  }
}

TEST_F(MerchantTest, WhoeverTurnsAwayFromTheQuestionAboutRoomIsAskedAgain) {
  // Room for a single piece of gold makes the claim stop at the question about space.
  resources.ModifyMaxCapacities({{ResourceTypes::GOLD, 1}});
  auto bought = Chest(KindOfChest::HARDCOINS).Buy();
  QevWindow::Of<MerchantRewardsWindow>().Open(bought, "");
  Wait(0.5f);
  for (int i = 0; i < 60 && !ScreenReader::Find("claimBtn"); ++i) Tap({640, 300});
  auto& question = QevWindow::Of<ApplyRewardsErrorsWindow>();
  // Leaving the question with Back must neither give nor lose the chest: the claim button has to
  // work a second time and ask again, and the reward is still pending at the end.
  for (int time = 0; time < 2; ++time) {
    Press("claimBtn");
    EXPECT_TRUE(question.IsOpened()) << time;
    Wait(0.5f);
    Input::Get().KeyDown(Key::Back);
    Input::Get().KeyUp(Key::Back);
    Wait(1);
    EXPECT_FALSE(question.IsOpened()) << time;
  }
  EXPECT_EQ(Waiting(), 1);
}

TEST_F(MerchantTest, TheCalendarGivesOneRewardADayAndMoreInARow) {
  // Takes today's reward and tries at once to take it again. Returns its hard coins, or -1 if
  // there was no reward, so a missing one can be told from one without coins.
  auto collect = [] {
    auto today = DailyRewardManager::GetTodayIndex();
    auto rewards = DailyRewardManager::CollectReward(today.index);
    EXPECT_FALSE(DailyRewardManager::CollectReward(today.index)) << "twice on one day";
    if (!rewards) return -1;
    auto coins = rewards->GetNumberOfHardCoinsAndRemoveFromReward();
    return coins;
  };
  std::vector<int> coins;
  // The streak grows by one each day and stops at 5. Each day of it beyond the first is worth 3
  // coins, so day 4 has a streak of 5 and brings 12, and day 5 brings 12 as well.
  for (int day = 0; day < 6; ++day) {
    EXPECT_EQ(DailyRewardManager::GetTodayIndex().index, day);
    EXPECT_EQ(DailyRewardManager::GetDaysStreak(true).days, std::min(day + 1, 5));
    EXPECT_EQ(DailyRewardManager::GetDaysStreak(true).days, std::min(day + 1, 5)) << "looking changes nothing";
    coins.push_back(collect());
    DeviceClock::Advance(TimeSpan::Days(1));
  }
  EXPECT_EQ(coins, (std::vector{0, 3, 6, 9, 12, 12}));
  // The loop has already moved on to the next day, so one more day leaves a gap. The streak falls
  // back to 1 and the coins to 0.
  DeviceClock::Advance(TimeSpan::Days(1));
  EXPECT_EQ(DailyRewardManager::GetDaysStreak(true).days, 1) << "a day was missed";
  EXPECT_EQ(collect(), 0);
  // The missed day costs the streak but no reward. Six were taken in the loop and one after the
  // gap, so counting goes on from 7 until the calendar is empty.
  for (int day = 7; day < DailyRewardManager::GetCurrentDailyRewardSo().GetNumberOfRewards(); ++day) {
    DeviceClock::Advance(TimeSpan::Days(1));
    EXPECT_GE(collect(), 0);
  }
  DeviceClock::Advance(TimeSpan::Days(1));
  EXPECT_FALSE(DailyRewardManager::ThereIsNewReward());
}

TEST_F(MerchantTest, ADayIsTakenFromTheCalendar) {
  QevWindow::Of<DailyRewardWindow>().Open();
  Wait(0.5f);
  Press("m_consumeButton");
  // Taking the day opens the window of pending rewards but gives nothing out yet, so one is
  // waiting. The index of 0 records that the first day is used.
  EXPECT_TRUE(QevWindow::Of<PendingRewardsWindow>().IsOpened());
  EXPECT_EQ(Waiting(), 1);
  EXPECT_EQ(game->lastDailyCollectIndex, 0);
}
}  // namespace
