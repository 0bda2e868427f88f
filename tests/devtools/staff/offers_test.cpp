/*
 * Takes offers from the configurator's form to what the player is offered. Some tests hand
 * contents straight to the table writer, the layout rules or the check of several offers; the
 * others work the form, where an offer has to be validated before it can be created, modified or
 * deleted. The form keeps what was not sent yet, so an empty unsent() is the sign that the server
 * has answered. The last tests disturb this order with deletions by others, early presses and lost
 * answers.
 */
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/OfferContentWindow.h"
#include "devtools/staff/OfferLayouts.h"
#include "devtools/staff/staff_fixture.h"
#include "engine/files/csv.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/ShopOffersManager.h"

namespace {
TEST_F(StaffTest, AnOfferIsWrittenDownAsATable) {
  ASSERT_TRUE(ComesToCity());
  GameOfferContent offer{.id = "shelf", .offerName = "Helmets"};
  offer.windowLayout = GameOffersWindowLayout::THREEOFFERS;
  // Two entries of the same rarity are added up in one column: 3 + 4 = 7 for the first offer. The
  // second has none of them and shows 0.
  offer.offer1.guaranteeEquipable = {{3, "Some/Table", Rarity::R2}, {4, "Some/Table", Rarity::R2}};
  // Of this path only the last part, "Consumable Training", goes into the table.
  offer.offer2.highlightedItem = {{5, "EquipableItems/Consumables/TRAINING/Consumable Training"}};
  CsvTable table(OfferConfiguratorScene::CreateCsv(offer));
  ASSERT_EQ(table.Rows(), 3u);
  EXPECT_EQ(table.At(0, "OfferId"), "shelf_1");
  EXPECT_EQ(table.At(0, "OfferName"), "Helmets");
  EXPECT_EQ(table.At(0, "ItemRarity2"), "7");
  EXPECT_EQ(table.At(1, "ItemRarity2"), "0");
  EXPECT_EQ(table.At(1, "HighlightedConsumable"), "Consumable Training");
  // The comma divides the name in the table: the part after it, with its space, lands in the
  // column that follows OfferName.
  offer.offerName = "Helmets, swords";
  EXPECT_EQ(CsvTable(OfferConfiguratorScene::CreateCsv(offer)).At(0, "NumberOfOffers"), " swords") << "as it is named";
  // The same contents make three rows in the one layout and a single row in this one, so the
  // layout and not the filled parts decides.
  offer.windowLayout = GameOffersWindowLayout::THREEOFFERSCROLL;
  EXPECT_EQ(CsvTable(OfferConfiguratorScene::CreateCsv(offer)).Rows(), 1u);
}

TEST_F(StaffTest, OffersThatPlayersHaveTogetherHoldTheSameForOneProduct) {
  ASSERT_TRUE(ComesToCity());
  std::vector<ShopOfferRule> offers{{.id = "first"}, {.id = "second"}};
  const std::string product = TarskShopItem::GetAll()[0].inGameItemName;
  // Both offers sell one product and have the same contents, which is allowed. Only the difference
  // made below turns it into a fault.
  for (ShopOfferRule& offer : offers) offer.products = {product};
  EXPECT_TRUE(OfferContentWindow::FindFaults(offers, {}).empty());
  // This makes two faults at once: the offers now differ, and "chest" is not in the empty list
  // handed over. Each must be reported once, the difference at the second offer.
  offers[0].offer = "chest";
  std::string wanted = "second: another offer has other contents for " + product;
  auto found = OfferContentWindow::FindFaults(offers, {});
  EXPECT_EQ(std::count(found.begin(), found.end(), wanted), 1);
  EXPECT_EQ(std::count(found.begin(), found.end(), "first: there is no offer chest"), 1);
}

TEST_F(StaffTest, AnOfferIsFilledOnlyWithWhatItsLayoutHasRoomFor) {
  ASSERT_TRUE(ComesToCity());
  // The page's function shares the scene, and the test keeps it as well to ask for unsent changes
  // at the end.
  auto scene = std::make_shared<OfferConfiguratorScene>();
  Panel::Open({"Offers", [scene] { return scene->Rows(); }});
  auto takes = [&](const std::string& layout) {
    PressIn("Layout", "Choose");
    PressIn(layout, "Take");
  };
  PressIn("Consumables", "Add");
  PressIn("Consumable", "Choose");
  PressIn("Chosen", "Add");
  Row("Forge stones").write("5");
  EXPECT_EQ(Row("Consumables").value(), "1 kind");
  // This layout has no room for consumables or forge stones. Their rows stay but offer nothing to
  // press, the 5 shows as 0, and writing it again is refused.
  takes("HIGHLITEDSTATUEBOOSTER");
  EXPECT_EQ(Row("Consumables").value(), "not in this layout");
  EXPECT_TRUE(Row("Consumables").buttons.empty());
  EXPECT_EQ(Row("Forge stones").value(), "0");
  EXPECT_THROW(Row("Forge stones").write("5"), Cheats::Fault);
  PressIn("Items", "Add");
  // Items have no room here either, yet their row keeps what was chosen, so that the staff can see
  // it and take it out.
  takes("UNLOCKCLASS");
  EXPECT_EQ(Row("Items").value(), "1 kind") << "it is wrong there, but not lost";
  // A count of 0 leaves an empty entry behind, which the validation then clears away: from 1 kind
  // to 0 kinds.
  Row("    R1").write("0");
  PressIn("Not validated yet", "Validate");
  EXPECT_EQ(Row("Items").value(), "0 kinds");
  takes("THREEOFFERS");
  PressIn("Highlighted item", "Add");
  // The second choice takes the place of the first, so the count stays at 1 though two things were
  // chosen.
  PressIn("Boost", "Choose");
  PressIn("Consumable", "Choose");
  PressIn("Chosen", "Add");
  EXPECT_EQ(Row("Highlighted item").value(), "1 kind") << "one is shown in large";
  EXPECT_EQ(scene->Unsent(), "The changes of this offer are");
}

TEST_F(StaffTest, ALayoutHoldsAnOfferToWhatItShows) {
  ASSERT_TRUE(ComesToCity());
  using Layout = GameOffersWindowLayout;
  using Recipe = ChestReward::ChestRewardInfo;
  const ChestReward::ItemOrLootTable thing{1, "Any"};
  // Each case gives a layout, the savings in percent, the contents and the number of faults. A
  // layout that shows the savings takes -5 as well as a positive number, while 0 means that none
  // are given.
  struct Case {
    Layout layout;
    int savings;
    Recipe recipe;
    size_t faults;
  } cases[] = {
      {Layout::CUSTOMOFFER, 0, {}, 1},
      {Layout::HIGHLITEDSTATUECONTENT, 0, {}, 4},  // equipment, a statue, something more, and what is saved
      {Layout::HIGHLITEDSTATUECONTENT,
       -5,
       {.guaranteeCustomizationWildCard = 1, .guaranteeEquipable = {thing}, .guaranteeStatues = {thing}},
       0},
      {Layout::HIGHLITEDSTATUEBOOSTER,
       10,
       {.hardCoinsContent = 5,
        .guaranteeEquipable = {thing},
        .guaranteeStatues = {thing},
        .guaranteeBoosters = {thing, thing}},
       1},
      {Layout::CUSTOMIZABLE, 0, {.hardCoinsContent = 1, .guaranteeCustomizationWildCard = 1}, 0},
      {Layout::THREEOFFERS, 0, {.highlightedItem = {thing}}, 1},  // of the second: the third is not looked at yet
  };
  for (const Case& c : cases) {
    // Only the first offer is filled, so the case of THREEOFFERS finds its fault in the empty
    // second one.
    GameOfferContent offer{.windowLayout = c.layout, .offer1 = c.recipe, .percentageOfSavings = c.savings};
    EXPECT_EQ(OfferLayouts::FindFaults(offer).size(), c.faults) << EnumName(c.layout);
  }
}

TEST_F(StaffTest, WhatAnOfferHoldsIsMarkedAsItsLayoutFindsIt) {
  ASSERT_TRUE(ComesToCity());
  using Layout = GameOffersWindowLayout;
  using Recipe = ChestReward::ChestRewardInfo;
  const ChestReward::ItemOrLootTable thing{1, "Any"};
  const Recipe booster{.hardCoinsContent = 5, .guaranteeBoosters = {thing}};
  // The same contents with one thing more, which the booster's layout has no place for.
  Recipe boosterAndWildcard = booster;
  boosterAndWildcard.guaranteeCustomizationWildCard = 1;
  // A kind can be right, wrong or neither. The hard coins are right with the booster alone; once
  // the wildcard is added they are neither, though they have not changed, and the wildcard is what
  // is wrong. The other layouts judge the same contents differently: for UNLOCKCLASS the wildcard
  // is neither.
  struct Case {
    Layout layout;
    Recipe recipe;
    const char* kind;
    bool isRight, isWrong;
  } cases[] = {
      {Layout::HIGHLITEDSTATUEBOOSTER, booster, "hardCoins", true, false},
      {Layout::HIGHLITEDSTATUEBOOSTER, booster, "consumables", true, false},  // right without any
      {Layout::HIGHLITEDSTATUEBOOSTER, boosterAndWildcard, "hardCoins", false, false},
      {Layout::HIGHLITEDSTATUEBOOSTER, boosterAndWildcard, "wildcards", false, true},
      {Layout::ITEMSSCROOL, {}, "statues", true, false},
      {Layout::ITEMSSCROOL, {}, "boosters", false, false},
      {Layout::UNLOCKCLASS, boosterAndWildcard, "wildcards", false, false},
      {Layout::UNLOCKCLASS, boosterAndWildcard, "boosters", true, false},
  };
  for (const Case& c : cases) {
    auto standing = OfferLayouts::Judge(c.layout, c.recipe, c.kind);
    EXPECT_EQ(standing.isRight, c.isRight) << EnumName(c.layout) << " " << c.kind;
    EXPECT_EQ(standing.isWrong, c.isWrong) << EnumName(c.layout) << " " << c.kind;
  }
}

TEST_F(StaffTest, AnOfferThatTheStaffHasWrittenIsMadeToPlayersAndChangesWithTheList) {
  ASSERT_TRUE(BothAreThere());
  const std::string product = TarskShopItem::GetAll()[0].inGameItemName;
  auto opens = [&](const std::string& page) { return OpensPage("What they are offered", page); };
  // Saves before the player's game starts again, so that what the test has set is still there.
  // Then it waits until the offer that is made has both the product and the expected coins; the
  // product alone could still carry old contents.
  auto comesWith = [&](int coins) {
    SaveGameManager::Instance->SaveGame(true);
    return PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }) && ComesToCity() && PassUntil([&] {
             auto offer = ShopOffersManager::GetOffer(false);
             return offer && offer->inApp1Id == product && TarskShopItem::Find(product)->hardCoinsContent == coins;
           });
  };
  auto own = std::make_shared<GameOfferProperties>();  // one of the game's, which gives way
  own->id = own->consumeId = "BeforePurchaseA";
  own->inApp1Id = "specialOfferBeforePurchaseA";
  // It has two days left, so if it is gone later, it gave way and did not just run out.
  own->expireDate = CurrentGame::ServerTime().AddDays(2);
  CurrentGame::gameData->SetSpecialOfferInfo(own);

  ASSERT_TRUE(opens("Offers"));
  PressIn("Layout", "Choose");
  PressIn("ITEMSSCROOL", "Take");
  Row("Name").write("Coins & blades");
  PressIn("Not validated", "Validate");
  EXPECT_FALSE(Has("Valid")) << "there is nothing in it";
  PressIn("Items", "Add");
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Create");
  // The id is made from the name: small letters, and one hyphen for all that stands between the
  // words.
  ASSERT_TRUE(PassUntil([] { return Row("Id").value() == "coins-blades"; }));

  ASSERT_TRUE(opens("Campaigns"));
  PressIn("", "New campaign");
  Row("Name").write("Present week");
  PressIn("Type", "Choose");
  PressIn("Offer", "Take");
  PressIn("", "New group");
  // The only group gets the whole chance, so the player is certain to be in it.
  Row("Group 0: chance").write("1");
  PressIn("Group 0", "Edit content");
  PressIn("", "New offer");
  PressIn("New", "Edit");
  Row("Id").write("present-week");
  PressIn("", "Add a product");
  PressIn(product, "Take");
  PressIn("What is in it", "Choose");
  // The campaign refers to the offer by the id after "#" and does not copy what is in it. The last
  // part of the test relies on that.
  PressIn("Coins & blades#coins-blades", "Take");
  Panel::Back();
  PressIn("Not validated", "Validate");
  PressIn("Valid", "OK");
  PressIn("Version", "Create");
  ASSERT_TRUE(PassUntil([] { return Has("Present week"); }));
  // A new campaign does not run yet. It has to be started, and the label "Stop" shows that this
  // has been answered.
  PressIn("Present week", "Start");
  ASSERT_TRUE(PassUntil([] { return Row("Present week").buttons[0].label == "Stop"; }));
  EXPECT_TRUE(comesWith(4321));
  EXPECT_GT(CampaignsManager::Instance->m_userSegmentationData->m_userCampaignProgress, 0)
      << "some are for those who came far";

  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  // This time only the offer changes and the campaign is left alone, so the 1234 coins can reach
  // the player only through the reference.
  ASSERT_TRUE(opens("Offers"));
  PressIn("Offer", "Choose");
  PressIn("Coins & blades#coins-blades", "Take");
  Row("Hard coins").write("1234");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Modify");
  ASSERT_TRUE(PassUntil([] { return Page()->unsent().empty(); }));
  EXPECT_TRUE(comesWith(1234));
}

TEST_F(StaffTest, OnlyTheOfferThatWasChosenIsDeleted) {
  ASSERT_TRUE(BothAreThere());
  std::vector<std::string> ids;
  auto reads = [&] {
    ids.clear();
    OfferConfiguratorScene::GetAllOffers([&](const auto& all) {
      for (const GameOfferContent& offer : all) ids.push_back(offer.id);
    });
    return PassUntil([&] { return !ids.empty(); });
  };
  ASSERT_TRUE(reads());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  // The comparison serves as an index: if the chosen offer is the first, this takes number 1,
  // otherwise number 0. The list therefore needs at least two offers.
  std::string chosen = Row("Id").value(), another = ids[chosen == ids[0]];
  // Tells whether the id is gone from the server's list afterwards. The first call writes another
  // offer's id into the form of the chosen one, and that must not be enough to delete it.
  auto deletes = [&](const std::string& id) {
    Row("Id").write(id);
    if (Has("Not validated")) PressIn("Not validated", "Validate");
    PressIn("", "Delete");
    PressIn("", "Yes");
    Pass(1);
    return reads() && std::ranges::find(ids, id) == ids.end();
  };
  EXPECT_FALSE(deletes(another)) << "its id alone stood there";
  EXPECT_TRUE(deletes(chosen));
}

TEST_F(StaffTest, AnOfferThatSomebodyElseHasDeletedDoesNotComeBackUnnoticed) {
  ASSERT_TRUE(BothAreThere());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  // Empties the whole list at the server after the form has read its offer, as another member of
  // the staff might.
  game->Outside().backend.Server().Serve(StaffDesk::Get().Id(), "SetTitleData",
                                         ToJson(SetTitleData{GameOfferContent::COLLECTION_NAME, "[]"}));
  PressIn("Valid", "Modify");
  Pass(1);
  // Modify finds nothing to modify and leaves the change unsent. Create, pressed on purpose, is
  // what brings the offer back.
  EXPECT_NE(Page()->unsent(), "");
  PressIn("Valid", "Create");
  Pass(1);
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, AnOfferIsChangedBackOnlyOnceTheServerHasAnsweredTheChange) {
  ASSERT_TRUE(BothAreThere());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  std::string before = Row("Hard coins").value();
  StaffsWay().delay = 1;
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Modify");
  // The form is back at the old value while 4321 is still on its way. Measured against the list as
  // first read this would be no change, and players would keep 4321; so it is refused now and has
  // to be sent after the answer.
  Row("Hard coins").write(before);
  PressIn("Not validated", "Validate");
  EXPECT_THROW(PressIn("Valid", "Modify"), Cheats::Fault);
  Pass(4);
  EXPECT_NE(Page()->unsent(), "") << "it passed for no change";
  PressIn("Valid", "Modify");
  Pass(4);
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, AnOfferWhoseAnswerGotLostIsSentAgain) {
  ASSERT_TRUE(BothAreThere());
  std::vector<GameOfferContent> all;
  auto reads = [&] {
    all.clear();
    OfferConfiguratorScene::GetAllOffers([&](const auto& offers) { all = offers; });
    return PassUntil([&] { return !all.empty(); });
  };
  ASSERT_TRUE(reads());
  size_t before = all.size();
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  // Each case sends lost, whose answer never comes, and then next: the same value again, another
  // one, and another one for an offer that is new.
  struct Case {
    const char *deed, *lost, *next;
  } cases[] = {{"Modify", "4321", "4321"}, {"Modify", "4322", "4323"}, {"Create", "4324", "4325"}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.next);
    // Without an id, Create makes a new offer instead of meeting the one that was chosen. The text
    // is compared as a std::string, since two plain pointers would be compared by address.
    if (c.deed == std::string("Create")) Row("Id").write("");
    Row("Hard coins").write(c.lost);
    PressIn("Not validated", "Validate");
    StaffsWay().delay = 1;
    PressIn("Valid", c.deed);
    Pass(1);  // the list has been read, and the new one is on its way
    game->Outside().network.SetUp(false);
    Pass(3);
    game->Outside().network.SetUp(true);
    ASSERT_NE(Page()->unsent(), "");
    Row("Hard coins").write(c.next);
    // Where next equals lost, nothing has changed since the last validation, so there may be
    // nothing to validate.
    if (Has("Not validated")) PressIn("Not validated", "Validate");
    PressIn("Valid", c.deed);
    Pass(4);
    EXPECT_EQ(Page()->unsent(), "");
    StaffsWay().delay = 0;
    ASSERT_TRUE(reads());
    // Create was pressed twice but may add only one offer, so the comparison adds 1 for it and 0
    // for Modify. It is the last case, so before still holds for those ahead of it.
    EXPECT_EQ(all.size(), before + (c.deed == std::string("Create")));
    EXPECT_EQ(std::to_string(std::ranges::find(all, Row("Id").value(), &GameOfferContent::id)->offer1.hardCoinsContent),
              c.next);
  }
}
}  // namespace
