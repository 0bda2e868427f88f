#include <gtest/gtest.h>

#include <filesystem>

#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/gladiators/classes/UnlockGroup.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/server/Receipts.h"
#include "services/Backend.h"
#include "services/standins/StoreBook.h"
#include "support/running_game.h"

namespace {
namespace fs = std::filesystem;
using Outcome = ShopResult::Outcome;

class PurchasesTest : public RunningGame {
 protected:
  PurchasesTest() { fs::remove_all(folder); }
  int Held(ResourceTypes type = ResourceTypes::HARD_COIN) { return QevResourcesManager::Instance->GetResource(type); }
  const GameData& Saved() { return *CurrentGame::gameData; }
  void Order(const char* product, const char* note = "") {
    answer.reset();
    ShopManager::Instance->Buy(
        *TarskShopItem::Find(product), [this](const ShopResult& result) { answer = result; }, note);
  }
  Outcome Buy(const char* product, const char* note = "") {
    Order(product, note);
    EXPECT_TRUE(PassUntil([&] { return answer.has_value(); })) << product;
    return answer.value_or(ShopResult{}).outcome;
  }
  // What stands on the disk now, as a sudden death would leave it.
  std::string Bytes() {
    std::string all;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.is_regular_file()) all += entry.path().filename().string() + Files::Read(entry.path()).value_or("");
    return all;
  }
  std::optional<ShopResult> answer;
};

TEST_F(PurchasesTest, KilledInAnyFrameOfAPurchaseThePlayerHasEachPaidPackOnce) {
  ASSERT_TRUE(ComesToCity());
  Pass(2);
  game->Outside().purchases.askPlayer = nullptr;
  int before = Held();
  const std::string home = folder;
  std::vector<std::string> deaths;
  std::string last;
  Order("hardCoinPack1");
  for (int frame = 0; frame < 90; ++frame) {
    game->Frame();
    std::string now = Bytes();
    if (std::exchange(last, now) == now) continue;
    deaths.push_back(home + "-death" + std::to_string(frame));
    fs::remove_all(deaths.back());
    fs::copy(home, deaths.back(), fs::copy_options::recursive);
  }
  ASSERT_TRUE(answer && answer->IsGranted());
  EXPECT_GE(deaths.size(), 3u);
  // Saved, but the store has not heard of it.
  auto sales = StoreSale::ReadAll();
  sales.at(0).isConfirmed = false;
  StoreSale::WriteAll(sales);
  deaths.push_back(home);
  int paid = 0;
  for (const std::string& death : deaths) {
    folder = death;
    ASSERT_TRUE(ComesToCity());
    Pass(2);
    int packs = int(StoreSale::ReadAll().size());
    paid += packs;
    EXPECT_EQ(Held(), before + packs * 510) << death;
    ASSERT_TRUE(ComesToCity());
    Pass(1);
    EXPECT_EQ(Held(), before + packs * 510) << "again: " << death;
    for (const StoreSale& sale : StoreSale::ReadAll()) EXPECT_TRUE(sale.isConfirmed);
    game.reset();
    fs::remove_all(death);
  }
  EXPECT_GT(paid, 2);  // of the deaths came after the payment
}

TEST_F(PurchasesTest, WhoRefusesOrHasNoConnectionPaysNothingAndGetsNothing) {
  ASSERT_TRUE(ComesToCity());
  int before = Held();
  auto& store = game->Outside().purchases;
  store.askPlayer = [](const Product& product, const std::function<void(bool)>& decide) {
    EXPECT_EQ(product.price, "$4.99");
    decide(false);
  };
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Cancelled);
  store.askPlayer = nullptr;
  store.fails = true;
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Failed);
  store.fails = false;
  game->Outside().network.SetUp(false);
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Failed);
  EXPECT_EQ(Held(), before);
  EXPECT_FALSE(Saved().IsAPayingUser());
  EXPECT_TRUE(StoreSale::ReadAll().empty());
}

TEST_F(PurchasesTest, WhatTheStoreNeverSoldIsNotGiven) {
  ASSERT_TRUE(ComesToCity());
  int before = Held();
  // Somebody has written a receipt for the largest pack over the one that he paid.
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("hardCoinPack0"), Outcome::Granted);
  std::string receipt = StoreSale::ReadAll().at(0).transaction;
  EXPECT_EQ(Held(), before + 200);
  Pass(2);
  std::optional<bool> isValid;
  Services::Get().backend.Ask(ValidatePurchase{receipt, "hardCoinPack4"},
                              [&](const auto& result) { isValid = result.answer.isValid; });
  ASSERT_TRUE(PassUntil([&] { return isValid.has_value(); }));
  EXPECT_FALSE(*isValid);
}

TEST_F(PurchasesTest, ASubscriptionRunsThirtyDaysAndIsFoundAgainOnANewDevice) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("vipSubscription"), Outcome::Granted);
  EXPECT_TRUE(Saved().GetImVIP());
  EXPECT_NEAR((Saved().subscriptionExpiredDate - CurrentGame::ServerTime()).TotalDays(), 30, 0.01);
  ASSERT_EQ(Buy("vipSubscription"), Outcome::Granted);
  EXPECT_NEAR((Saved().subscriptionExpiredDate - CurrentGame::ServerTime()).TotalDays(), 60, 0.01);
  CurrentGame::gameData->subscriptionExpiredDate = {};
  CurrentGame::gameData->SetVip(CurrentGame::ServerTime());
  ShopManager::Instance->Init();
  EXPECT_TRUE(PassUntil([&] { return Saved().GetImVIP(); }));
}

TEST_F(PurchasesTest, EachProductDoesWhatItIsBoughtFor) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  int before = Held();
  ASSERT_EQ(Buy("seasonPass1"), Outcome::Granted);
  EXPECT_TRUE(Saved().m_seasonPassData.m_purchased);
  ASSERT_TRUE(answer->rewards);
  EXPECT_EQ(Held(), before + 260);
  CurrentGame::gameData->AddHardCoinsToSavings(640);
  ASSERT_EQ(Buy("HardCoinsSavings"), Outcome::Granted);
  EXPECT_EQ(Held(), before + 260 + 640);
  EXPECT_EQ(Saved().GetHardCoinsSavings(), 0);
  ASSERT_EQ(Buy("UnlockNewClass", "TH_MALE"), Outcome::Granted);
  EXPECT_TRUE(Saved().IsFighterUnlocked(int(UnlockGroup::TH_MALE)));
  EXPECT_EQ(Saved().numOfPayments, 3);
  EXPECT_NEAR(Saved().totalSpentMoney, 5.99 + 3.99 + 4.99, 0.01);
}
}  // namespace
