/*
 * Checks which offer a player sees at a given time, what it contains, and how savings and tints
 * behave, all without a running game. The fixture puts its own player data and clock into the
 * static hooks of CurrentGame; a test moves the clock or changes the player, has the offers worked
 * out anew, and looks at the id that results. Hooks and contents that are static outlive a test,
 * so they are put back at the end.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/world/world.h"
#include "rules/items/loot/GenericLootTable.h"
#include "rules/looks/TintOffer.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/ShopOffersManager.h"

namespace {
using R = ResourceTypes;

// The world is declared before the two components that it creates, since members are built in the
// order of their declaration. The constructor's body runs after them, so it can already use the
// game and the resources.
class OffersTest : public testing::Test {
 protected:
  OffersTest() {
    CurrentGame::gameData = game;
    // The clock reads the member at each call, so Pass takes effect without setting it again.
    CurrentGame::serverClock = [this] { return now; };
    game->m_createUserDate = now;
    resources.Initialize(game);
  }
  ~OffersTest() override {
    // The hooks hold a pointer to this fixture and would outlive it if they were left in place.
    CurrentGame::gameData = nullptr;
    CurrentGame::serverClock = nullptr;
    ShopOffersManager::carnivalEnd = nullptr;
  }
  void SetHeadquarters(int level) {
    // The earlier house goes first, so the player has exactly one headquarters and the level can
    // be set again within a test.
    game->buildings.clear();
    auto house = std::make_shared<BuildingData>(0.0f, 0.0f, 0.0f, level, "Headquarters");
    game->buildings["hq"] = house;
  }
  // Initialize runs at each call, because offers are chosen and ended there for the present time
  // and player. An empty string stands for no offer.
  std::string Special() {
    offers.Initialize();
    auto offer = ShopOffersManager::GetOffer(false);
    return offer ? offer->id : "";
  }
  std::string Starter() {
    offers.Initialize();
    auto offer = ShopOffersManager::GetOffer(true);
    return offer ? offer->id : "";
  }
  // Does by hand what a completed purchase does: the product is registered with the player first,
  // then the listeners of the shop hear of it.
  void Buy(const char* product) {
    game->RegisterPurchase(product);
    TarskShopItem bought = *TarskShopItem::Find(product);  // with what it held when he ordered it
    ShopManager::OnStorePurchaseSuccesfull.Raise(bought, true, "T1");
  }
  void Pass(double days) { now = now.AddDays(days); }

  DateTime now = DateTime(2026, 5, 1, 12, 0, 0, DateKind::Utc);
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
  ShopOffersManager& offers = world.Create("Offers").Add<ShopOffersManager>();
};

TEST_F(OffersTest, TheStarterPackComesWithTheFourthHeadquartersOnceAndAgainOnlyWhenItWasNotTaken) {
  SetHeadquarters(3);
  EXPECT_EQ(Starter(), "");
  SetHeadquarters(4);
  EXPECT_EQ(Starter(), "StarterPack");
  // The pack is gone after 3.1 days and back 7 days later. Once bought, it does not return even
  // after 30 more.
  Pass(3.1);
  EXPECT_EQ(Starter(), "");
  Pass(7);
  EXPECT_EQ(Starter(), "StarterPack");
  Buy("StarterPack");
  EXPECT_EQ(Starter(), "");
  Pass(30);
  EXPECT_EQ(Starter(), "");
}

TEST_F(OffersTest, WhoNeverPaidIsOfferedOneAfterTheOtherAndWhoDidWhatGoesWithIt) {
  EXPECT_EQ(Special(), "");
  // Counted from the creation of the player, the first offer is there on day 6 and still on day
  // 6.5, gone on day 7.5, and the second is there on day 10.5.
  Pass(6);
  EXPECT_EQ(Special(), "BeforePurchaseA");
  Pass(0.5);
  EXPECT_EQ(Special(), "BeforePurchaseA");
  Pass(1);
  EXPECT_EQ(Special(), "");
  Pass(3);
  EXPECT_EQ(Special(), "BeforePurchaseB");
  // The product has a longer name than the offer that holds it; buying the former must mark the
  // latter as consumed.
  Buy("specialOfferBeforePurchaseB");
  EXPECT_EQ(Special(), "");
  EXPECT_TRUE(game->IsConsumableOfferConsumed("BeforePurchaseB"));
  // From here on the player has paid for a pack, and the offer that follows is picked by that
  // purchase.
  game->RegisterPurchase("hardCoinPack1");
  Pass(4);
  EXPECT_EQ(Special(), "AfterPack2");
}

TEST_F(OffersTest, AClockThatIsBehindWithoutTheServerTakesNoOfferAway) {
  Pass(10);
  EXPECT_EQ(Special(), "NeverPurchase");
  Pass(-5);
  // The offers are worked out once while the clock stands five days before the offer was made.
  // That must not drop it, or it would be missing when the clock is right again.
  Special();
  Pass(5);
  EXPECT_EQ(Special(), "NeverPurchase");
}

TEST_F(OffersTest, AClassIsOfferedWhileThePlayerLacksOneAndStaysTheSameForTheDay) {
  SetHeadquarters(4);
  game->RegisterPurchase("StarterPack");
  Pass(7.1);
  ASSERT_EQ(Special(), "NewClass");
  const auto* offered = ShopOffersManager::GetClass(*ShopOffersManager::GetOffer(false));
  ASSERT_TRUE(offered);
  EXPECT_FALSE(offered->comingSoon || FighterTypeUnlockSO::Get().IsTypeUnlock(offered->unlockGroup));
  // The class must be the same object within the day, since the player may have looked at it
  // already.
  Pass(0.9);
  EXPECT_EQ(ShopOffersManager::GetClass(*ShopOffersManager::GetOffer(false)), offered);
  SetHeadquarters(15);
  EXPECT_EQ(Special(), "") << "there is no other that can be had";
}

TEST_F(OffersTest, CarnivalOffersComeInThreeSizesForTheHeadquartersAndOnlyDuringACarnival) {
  SetHeadquarters(9);
  EXPECT_EQ(Special(), "");
  // Until this hook gives an end, no carnival is on and the same headquarters gets nothing.
  ShopOffersManager::carnivalEnd = [this] { return now.AddDays(9); };
  ASSERT_EQ(Special(), "Carnival2");
  auto products = ShopOffersManager::GetProducts(*ShopOffersManager::GetOffer(false));
  ASSERT_EQ(products.size(), 3u);
  EXPECT_EQ(products[2]->inGameItemName, "PremiumEventOfferTier2");
}

TEST_F(OffersTest, WhoBuysKeysHasADayAtLeastToOpenChestsWithThem) {
  SetHeadquarters(9);
  // The offer ends a day before the carnival: with 2.5 days left it lasts 1.5, so after 1.6 it is
  // gone.
  DateTime end = now.AddDays(2.5);
  ShopOffersManager::carnivalEnd = [&] { return end; };
  ASSERT_EQ(Special(), "Carnival2");
  EXPECT_EQ(ShopOffersManager::GetOffer(false)->expireDate, end.AddDays(-1)) << "not two days, as usual";
  Pass(1.6);
  EXPECT_EQ(Special(), "");
  Pass(2.8);
  end = now.AddDays(0.9);
  EXPECT_EQ(Special(), "") << "none begins in the last day";
  end = now.AddDays(9);
  ASSERT_NE(Special(), "");
  // An offer that is already running has to follow the new end, here to half a day from now.
  // Special is called for that effect alone.
  end = now.AddDays(1.5);  // the calendar has changed
  Special();
  EXPECT_EQ(ShopOffersManager::GetOffer(false)->expireDate, end.AddDays(-1));
}

TEST_F(OffersTest, ACarnivalsPackHoldsTheKeysAndTicketsOfTheOneThatIsOn) {
  SetHeadquarters(9);
  ShopOffersManager::carnivalEnd = [this] { return now.AddDays(9); };
  // This name hides the fixture's clock from here on. The hook above was written before it and
  // still reads the clock.
  std::string now;
  // The tag is read through a reference, so changing the string in the loop switches the carnival.
  GenericLootTable::liveEventTag = [&] { return now; };
  for (std::string carnival : {"WEEKEND", "CHRISTMAS", "VALENTINES", "ANNIVERSARY", "SUMMER", "HALLOWEEN"}) {
    now = carnival;
    ASSERT_EQ(Special(), "Carnival2");
    for (auto* pack : ShopOffersManager::GetProducts(*ShopOffersManager::GetOffer(false)))
      for (auto& part : pack->guaranteeResources) {
        auto* kind = dynamic_cast<ResourceReward*>(RewardSO::Load(part.reward));
        ASSERT_TRUE(kind) << part.reward;
        EXPECT_TRUE(EnumName(kind->resourceType).starts_with(carnival)) << part.reward;
      }
  }
  GenericLootTable::liveEventTag = nullptr;
}

TEST_F(OffersTest, HalfOfWhatIsEarnedIsPutAsideAndNothingOfWhatIsBought) {
  // The switch is static, so it is set before the component exists and does not depend on earlier
  // tests.
  HardCoinsSavingsController::SetSavingsState(false);
  auto& savings = world.Create("Savings").Add<HardCoinsSavingsController>();
  resources.TryAdd(R::HARD_COIN, 100, nullptr, false, true);
  EXPECT_EQ(savings.GetSavings(), 0) << "not switched on";
  HardCoinsSavingsController::SetSavingsState(true);
  struct {
    int earned;
    bool isPayment;
    int savings;
  } cases[] = {{100, false, 50}, {1, false, 51}, {500, true, 51}, {3, false, 52}, {5000, false, 2552}};
  // The sums are half of all that was earned unpaid, rounded up: 101 gives 51, 104 gives 52 and
  // 5104 gives 2552. The 500 that were paid for leave 51 as it is, and the first 100 do not count
  // later either.
  for (auto& c : cases) {
    resources.TryAdd(R::HARD_COIN, c.earned, nullptr, c.isPayment, true);
    EXPECT_EQ(savings.GetSavings(), c.savings) << c.earned;
  }
  HardCoinsSavingsController::SetSavingsState(false);
}
TEST_F(OffersTest, TintsAreSoldAUseAtATimeUntilOthersTakeTheirPlace) {
  auto offered = TintOffer::LoadOrGenerateOffer();
  ASSERT_EQ(offered.size(), 3u);
  EXPECT_EQ(offered[0]->m_tintType, TintType::Basic);
  EXPECT_EQ(offered[2]->m_tintType, TintType::Premium);
  EXPECT_FALSE(TintOffer::Buy(*offered[0])) << "without money";
  resources.SetResource(R::HARD_COIN, 300);
  // Two uses take 300 down to 50, so one costs 125. Both go into a single entry of the inventory.
  EXPECT_TRUE(TintOffer::Buy(*offered[0]));
  EXPECT_TRUE(TintOffer::Buy(*offered[0]));
  EXPECT_EQ(resources.GetResource(R::HARD_COIN), 50);
  ASSERT_EQ(game->inventoryOfTints.size(), 1u);
  EXPECT_EQ(game->inventoryOfTints[0].uses, 2);
  Pass(0.9);
  EXPECT_EQ(TintOffer::LoadOrGenerateOffer(), offered);
  // After 1.1 days in all the offer is replaced, and none of the old tints may come again at once.
  Pass(0.2);
  auto next = TintOffer::LoadOrGenerateOffer();
  for (auto* tint : next) EXPECT_EQ(std::count(offered.begin(), offered.end(), tint), 0) << tint->key;
  // Numbers that fit no tint must lead to a fresh offer.
  game->tintOffer = {{-1, 9999, 1}};
  EXPECT_EQ(TintOffer::LoadOrGenerateOffer().size(), 3u) << "a damaged save";
}

TEST_F(OffersTest, OffersOfTheServersCampaignGoBeforeTheOthers) {
  SetHeadquarters(4);
  world.Create("Campaigns").Add<CampaignsManager>();
  CampaignData campaign{.m_campaignId = "anniversary", .m_campaignType = CampaignTypes::Offer};
  // The rules arrive as JSON text. This one lasts 48 hours and then pauses for 300 days, so three
  // days later there is nothing.
  campaign.SaveCampaignRaffleGroup(
      0, R"([{"id": "Anniversary", "products": ["specialOfferAfterPack3"], "hours": 48, "pauseDays": 300}])", "All",
      false);
  campaign.m_isActive = true;
  game->m_userCampaignsData.m_campaignsData.push_back(campaign);
  EXPECT_EQ(Special(), "Anniversary");
  Pass(3);
  EXPECT_EQ(Special(), "") << "it was made once, and the next one pauses";
}

TEST_F(OffersTest, AClassBringsItsFirstGladiatorAlsoInAnOfferThatNamesNone) {
  ShopOfferRule rule{.id = "new-class", .products = {"UnlockNewClass"}};
  // The content names amethysts but no statue; the single statue expected below has to come from
  // the product's being a class.
  GameOfferContent content{.windowLayout = GameOffersWindowLayout::UNLOCKCLASS};
  content.offer1.hardCoinsContent = 150;
  rule.SetContents(content);
  ShopOfferRule::UseContents({rule});
  const TarskShopItem& sold = *TarskShopItem::Find("UnlockNewClass");
  EXPECT_EQ(sold.hardCoinsContent, 150);
  EXPECT_EQ(sold.guaranteeStatues.size(), 1u);
  // Contents are held statically, so the ordinary ones are put back for the tests that follow.
  ShopOfferRule::UseContents({});
}
}  // namespace
