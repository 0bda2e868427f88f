/*
 * Walks through the shop the way a player does: press a button by its name, let some time pass,
 * then read the screen or the purse. Much of it turns on timing, with offers that run out,
 * payments left open and answers that come late. Several tests write straight into the player's
 * data or change the outside world (network, backend, purchases) before they press, so the order
 * of these steps is part of what is tested. Loops that play a scene twice must put back what the
 * first round used up.
 */
#include <gtest/gtest.h>

#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/sound/source.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "support/grown_city.h"
#include "support/running_game.h"
#include "windows/achievements/QevAchievementWindow.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"
#include "windows/rewards/merchant/MerchantWindow.h"
#include "windows/shop/ShopWindow.h"

namespace {
class ShopRoadTest : public RunningGame {
 protected:
  int Held() { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); }
};

// With the first 100 coins the pot can be looked at but not bought, and once it is bought its
// button goes away.
TEST_F(ShopRoadTest, AFullPotIsBrokenForMoneyAndAnOtherIsNot) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("savings"));
  QevResourcesManager::Instance->TryAdd(ResourceTypes::HARD_COIN, 100, nullptr, false, true);
  Pass(1);
  Press("savings");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("50 / 600"));
  EXPECT_FALSE(ScreenReader::Find("buy")->enabled);
  // More is put in than the pot gives out: 2000 are added, yet the purse grows by 1050.
  HardCoinsSavingsController::Instance->AddHardCoins(2000);
  Pass(0.5);
  // Read only after the pot is filled, so that the difference below is what the payment brought.
  int before = Held();
  Press("buy");
  Pass(1);
  Press("pay");
  ASSERT_TRUE(PassUntil([&] { return Held() == before + 1050; }));
  Pass(2);
  EXPECT_FALSE(ScreenReader::Find("savings")) << "it is empty";
}
TEST_F(ShopRoadTest, SuppliesAreSoldAsLongAsTheStorehouseHasRoom) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  constexpr int ENOUGH = 5000;
  auto& resources = *QevResourcesManager::Instance;
  // A known sum in the purse lets the test reckon along: left starts at 5000 and goes down by the
  // price of each purchase that succeeds.
  resources.SetResource(ResourceTypes::HARD_COIN, ENOUGH);
  QevWindow::Of<OffersShopWindow>().Open(int(OffersShopWindow::Pages::Consumables));
  Pass(1);
  const StoreGoods& first = StoreGoods::All().front();
  Press("buy");
  Pass(1);
  Press("resourcesButton");
  Pass(1);
  auto& stock = CurrentGame::gameData->inventoryConsumable;
  EXPECT_EQ(stock.GetAllItems().size(), 1u);
  int left = ENOUGH - first.hardCoins;
  EXPECT_EQ(Held(), left);
  for (const StoreGoods& good : StoreGoods::All()) {
    // Asked before Buy, because the purchase itself uses up room. Goods without an item are
    // forgestones, which need no place among the consumables.
    bool hasRoom = good.item.empty() || stock.HasEnoughSpace(SlotType::Generic, good.quantity);
    int stones = resources.GetResource(ResourceTypes::FORGESTONE);
    EXPECT_EQ(good.Buy(), hasRoom) << good.GetName();
    // A refused purchase must cost nothing, so left stays as it was and the purse is still
    // compared with it.
    if (hasRoom) left -= good.hardCoins;
    EXPECT_EQ(Held(), left) << good.GetName();
    if (good.item.empty()) EXPECT_EQ(resources.GetResource(ResourceTypes::FORGESTONE), stones + good.quantity);
  }
  EXPECT_FALSE(first.Buy()) << "it is full by now";
}
TEST_F(ShopRoadTest, WhoseTimeAsAPatronEndsWhileHePlaysCanGoOnAtOnce) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  // The shop is looked at after about one second, when the four are not yet over, and again after
  // about five. It stays open in between, so it has to notice the end by itself.
  CurrentGame::gameData->UpdateSubscriptionExpirationDate(CurrentGame::ServerTime().AddSeconds(4));
  Press("addHardCoinsButton");
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("subscribe"));
  Pass(4);
  EXPECT_TRUE(ScreenReader::Find("subscribe"));
}
TEST_F(ShopRoadTest, FromTheMerchantThePlusLeadsToTheFirstPage) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  std::vector<ShopOpenModes> asked;
  Object& scope = World::Get().Create("Scope");
  ShopManager::OnOpenAsked.Add(&scope, [&](ShopOpenModes mode, auto&, auto&) { asked.push_back(mode); });
  // The merchant is open in the first round only, which is why REGULAR is expected before GEMS.
  for (bool isAtMerchant : {true, false}) {
    if (isAtMerchant) QevWindow::Of<MerchantWindow>().Open();
    Pass(1);
    Press("addHardCoinsButton");
    Pass(1);
    QevWindow::CloseAll();
    Pass(1);
  }
  EXPECT_EQ(asked, std::vector({ShopOpenModes::REGULAR, ShopOpenModes::GEMS}));
}
TEST_F(ShopRoadTest, AnOfferThatEndsWhileThePlayerPaysIsNotSaidToBeGone) {
  ASSERT_TRUE(ComesToCity());
  GameData& game = *CurrentGame::gameData;
  // The date is moved back before Initialize, so the manager already works with an account that is
  // six days older.
  game.m_createUserDate = game.m_createUserDate.AddDays(-6);
  ShopOffersManager::Instance->Initialize();
  Pass(1);
  auto isSaidToBeGone = [] { return ScreenReader::Find("This is no longer available.").has_value(); };
  for (const char* answer : {"pay", "cancel"}) {
    Press("offers");
    Pass(1);
    Press("buy");
    Pass(1);
    // The offer runs out while the payment is still open. Nothing may be said until the player
    // answers: whoever pays gets no such message, whoever cancels does.
    game.GetSpecialOfferProperties()->expireDate = CurrentGame::ServerTime();
    Pass(2);
    EXPECT_FALSE(isSaidToBeGone());
    Press(answer);
    Pass(2);
    // One side is made a std::string so that the letters are compared and not two pointers.
    EXPECT_EQ(isSaidToBeGone(), answer == std::string("cancel"));
    QevWindow::CloseAll();
    // The second round needs a living offer again. The date is written directly into the data, so
    // the event is raised by hand.
    game.GetSpecialOfferProperties()->expireDate = CurrentGame::ServerTime().AddDays(1);
    ShopOffersManager::OnOffersChanged.Raise();
    Pass(1);
  }
  // Three seconds are left: after one the shop still shows the offer, after four it must have
  // dropped it while staying open.
  game.GetSpecialOfferProperties()->expireDate = CurrentGame::ServerTime().AddSeconds(3);
  Press("addHardCoinsButton");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Special offer"));
  Pass(3);
  EXPECT_FALSE(ScreenReader::Find("Special offer")) << "the shop goes on without it";
}
TEST_F(ShopRoadTest, AnOfferShowsWhatItHolds) {
  ASSERT_TRUE(ComesToCity());
  GameOfferProperties offer;
  offer.expireDate = CurrentGame::ServerTime().AddDays(1);
  int rolled = 0;
  for (const TarskShopItem& product : TarskShopItem::GetAll()) {
    // Products that guarantee no equipment are left out; rolled makes sure that the loop did not
    // skip them all.
    if (product.guaranteeEquipable.empty()) continue;
    SCOPED_TRACE(product.inGameItemName);
    offer.inApp1Id = product.inGameItemName;
    auto& window = QevWindow::Of<GameOfferWindow>();
    window.Open(offer);
    std::map<std::string, int> shown;
    // Several entries may share a sprite, so their numbers are added up. A sprite that is not
    // shown counts as 0.
    for (auto& kind : window.object->GetInChildren<GameOfferWindowContentWithScroll>()->Shown())
      shown[kind.sprite] += kind.number;
    EXPECT_EQ(shown["sword"], ChestRewardGenerator::GetNumberOfItemsInRewardChest(product));
    // What a chest holds is generated anew each time, so one draw would prove little. In all
    // thirty the pieces of equipment must be at least as many as the window promised.
    for (int draw = 0; draw < 30; ++draw) {
      auto found = ChestRewardGenerator::GenerateReward(product, 20, "", false, false);
      int worn = 0;
      for (auto& [kind, line] : found->GetRegisteredRewardIfExist<EquipableReward>()) worn += line->quantity;
      EXPECT_GE(worn, shown["sword"]);
    }
    window.Close(false);
    ++rolled;
  }
  EXPECT_GT(rolled, 0);
}
TEST_F(ShopRoadTest, AChestThatIsPaidForTakesNothingAwayThatThePlayerHasTurnedToMeanwhile) {
  ASSERT_TRUE(ComesToCity());
  CurrentGame::gameData->m_createUserDate = CurrentGame::gameData->m_createUserDate.AddDays(-6);
  ShopOffersManager::Instance->Initialize();
  // The backend now answers late, which leaves time to go elsewhere: the achievements are opened
  // one second after the payment, before the delay of 2 is over.
  game->Outside().backend.delay = 2;
  auto hasCome = [] { return RewardsManager::CountPendingRewards(false) > 0; };
  for (bool stays : {false, true}) {
    if (!stays) Press("xBtn");
    Pass(1);
    Press("offers");
    Pass(1);
    Press("buy");
    Pass(1);
    Press("pay");
    Pass(0.5);
    if (!stays) {
      QevWindow::CloseAll();
      Pass(0.5);
      Press("achievements");
    }
    ASSERT_TRUE(PassUntil(hasCome));
    Pass(1);
    // Whoever stayed sees the rewards window; whoever left keeps the achievements, and his reward
    // waits in the pending list.
    EXPECT_EQ(QevWindow::Of<MerchantRewardsWindow>().IsOpened(), stays);
    EXPECT_EQ(QevWindow::Of<QevAchievementWindow>().IsOpened(), !stays);
    QevWindow::CloseAll();
    // Without this, hasCome would be true at once in the second round, before its own purchase had
    // arrived.
    CurrentGame::Belongings().ClearAllPendingRewards();
    CurrentGame::gameData->GetSpecialOfferProperties()->expireDate = CurrentGame::ServerTime().AddDays(1);
    ShopOffersManager::OnOffersChanged.Raise();
  }
}
TEST_F(ShopRoadTest, WhoeverLosesTheConnectionBeforeHisPressIsNotToldOfAPayment) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  Press("addHardCoinsButton");
  Pass(1);
  // The shop is already open when the network goes, so the press on the price is what finds out.
  game->Outside().network.SetUp(false);
  Press("$1.99");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("The shop needs a connection."));
}
TEST_F(ShopRoadTest, WhoeverLeavesThePaymentOpenCanBuyAfterwards) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  // The first round leaves the payment unanswered and starts the game anew; the second buys the
  // same goods and must get its 200 coins.
  for (bool pays : {false, true}) {
    Press("addHardCoinsButton");
    Pass(1);
    Press("$1.99");
    Pass(1);
    int before = Held();
    if (pays) {
      Press("pay");
      EXPECT_TRUE(PassUntil([&] { return Held() == before + 200; }));
      EXPECT_TRUE(std::ranges::any_of(AudioSource::All(), [](auto& s) { return s->clip.Path() == "sounds/pay"; }));
    } else {
      // Held to tell the old game from the new one: last turns empty when the old GameFSM is gone,
      // and only then is the city waited for.
      Ref<GameFSM> last = GameFSM::Instance;
      GameFSM::Instance->startUp.RestartGame();
      ASSERT_TRUE(PassUntil([&] { return !last; }) && ReachesCity());
      Pass(1);
      EXPECT_EQ(Held(), before);
    }
  }
}
// Only at home it is known how far his school has come.
TEST_F(ShopRoadTest, TheFirstGladiatorOfAClassThatIsBoughtOnTheMapComesAtHomeAndWithHisRank) {
  ASSERT_TRUE(ComesToCity());
  BecomeGrown(15);
  ASSERT_TRUE(ComesToCity());
  Press("missions");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("cityBtn").has_value(); }));
  Pass(5);
  QevWindow::CloseAll();
  // This name hides the fixture's own game, which is why the purchases below are reached through
  // this->game.
  GameData& game = *CurrentGame::gameData;
  auto offer = std::make_shared<GameOfferProperties>();
  offer->id = offer->consumeId = "NewClass";
  offer->inApp1Id = "UnlockNewClass";
  offer->expireDate = CurrentGame::ServerTime().AddDays(1);
  game.SetSpecialOfferInfo(offer);
  // With nobody to ask, the purchase goes through without a press on pay.
  this->game->Outside().purchases.askPlayer = nullptr;
  QevWindow::Of<GameOfferWindow>().Open();
  Pass(1);
  Press("buy");
  Pass(5);
  // Bought, but on the map no gladiator is waiting yet; he appears after the way home, with a rank
  // above 0.
  EXPECT_FALSE(game.ThereIsAPendingFighterToHire());
  Press("cityBtn");
  ASSERT_TRUE(PassUntil([] {
    QevWindow::CloseAll();  // the city tells of its event first
    return CurrentGame::gameData->ThereIsAPendingFighterToHire();
  }));
  EXPECT_GT(CurrentGame::gameData->GetPendingFighterToHire()->lvlData.rank, 0);
}
}  // namespace
