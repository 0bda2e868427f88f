#include <gtest/gtest.h>

#include <filesystem>

#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/gladiators/classes/UnlockGroup.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/shop/DollarsExchangeRatio.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/server/Receipts.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/backend/PlayerRequests.h"
#include "services/standins/StoreBook.h"
#include "support/grown_city.h"
#include "support/running_game.h"
#include "windows/common/visits/VisitCityManager.h"
#include "windows/season/SeasonPassWindow.h"

namespace {
namespace fs = std::filesystem;
using Outcome = ShopResult::Outcome;

// Removing the folder first gives each test a player without a past. Orders leave their result in
// one field, so a test follows one order at a time.
class PurchasesTest : public RunningGame {
 protected:
  PurchasesTest() { fs::remove_all(folder); }
  int Held(ResourceTypes type = ResourceTypes::HARD_COIN) { return QevResourcesManager::Instance->GetResource(type); }
  const GameData& Saved() { return *CurrentGame::gameData; }
  void Order(const char* product, const char* note = "") {
    // Cleared before the order, or a wait would end at once with the result of the one before.
    answer.reset();
    ShopManager::Instance->Buy(
        *TarskShopItem::Find(product), [this](const ShopResult& result) { answer = result; }, note);
  }
  Outcome Buy(const char* product, const char* note = "") {
    Order(product, note);
    // Frames run until the shop has answered. If it does not, the test fails here and the caller
    // gets the outcome of an empty result instead of reading a missing one.
    EXPECT_TRUE(PassUntil([&] { return answer.has_value(); })) << product;
    return answer.value_or(ShopResult{}).outcome;
  }
  // All that a purchase can change.
  std::string Belongings() {
    // Everything goes into one string, so that two states can be compared at once and a failure
    // shows both in words.
    const GameData& saved = Saved();
    int statues = saved.ThereIsAPendingFighterToHire();  // who has just come out of one
    for (auto& [kind, owned] : saved.statuesOwned) statues += int(owned);
    std::string all = std::to_string(Held()) + " amethysts, " + std::to_string(RewardsManager::CountPendingRewards()) +
                      " bundles, " + std::to_string(statues) + " statues, " + std::to_string(saved.hardCoinsSavings) +
                      " saved, " + std::to_string(saved.numOfPayments) + " payments";
    if (saved.GetImVIP()) all += ", patron";
    if (saved.IsFighterUnlocked(int(UnlockGroup::TH_MALE))) all += ", two-handed";
    return all;
  }
  // What stands on the disk now, as a sudden death would leave it.
  std::string Bytes() {
    // File names are part of it, so a file that appears or is renamed counts as a change even when
    // its content does not differ.
    std::string all;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.is_regular_file()) all += entry.path().filename().string() + Files::Read(entry.path()).value_or("");
    return all;
  }
  // Empty while an order is under way, which the tests also use to tell that the shop has not
  // spoken yet.
  std::optional<ShopResult> answer;
};

// Takes a copy of the disk each time it changes during a purchase, then starts the game from each
// copy as if it had died there. Where the store has a sale, the player must hold the goods exactly
// once; where it has none, nothing may have changed.
TEST_F(PurchasesTest, KilledInAnyFrameThePlayerHasWhatHePaidOnce) {
  const std::string home = folder;
  const std::pair<const char*, const char*> products[] = {{"hardCoinPack1", ""},
                                                          {"StarterPack", ""},
                                                          {"vipSubscription", ""},
                                                          {"HardCoinsSavings", ""},
                                                          {"UnlockNewClass", "TH_MALE"}};
  for (auto [product, note] : products) {
    folder = home;
    // The game of the round before is ended before its folder is removed, as it could still write
    // there.
    game.reset();
    fs::remove_all(home);
    ASSERT_TRUE(ComesToCity());
    // Gives the savings product something to pay out. It is saved before the order, so that each
    // copy holds it.
    CurrentGame::gameData->AddHardCoinsToSavings(620);
    SaveAndUploadSoon();
    Pass(5);
    // With nobody to ask, the store takes the payment without a question.
    game->Outside().purchases.askPlayer = nullptr;
    std::string before = Belongings();
    std::vector<std::string> deaths;
    std::string last;
    Order(product, note);
    for (int frame = 0; frame < 90; ++frame) {
      game->Frame();
      std::string now = Bytes();
      // Frames that wrote nothing are passed over. The text is empty at first, so the state after
      // the first frame is kept as well.
      if (std::exchange(last, now) == now) continue;
      deaths.push_back(home + "-death" + std::to_string(frame));
      fs::remove_all(deaths.back());
      fs::copy(home, deaths.back(), fs::copy_options::recursive);
    }
    ASSERT_TRUE(answer && answer->IsGranted()) << product;
    std::string after = Belongings();
    EXPECT_NE(before, after);
    EXPECT_GE(deaths.size(), 3u);
    // Saved, but the store has not heard of it.
    auto sales = StoreSale::ReadAll();
    // Makes one more death by hand: all is saved, but the store still lists the sale as open. The
    // goods must not come a second time from it.
    sales.at(0).isConfirmed = false;
    StoreSale::WriteAll(sales);
    deaths.push_back(home);
    int paid = 0;
    for (const std::string& death : deaths) {
      folder = death;
      // The second start shows that what the first one delivered was also recorded, so that it is
      // not delivered again.
      for (const char* start : {"first", "second"}) {
        ASSERT_TRUE(ComesToCity());
        Pass(1.5);
        // The store's record decides what is right for this copy: without a sale the old
        // belongings, with one the new.
        EXPECT_EQ(Belongings(), StoreSale::ReadAll().empty() ? before : after) << product << death << start;
      }
      // Delivery alone is not enough; the store must also have been told, or it would go on
      // listing the sale.
      for (const StoreSale& sale : StoreSale::ReadAll()) EXPECT_TRUE(sale.isConfirmed) << death;
      // Guards the test itself: if no copy held a sale, the comparison above would prove nothing
      // about delivery.
      paid += !StoreSale::ReadAll().empty();
      game.reset();
      fs::remove_all(death);
    }
    EXPECT_GT(paid, 2);  // of the deaths came after the payment
  }
}

TEST_F(PurchasesTest, AnOfferThatEndsWhileItIsPaidGivesWhatWasSeen) {
  ASSERT_TRUE(ComesToCity());
  TarskShopItem offered = *TarskShopItem::Find("hardCoinPack1");
  offered.hardCoinsContent *= 3;
  TarskShopItem::SetSentContents({offered});
  // The contents change between the order and its answer, so the goods must come from what was
  // noted with the order.
  game->Outside().purchases.askPlayer = nullptr;
  int before = Held();
  Order("hardCoinPack1");
  TarskShopItem::SetSentContents({});
  ASSERT_TRUE(PassUntil([&] { return answer.has_value(); }));
  EXPECT_EQ(Held(), before + offered.hardCoinsContent);
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Granted);
  // With n amethysts in the ordinary pack the offer holds 3n. The second order adds n, which makes
  // 4n, or 3n * 4 / 3.
  EXPECT_EQ(Held(), before + offered.hardCoinsContent * 4 / 3) << "the next order is an ordinary one";
}

TEST_F(PurchasesTest, KeysThatArePaidAfterTheirCarnivalOpenTheNextOnesChests) {
  auto at = [](int month, int day, int hour) { return DateTime(2027, month, day, hour, 0, 0, DateKind::Utc); };
  const DateTime today = DeviceClock::UtcNow(), end = at(1, 6, 8);
  // Half a day before the end leaves the carnival on for both orders below, since each has to be
  // placed while it runs.
  DeviceClock::Set(end.AddDays(-0.5));
  ASSERT_TRUE(ComesToCity());
  // Weekly events follow one another with the same keys; a feast has its own.
  const std::pair<DateTime, DateTime> ends[] = {
      {at(1, 2, 12), end}, {at(1, 10, 12), at(2, 8, 8)}, {at(2, 9, 0), at(2, 16, 8)}, {at(2, 7, 12), at(2, 8, 8)}};
  // The third week of January looks no different from the first by its keys, so the end asked for
  // on 10 January is only 8 February, when a feast takes over.
  for (auto [when, until] : ends) EXPECT_EQ(LiveEventContentDownloader::GetEndOfTag(when), until) << when.ToIso();

  std::function<void(bool)> pay;
  // The store's question is kept instead of answered, so the test chooses the moment of payment.
  game->Outside().purchases.askPlayer = [&](const Product&, std::function<void(bool)> finish) { pay = finish; };
  auto kindsIn = [&] {
    std::set<ResourceTypes> kinds;
    // The kinds are read from the rewards that were registered for this order, not from what the
    // player holds, which would mix both rounds.
    for (auto& [kind, line] : answer->rewards->GetRegisteredRewardIfExist<ResourceReward>())
      kinds.insert(kind->resourceType);
    return kinds;
  };
  using enum ResourceTypes;
  for (bool isLate : {false, true}) {
    Order("CheaperEventOfferTier1");
    ASSERT_TRUE(PassUntil([&] { return bool(pay); }));
    // The clock goes one second past the end while the order is open. The same product then has to
    // give the keys of the weekly event instead of the Christmas ones.
    if (isLate) DeviceClock::Advance(end - DeviceClock::UtcNow() + TimeSpan::Seconds(1));  // in the very turn
    // The field is emptied before the call, so that the next round waits for a question of its
    // own.
    std::exchange(pay, nullptr)(true);
    ASSERT_TRUE(PassUntil([&] { return answer.has_value(); }) && answer->rewards);
    EXPECT_EQ(kindsIn(), isLate ? (std::set{WEEKEND_REGULAR_KEY, WEEKEND_SPECIAL_KEY, WEEKEND_SPECIAL_TICKET})
                                : (std::set{CHRISTMAS_REGULAR_KEY, CHRISTMAS_SPECIAL_KEY, CHRISTMAS_SPECIAL_TICKET}));
  }
  // The game ends before the clock goes back, so it does not live through the jump.
  game.reset();
  DeviceClock::Set(today);
}

TEST_F(PurchasesTest, OrdersOfOneProductThatWaitForTheServerKeepTheirOwnContents) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  game->Outside().backend.fails = true;
  int before = Held(), ordinary = TarskShopItem::Find("hardCoinPack1")->hardCoinsContent, wanted = 0;
  // Three orders of the same product are left waiting with 3, 1 and 5 times the ordinary content.
  // Together that is 9 times, which would come out differently if one order's content replaced
  // another's.
  for (int times : {3, 1, 5}) {
    TarskShopItem offered = *TarskShopItem::Find("hardCoinPack1");
    offered.hardCoinsContent = ordinary * times;
    TarskShopItem::SetSentContents({offered});
    EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Later);
    wanted += offered.hardCoinsContent;
    TarskShopItem::SetSentContents({});
  }
  // One that an older version of the game has left.
  StoreSale::All sales = StoreSale::ReadAll();
  sales.push_back({"T-old", "hardCoinPack1", ""});
  StoreSale::WriteAll(sales);
  // The older form has no note on the sale, and its contents are filed under the product's name.
  // Seven is an amount that no multiple of the pack would explain.
  auto& old = CurrentGame::gameData->orderedContents["hardCoinPack1"] = *TarskShopItem::Find("hardCoinPack1");
  old.hardCoinsContent = 7;
  EXPECT_EQ(Held(), before);
  EXPECT_TRUE(ShopManager::lateGoods.empty());
  game->Outside().backend.fails = false;
  // Init makes the shop ask for open sales now instead of at its next retry.
  ShopManager::Instance->Init();
  EXPECT_TRUE(PassUntil([&] { return Held() == before + wanted + 7; })) << Held() - before;
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Your purchase is here").has_value(); }));
  // Contents are kept only as long as an order needs them.
  EXPECT_TRUE(CurrentGame::gameData->orderedContents.empty());
}

TEST_F(PurchasesTest, WhatCountsOnceIsNotPaidAgainWhileItWaitsForTheServer) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  game->Outside().backend.fails = true;
  // The empty notes stand for the season pass. The second order of the same class and of the same
  // pass must find the first one waiting, while another class is a purchase of its own.
  for (const char* order : {"TH_MALE", "DW_MALE", "TH_MALE", "", ""})
    EXPECT_EQ(Buy(*order ? "UnlockNewClass" : "seasonPass1", order), Outcome::Later);
  EXPECT_EQ(StoreSale::ReadAll().size(), 3u) << "two classes and a pass";
  game->Outside().backend.fails = false;
  ShopManager::Instance->Init();
  EXPECT_TRUE(PassUntil([] { return CurrentGame::gameData->ThereIsAPendingFighterToHire(); }))
      << "any other statue would give a weaker one in the place of a class's first gladiator";
}

TEST_F(PurchasesTest, ASeasonWaitsForThePassThatWasPaidInIt) {
  ASSERT_TRUE(ComesToCity());
  // The pass needs a player who is far enough, so the city is grown first and then entered again.
  BecomeGrown(15);
  ASSERT_TRUE(ComesToCity() && PassUntil(SeasonPassManager::IsInitialized));
  // A completed stage gives the pass something to open, which the last line checks.
  SeasonPassManager::Instance->CompleteStage(0);
  game->Outside().purchases.askPlayer = nullptr;
  game->Outside().backend.fails = true;
  EXPECT_EQ(Buy("seasonPass1"), Outcome::Later);
  SeasonPassData& season = CurrentGame::gameData->m_seasonPassData;
  // The season is made 100 days older so that it is over and the next one could begin. The press
  // must have no effect while a paid pass is still waiting, or the pass would fall to another
  // season.
  season.m_creationDate = season.m_creationDate.AddDays(-100);
  // A copy, because the reference beside it would show a changed id on both sides of the
  // comparison.
  auto before = season.m_seasonPassId;
  QevWindow::Of<SeasonPassWindow>().Open();
  Pass(1);
  Press("m_nextSeasonButton");
  EXPECT_EQ(season.m_seasonPassId, before);
  game->Outside().backend.fails = false;
  // One second more than the pause between two tries, so that at least one try has fallen into it.
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  EXPECT_TRUE(season.m_purchased);
  EXPECT_TRUE(SeasonPassManager::CanClaim(0));
}

TEST_F(PurchasesTest, WhatWasPaidIsThereThoughTheStoresAnswerGotLostAndIsNotPaidAgain) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  // The number says which answer is lost, counted from one. The payment itself goes through, so
  // the shop has to learn of it by asking the store.
  game->Outside().Expect({{.answer = 1}});
  EXPECT_EQ(Buy("UnlockNewClass", "TH_MALE"), Outcome::Granted);
  EXPECT_TRUE(Saved().IsFighterUnlocked(int(UnlockGroup::TH_MALE)));
  EXPECT_TRUE(ShopManager::lateGoods.empty());
  // Now the server is silent as well: the sale is found but cannot be checked, so both presses end
  // in Later and only one sale joins the first.
  game->Outside().backend.fails = true;
  game->Outside().Expect({{.answer = 1}});
  for (int press = 0; press < 2; ++press) EXPECT_EQ(Buy("seasonPass1"), Outcome::Later);
  EXPECT_EQ(StoreSale::ReadAll().size(), 2u);
}

TEST_F(PurchasesTest, WhatWasPaidThoughTheStoreSpokeOfAFailureHoldsWhatWasSeen) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  // The store takes the money, and neither its answer comes nor what it says when it is asked again.
  game->Outside().Expect({{.answer = 1}, {.answer = 2}});
  int before = Held();
  TarskShopItem offered = *TarskShopItem::Find("hardCoinPack1");
  offered.hardCoinsContent *= 3;
  TarskShopItem::SetSentContents({offered});
  // The shop reports a failure because it heard nothing, although the money is taken. What was
  // ordered has to be kept even then.
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Failed);
  TarskShopItem::SetSentContents({});
  EXPECT_EQ(Held(), before);
  // The retry finds the sale and gives the threefold content, though the offer has been withdrawn
  // meanwhile.
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  EXPECT_EQ(Held(), before + offered.hardCoinsContent);
  EXPECT_TRUE(CurrentGame::gameData->orderedContents.empty());
}

// Told of a failure, or back after a sudden death, he presses again before the store was heard.
TEST_F(PurchasesTest, NobodyPaysAgainBeforeTheStoreHasSaidWhatIsPaid) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  game->Outside().Expect({{.answer = 1}, {.answer = 2}});
  EXPECT_EQ(Buy("seasonPass1"), Outcome::Failed);
  // The second press finds the sale of the first and delivers it. The single sale on record shows
  // that no money was taken again.
  EXPECT_EQ(Buy("seasonPass1"), Outcome::Granted);
  EXPECT_EQ(StoreSale::ReadAll().size(), 1u);

  game->Outside().Expect({{.answer = 1}});
  Order("UnlockNewClass", "TH_MALE");
  // Waits only until the money is taken, not for the shop's answer, and then starts anew as after
  // a sudden death.
  EXPECT_TRUE(PassUntil([] { return StoreSale::ReadAll().size() == 2; }));
  Start();
  // The store is silent during the start, so the shop enters the city without knowing of the open
  // sale. It has to ask before it takes another payment.
  game->Outside().purchases.fails = true;
  ASSERT_TRUE(ReachesCity());
  game->Outside().purchases.askPlayer = nullptr;
  game->Outside().purchases.fails = false;
  EXPECT_EQ(Buy("UnlockNewClass", "TH_MALE"), Outcome::Granted);
  EXPECT_EQ(StoreSale::ReadAll().size(), 2u);
}

// It is given to a city that is just being left, and nobody is heard when the next one comes.
TEST_F(PurchasesTest, NobodyPaysAgainBecauseTheGameHasBegunAnewMeanwhile) {
  ASSERT_TRUE(ComesToCity());
  auto& store = game->Outside().purchases;
  store.askPlayer = nullptr;
  Order("UnlockNewClass", "TH_MALE");
  GameFSM::Instance->startUp.RestartGame();
  // The reference becomes empty when its object is destroyed, so the wait lasts until the old game
  // is gone.
  Ref<GameFSM> before = GameFSM::Instance;
  ASSERT_TRUE(PassUntil([&] { return !before; }));
  EXPECT_TRUE(answer && answer->IsGranted());
  store.fails = game->Outside().backend.fails = true;
  ASSERT_TRUE(ReachesCity());
  // The order was granted, but to the city that was left, and this one was loaded without it. With
  // the store and the server silent it cannot know yet.
  EXPECT_FALSE(Saved().IsFighterUnlocked(int(UnlockGroup::TH_MALE)));
  store.fails = game->Outside().backend.fails = false;
  EXPECT_EQ(Buy("UnlockNewClass", "TH_MALE"), Outcome::Granted);
  EXPECT_EQ(StoreSale::ReadAll().size(), 1u);
}

// The store lists it until it has heard that the goods are safe, and the server is not heard meanwhile.
TEST_F(PurchasesTest, WhatHeHasAlreadyIsNoLongerOnItsWay) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("HardCoinsSavings"), Outcome::Granted);
  // Without the server the goods cannot be reported as saved, so the sale stays open although the
  // player has them.
  game->Outside().backend.fails = true;
  ShopManager::Instance->Init();
  Pass(1);
  ASSERT_FALSE(StoreSale::ReadAll().at(0).isConfirmed);
  game->Outside().backend.fails = false;
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  ASSERT_TRUE(StoreSale::ReadAll().at(0).isConfirmed);
  // These savings may be bought again once they are delivered. If the old sale still counted as on
  // its way, this order would not go through as a new one.
  EXPECT_EQ(Buy("HardCoinsSavings"), Outcome::Granted);
}

TEST_F(PurchasesTest, AStoreThatForgetsToAnswerIsAskedAndNotPaidAgain) {
  ASSERT_TRUE(ComesToCity());
  auto& store = game->Outside().purchases;
  // The question is taken and never answered, neither with yes nor with no.
  store.askPlayer = [](const Product&, const std::function<void(bool)>&) {};
  Order("seasonPass1");
  Pass(1);
  ShopManager::Instance->Init();  // nothing is paid yet
  Pass(1);
  // Writes the sale that such a payment would leave. Its note begins with the key of the ordered
  // contents, which is how the shop matches it to this order.
  StoreSale::WriteAll({{"T-silent", "seasonPass1", CurrentGame::gameData->orderedContents.begin()->first + "#"}});
  // After the longest time for a purchase the shop must give an answer of its own, and it must not
  // claim that nothing was paid.
  Pass(ShopManager::LONGEST_PURCHASE);
  ASSERT_TRUE(answer.has_value());
  EXPECT_NE(answer->outcome, Outcome::Failed) << "its payment may still stand open";
  store.askPlayer = nullptr;
  EXPECT_EQ(Buy("seasonPass1"), Outcome::Granted);
  EXPECT_EQ(StoreSale::ReadAll().size(), 1u);
}

// The store lists it until it has heard that the goods are safe.
TEST_F(PurchasesTest, WhatHeHasAlreadyIsNotTakenForANewPurchase) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("hardCoinPack1"), Outcome::Granted);
  Pass(5);
  StoreSale::All sales = StoreSale::ReadAll();
  // Puts the sale back to the state before the store was told, while the player has the goods
  // already.
  sales.at(0).isConfirmed = false;
  StoreSale::WriteAll(sales);
  int before = Held();
  game->Outside().purchases.fails = true;
  // With the store failing, the old open sale must not be passed off as the result of this order.
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Failed);
  game->Outside().purchases.fails = false;
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Granted);
  // Exactly one pack more: the new order counts, and the reopened sale brings nothing.
  EXPECT_EQ(Held(), before + TarskShopItem::Find("hardCoinPack1")->hardCoinsContent);
}

TEST_F(PurchasesTest, AStoreThatAnswersWhenNobodyWaitsAnyMoreSellsNothing) {
  ASSERT_TRUE(ComesToCity());
  StandIn& store = game->Outside().purchases;
  game->Outside().purchases.askPlayer = nullptr;
  store.fails = true;
  EXPECT_EQ(Buy("hardCoinPack1"), Outcome::Failed);
  store.fails = false;
  // The store answers five seconds after the shop has stopped waiting. The delay is in force only
  // while the order is placed.
  store.delay = ShopManager::LONGEST_PURCHASE + 5;
  Order("hardCoinPack1");
  store.delay = 0;
  Pass(ShopManager::LONGEST_PURCHASE + 10);
  EXPECT_TRUE(answer.has_value());
  // A late answer must leave no sale behind, since the player has already been told how his order
  // ended.
  EXPECT_TRUE(StoreSale::ReadAll().empty());
}

// He presses again, and leaves while the store is asked.
TEST_F(PurchasesTest, WhatIsPaidIsThereSoonAfterAVisitAndNotPaidAgain) {
  ASSERT_TRUE(ComesToCity());
  // The city is saved before the purchase, so that coming back from the visit loads a known state.
  SaveAndUploadSoon();
  Pass(5);
  auto& store = game->Outside().purchases;
  store.askPlayer = nullptr;
  game->Outside().Expect({{.answer = 1}, {.answer = 2}});
  EXPECT_EQ(Buy("seasonPass1"), Outcome::Failed);
  // The second press is still asking the store when the visit begins, so its answer falls into a
  // time when the player's own city is not there.
  store.delay = 10;
  Order("seasonPass1");
  store.delay = 0;
  VisitCityManager::VisitMyCityAsSpectator();
  ASSERT_TRUE(PassUntil([] { return VisitCityManager::IsVisiting(); }));
  EXPECT_FALSE(answer.has_value());
  // Several tries fall due during the visit. The delivery must still come after the return.
  Pass(2 * ShopManager::SECONDS_TO_RETRY);
  Press("goBackButton");
  ASSERT_TRUE(PassUntil([] { return !VisitCityManager::IsVisiting(); }));
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  EXPECT_TRUE(CurrentGame::gameData->m_seasonPassData.m_purchased);
  EXPECT_EQ(StoreSale::ReadAll().size(), 1u);
}

TEST(DollarsExchangeRatioTest, OnlyCurrenciesThatAreKnownAreCounted) {
  using DollarsExchangeRatio::GetCurrencyInDollars;
  // Codes are matched by case, and an unknown one gives no value instead of zero or the unchanged
  // amount.
  EXPECT_EQ(GetCurrencyInDollars("USD", 4.99), 4.99);
  EXPECT_NEAR(GetCurrencyInDollars("JPY", 800).value_or(0), 5, 1);
  EXPECT_FALSE(GetCurrencyInDollars("usd", 4.99));
}

TEST_F(PurchasesTest, TheStoreHearsThatItsGoodsAreSafeThoughTheirUploadGotLostAndThePlayerOnlyLooksOn) {
  ASSERT_TRUE(ComesToCity());
  Pass(5);
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("hardCoinPack1"), Outcome::Granted);
  // The server fails just after the goods are granted, so their upload is lost and the store must
  // not be told yet.
  game->Outside().backend.fails = true;
  Pass(1);
  game->Outside().backend.fails = false;
  EXPECT_FALSE(StoreSale::ReadAll().at(0).isConfirmed);
  // Nobody presses anything here: the upload has to be tried again by itself, and the confirmation
  // follows it.
  EXPECT_TRUE(PassUntil([] { return StoreSale::ReadAll().at(0).isConfirmed; }));
}

TEST_F(PurchasesTest, WhoRefusesOrHasNoConnectionPaysNothingAndGetsNothing) {
  ASSERT_TRUE(ComesToCity());
  int before = Held();
  auto& store = game->Outside().purchases;
  // The price is checked at the moment of the question, as the player would see it, and then he
  // refuses.
  store.askPlayer = [](const Product& product, const std::function<void(bool)>& decide) {
    EXPECT_EQ(product.price, "$4.99");
    decide(false);
  };
  // A refusal is told apart from a failure. The store's failing and a missing network both give
  // the latter.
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
  // A pointer that the function below reads at each call, so the same question can later be put in
  // another player's name.
  Backend* way = &Services::Get().backend;
  auto ask = [&](const char* product) {
    std::optional<ValidatePurchase::Answer> seen;
    way->Ask(ValidatePurchase{receipt, product}, [&](const auto& result) { seen = result.answer; });
    EXPECT_TRUE(PassUntil([&] { return seen.has_value(); }));
    return seen.value_or(ValidatePurchase::Answer{});
  };
  // The receipt is genuine, but it was made out for another product, so it must not count for this
  // one.
  EXPECT_FALSE(ask("hardCoinPack4").isValid);
  EXPECT_TRUE(ask("hardCoinPack0").isValid);
  way = &game->Outside().backend.WayOf("somebody else");
  way->Ask(LoginWithCustomID{"somebody else"});
  // The right product in the name of another player is refused too, and the answer says why: the
  // receipt belongs to someone else.
  EXPECT_FALSE(ask("hardCoinPack0").isValid);
  EXPECT_TRUE(ask("hardCoinPack0").isAnothers);
}

// The payment stood open while he signed in to an account; in which city he will live is not said yet.
TEST_F(PurchasesTest, WhatIsPaidWhileTheServerKnowsSomebodyElseStaysWithItsPlayer) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  int before = Held();
  // Signs in straight at the server, past the game, so the city stays the same while the server
  // takes the player for another.
  auto signIn = [&](const std::string& id) {
    bool isSignedIn = false;
    Services::Get().backend.Ask(LoginWithCustomID{id, true}, [&](const auto&) { isSignedIn = true; });
    return PassUntil([&] { return isSignedIn; });
  };
  ASSERT_TRUE(signIn("somebody else"));
  // The receipt cannot be granted under the other name, yet the sale is not lost: it waits until
  // the server knows the first player again.
  EXPECT_EQ(Buy("hardCoinPack0"), Outcome::Later);
  EXPECT_EQ(Held(), before);
  ASSERT_TRUE(signIn(Services::Get().device.GetFacts().uniqueId));
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  EXPECT_EQ(Held(), before + 200);
}

TEST_F(PurchasesTest, WhatWasPaidInAnotherCityComesSoonThoughTheServersAnswerGotLost) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("hardCoinPack0"), Outcome::Granted);
  // The sale is confirmed, so the store no longer lists it as open and the city must learn of it
  // from the server.
  ASSERT_TRUE(PassUntil([] { return StoreSale::ReadAll()[0].isConfirmed; }));
  int held = Held();
  CurrentGame::gameData->grantedTransactions.clear();  // as in the city of his other device
  game->Outside().Expect({{.answer = 3}});
  ShopManager::Instance->Init();
  // Counted begins at zero, so this is the third request, whose answer is lost. Should the order
  // of requests change, the test stops here instead of losing the wrong one.
  ASSERT_EQ(game->Outside().Counted().at(2), "GetReceipts");
  // The visit interrupts the tries that follow the lost answer. They have to go on after the
  // return.
  VisitCityManager::VisitMyCityAsSpectator();
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  Press("goBackButton");
  Pass(ShopManager::SECONDS_TO_RETRY + 1);
  EXPECT_EQ(Held(), held + 200);
}

TEST_F(PurchasesTest, ASubscriptionRunsThirtyDaysAndIsFoundAgainOnANewDevice) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().purchases.askPlayer = nullptr;
  ASSERT_EQ(Buy("vipSubscription"), Outcome::Granted);
  EXPECT_TRUE(Saved().GetImVIP());
  EXPECT_NEAR((Saved().subscriptionExpiredDate - CurrentGame::ServerTime()).TotalDays(), 30, 0.01);
  ASSERT_EQ(Buy("vipSubscription"), Outcome::Granted);
  // The second purchase is added to the end of the first, 30 + 30 days, and does not start again
  // from today.
  EXPECT_NEAR((Saved().subscriptionExpiredDate - CurrentGame::ServerTime()).TotalDays(), 60, 0.01);
  // Takes the subscription out of the player's data, as on a device that has never seen it. Only
  // the receipts can bring it back.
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
  // The pass itself hands over nothing; it only opens the rewards of the stages.
  EXPECT_FALSE(answer->rewards) << "its stages bring them";
  EXPECT_EQ(Held(), before);
  CurrentGame::gameData->AddHardCoinsToSavings(640);
  ASSERT_EQ(Buy("HardCoinsSavings"), Outcome::Granted);
  EXPECT_EQ(Held(), before + 640);
  // The savings are paid out in full and start again from zero, or the same amounts could be
  // bought twice.
  EXPECT_EQ(Saved().GetHardCoinsSavings(), 0);
  ASSERT_EQ(Buy("UnlockNewClass", "TH_MALE"), Outcome::Granted);
  EXPECT_TRUE(Saved().IsFighterUnlocked(int(UnlockGroup::TH_MALE)));
  EXPECT_EQ(Saved().numOfPayments, 3);
  EXPECT_EQ(Saved().lastPaymentDate.Date(), CurrentGame::ServerTime().Date());
  // The sum is 14.97 for the three purchases; the tolerance allows for the rounding of decimal
  // fractions.
  EXPECT_NEAR(Saved().totalSpentMoney, 5.99 + 3.99 + 4.99, 0.01);
}
}  // namespace
