/*
 * Checks how newcomers join: statues are bought and opened, the gladiator inside is hired,
 * exchanged or sold, classes are bought in the shop, and heroes are won for tokens or hard coins.
 * Opening a statue uses it up and leaves one pending fighter in the player's data, who joins the
 * others when he is hired. Until that is decided he is presented again, and no other statue is
 * opened in his place. Most tests go through the residence's window with OpenWindow, press
 * openButton and then wait in ComeToChoice until the newcomer can be hired.
 */
#include "at_gladiators.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/heroes/HeroOffer.h"
#include "windows/gladiators/heroes/HeroesResidenceWindow.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/hiring/GladiatorsHiringWindow.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

namespace {
class HiringTest : public AtGladiators {
 protected:
  // The first statue on offer serves as the ordinary one in these tests. Owned asks for its count
  // afresh each time, so it can be compared before and after a press.
  static const StatueSO& Wood() { return *StatueOffer::GetStatues().front(); }
  static int Owned() { return StatueOffer::Of(Wood()).owned; }
  void SetUp() override {
    AtGladiators::SetUp();
    // Sets the statues on offer to zero, so that a test owns just those it gives itself. This has
    // to follow the base class's SetUp, which prepares the player's data.
    for (auto* statue : StatueOffer::GetStatues()) Data().SetStatues(statue->id, 0);
  }
  // From the residence, the only house that hires.
  void OpenWindow() {
    CityManager& city = *CityManager::Instance;
    Building* residence = city.entities.FindBuilding(UniqueBuildingTypes::GLADIATOR_RESIDENCE);
    // Builds a residence only if the city has none, so a test may call this repeatedly or after
    // building its own.
    city.selection.SelectBuildingManually(residence ? *residence : BuildHouse("GladiatorResidence"));
    Pass(0.6);
    Press("secondButton");
    city.selection.GoIdle();  // as after a tap beside it
  }
  void ComeToChoice() {
    // A failed ASSERT leaves this helper but not the test that called it, so the presses that
    // follow still run and may fail as well.
    ASSERT_TRUE(PassUntil([] { return CanPress("hireFighterButton"); }));
    Pass(0.5);
  }
};

TEST_F(HiringTest, TheCityCountsStatuesThatCanBeOpenedAndItsListSaysWhere) {
  // The statues are there from the start, but the city counts them only once the residence
  // provides a bed.
  Data().SetStatues(Wood().id, 2);
  Pass(1);
  EXPECT_FALSE(Sees("Gladiators 2")) << "there is no bed";
  BuildHouse("GladiatorResidence");
  Pass(1);
  EXPECT_TRUE(Sees("Gladiators 2"));
  Press("gladiators");
  EXPECT_TRUE(Sees("Free bed: hire at the Barracks"));
}

TEST_F(HiringTest, AStatueIsBoughtAndOpenedAndItsGladiatorGetsAName) {
  int price = StatueOffer::Of(Wood()).price;
  // The one coin on top shows that exactly the price is taken: it must be all that is left after
  // the purchase.
  Give(ResourceTypes::HARD_COIN, price + 1);
  OpenWindow();
  EXPECT_FALSE(CanPress("openButton")) << "none is owned";
  // This press only asks; resourcesButton confirms the question and pays.
  Press("hardButton");
  EXPECT_EQ(Owned(), 0) << "a slip of the finger would cost all that a new player has";
  Press("resourcesButton");
  EXPECT_EQ(Owned(), 1);
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), 1);
  Press("openButton");
  EXPECT_EQ(Owned(), 0);
  EXPECT_TRUE(Data().ThereIsAPendingFighterToHire());
  EXPECT_TRUE(Data().fighters.empty()) << "the player has not decided";
  ComeToChoice();
  Press("hireFighterButton");
  ASSERT_EQ(Data().fighters.size(), 1u);
  EXPECT_FALSE(Data().ThereIsAPendingFighterToHire());
  Press("inputText");
  // The proposed name has to be deleted first, or the typed one would be joined to it. Its length
  // is read once, before the first key, so a name of 5 letters gets 5 presses.
  for (size_t letters = Data().fighters.front()->name.size(); letters > 0; --letters)
    RunningGame::Press(Key::Backspace);
  EXPECT_EQ(Do("type \"Flamma\""), "");
  Press("okButton");
  Press("exitButton");
  EXPECT_EQ(Data().fighters.front()->name, "Flamma");
  EXPECT_TRUE(Sees("Flamma")) << "on its own page";
}

TEST_F(HiringTest, AStatueOfAClassIsNeverSoldButWaitsAmongTheOthersWhenItWasAPresent) {
  // This statue is not listed for sale. Owning one adds it to the list, and opening it takes it
  // out again, so the count goes from forSale to forSale + 1 and back.
  const StatueSO& shieldMaiden = *Assets::Load<StatueSO>("Statues/Fighter_Statue_SS_Female");
  size_t forSale = StatueOffer::GetStatues().size();
  Data().SetStatues(shieldMaiden.id, 1);
  EXPECT_EQ(StatueOffer::GetStatues().size(), forSale + 1);
  OpenWindow();
  auto statues = StatueOffer::GetStatues();
  // Presses once for each statue that stands before the wanted one; as the third in the list it
  // would take two presses. The statue must be in the list, as the walk has no other end.
  for (auto* other = &statues[0]; *other != &shieldMaiden; ++other) Press("nextBtn");
  EXPECT_FALSE(CanPress("hardButton"));
  Press("openButton");
  ASSERT_TRUE(Data().ThereIsAPendingFighterToHire());
  EXPECT_EQ(Data().GetPendingFighterToHire()->type, FighterTypes::SWORD_SHIELD);
  EXPECT_EQ(StatueOffer::GetStatues().size(), forSale);
}

TEST_F(HiringTest, TheStatueThatWasLookedAtLastIsFoundAgain) {
  // The first statue could be opened, which would be a reason to start there. The window must
  // still come back to the third, reached by two presses.
  Data().SetStatues(StatueOffer::GetStatues()[0]->id, 1);
  OpenWindow();
  EXPECT_FALSE(Sees("previousBtn")) << "before the first there is none";
  Press("nextBtn");
  Press("nextBtn");
  EXPECT_TRUE(Sees("Silver Statue"));
  QevWindow::CloseAll();
  OpenWindow();
  EXPECT_TRUE(Sees("Silver Statue")) << "though there is another one to open";
}

TEST_F(HiringTest, WhoStandsAtTheGateIsStillThereAfterANewStart) {
  Data().SetStatues(Wood().id, 2);
  OpenWindow();
  Press("openButton");
  // The id is kept instead of the fighter, as it can still be looked up in the player's data after
  // the new start.
  std::string id = Data().GetPendingFighterToHire()->id;
  ASSERT_TRUE(ComesToCity());
  // Of two statues one was opened: the new start neither gives it back nor takes the second.
  EXPECT_EQ(Owned(), 1);
  ComeToChoice();
  EXPECT_FALSE(CanPress("reopenButton")) << "its statue is forgotten";
  Press("hireFighterButton");
  EXPECT_TRUE(Data().GetFighter(id));
}

TEST_F(HiringTest, WhatWasPaidToSeeBeforehandIsSeenUntilTheNewcomerIsAtHome) {
  RaiseHeadquarters(SkillsRevealController::MIN_HQ_LEVEL_TO_REVEAL_SKILLS);
  Give(ResourceTypes::HARD_COIN, 1000);
  EXPECT_EQ(Do("cheat \"Newcomer\" \"" + Wood().name + "\""), "");
  ComeToChoice();
  Press("m_revealHardButton");
  Press("resourcesButton");  // of the question what it is
  Press("close");
  // Checked before hiring as well as after naming, so that a failure tells at which step the
  // revealed skills were lost.
  ASSERT_TRUE(Sees("reveal"));
  Press("hireFighterButton");
  Press("okButton");
  ASSERT_TRUE(CanPress("exitButton"));
  EXPECT_TRUE(Sees("reveal"));
}

TEST_F(HiringTest, NobodyAtTheGateIsLostToTheNextStatue) {
  // The second statue is the one that could be lost: it would be opened by mistake if the waiting
  // fighter were overlooked, and Owned would drop from 1 to 0.
  Data().SetStatues(Wood().id, 2);
  OpenWindow();
  Press("openButton");
  ComeToChoice();
  auto first = Data().GetPendingFighterToHire();
  // Another window is laid over the presentation and closed by a press beside it, which must not
  // close or change the choice below.
  Press("evolutionButton");
  Do("press 4,700");  // beside the window
  Pass(0.5);
  EXPECT_TRUE(CanPress("reopenButton")) << "the choice is as it was";
  QevWindow::CloseAll();
  // Nothing is pressed here: the wait succeeds only if the pending fighter is presented again
  // unasked.
  ComeToChoice();
  EXPECT_EQ(Data().GetPendingFighterToHire(), first) << "presented again by itself";
  EXPECT_TRUE(CanPress("reopenButton")) << "he may have been to the shop for it, and opened a chest there";
  QevWindow::CloseAll();
  OpenWindow();
  Press("openButton");
  EXPECT_EQ(Data().GetPendingFighterToHire(), first) << "whoever waits comes first";
  EXPECT_EQ(Owned(), 1);
  ComeToChoice();
  Press("hireFighterButton");
  EXPECT_TRUE(Data().GetFighter(first->id));
}

TEST_F(HiringTest, NobodyStepsOutBelowWhatWasJustPressed) {
  Data().SetStatues(Wood().id, 1);
  OpenWindow();
  Press("openButton");
  // The moment of his return is not fixed, so the press is tried after delays from 0 to 0.95
  // seconds in steps of 0.05. Whether it falls before or after he appears, one window must be open
  // at the end, not two.
  for (int i = 0; i < 20; ++i) {
    QevWindow::CloseAll();
    Pass(0.05 * i);  // he is presented again within a second
    Do("press \"gladiators\"");
    Pass(0.6);
    EXPECT_EQ(QevWindow::GetOpenedWindows(), 1) << "he would wait below for ever";
  }
}

TEST_F(HiringTest, ARecruitIsExchangedForTheDifferenceOrSold) {
  Data().SetStatues(Wood().id, 1);
  Give(ResourceTypes::HARD_COIN, 1000);
  OpenWindow();
  Press("openButton");
  ComeToChoice();
  auto first = Data().GetPendingFighterToHire();
  // Asked while the first recruit is still pending, because the price depends on him: it is the
  // full price of the statue less something for the one who leaves.
  int price = StatueOffer::OfferAnother(Wood(), *first).cost.front().quantity;
  EXPECT_LT(price, Wood().GetCurrentCost().quantity);
  Press("reopenButton");
  EXPECT_TRUE(Sees(first->name + " leaves for good")) << "he would be gone with one tap, or be taken for a second one";
  EXPECT_EQ(Data().GetPendingFighterToHire(), first);
  Press("resourcesButton");
  ComeToChoice();
  auto second = Data().GetPendingFighterToHire();
  EXPECT_NE(second->id, first->id);
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), 1000 - price);
  auto value = FighterClasses::GetFighterPrice(*second, true).front();
  // Read after the exchange has been paid, so that the later comparison holds even if his value is
  // in hard coins.
  int before = Held(value.type);
  Press("retireFighterButton");
  EXPECT_TRUE(Sees("Somebody has to stay.")) << "whoever has nobody keeps the first";
  Pass(5);
  // With a second gladiator in the school the recruit may go. Varro is also the one fighter
  // counted at the end, which shows that the recruit was not hired.
  Own(FighterTypes::SPEAR, "Varro");
  Press("retireFighterButton");
  Press("resourcesButton");
  Pass(1);
  EXPECT_EQ(Held(value.type), before + value.quantity);
  EXPECT_FALSE(Data().ThereIsAPendingFighterToHire());
  EXPECT_EQ(Data().fighters.size(), 1u);
  EXPECT_TRUE(Sees("openButton")) << "back at the statues";
}

TEST_F(HiringTest, NobodyComesWithoutABedUnlessHisClassWasBought) {
  Data().SetStatues(Wood().id, 1);
  // The loop below fills the beds: CanHireFighter gives an empty answer as long as there is room,
  // and the number of beds need not be known here.
  BuildHouse("GladiatorResidence");
  while (GladiatorCity::Get().CanHireFighter().empty()) Own(FighterTypes::SPEAR, "Sleeper");
  OpenWindow();
  EXPECT_FALSE(CanPress("openButton"));
  EXPECT_TRUE(CanPress("hardButton")) << "statues keep";
  const TarskShopItem& sold = *TarskShopItem::Find(UnlockGladiatorClassWindow::PRODUCT);
  // The statue that comes with the product has to be owned before PresentRecruit is called. The
  // recruit is then presented although the beds are full, which is refused for the ordinary statue
  // above.
  Data().SetStatues(Assets::Load<StatueSO>(sold.guaranteeStatues.front().itemOrPath)->id, 1);
  UnlockGladiatorClassWindow::PresentRecruit(sold);
  EXPECT_TRUE(Data().ThereIsAPendingFighterToHire()) << "any other statue would give a weaker one in his place";
  QevWindow::CloseAll();
  ComeToChoice();
  EXPECT_FALSE(CanPress("reopenButton")) << "his class was bought, and not just anybody";
}

TEST_F(HiringTest, AClassThatComesLateIsNotSoldTwice) {
  const auto& groups = FighterTypeUnlockSO::Get().GetUnlocksGroups();
  auto sold = std::ranges::find_if(groups, UnlockGladiatorClassWindow::IsForSale);
  // Without a class for sale there is no group to look at, and the iterator must not be followed.
  ASSERT_NE(sold, groups.end());
  // The window is opened before the class arrives, because it has to take its button away while
  // the player is looking at it.
  QevWindow::Of<PreviewGladiatorWindow>().Open(*sold);
  Pass(0.5);
  EXPECT_TRUE(CanPress("unlockClassButton"));
  FighterManager::UnlockGladiatorTypeByInApp(sold->unlockGroup);
  const TarskShopItem& item = *TarskShopItem::Find(UnlockGladiatorClassWindow::PRODUCT);
  Data().SetStatues(Assets::Load<StatueSO>(item.guaranteeStatues.front().itemOrPath)->id, 1);
  Pass(0.1);
  EXPECT_FALSE(CanPress("unlockClassButton"));
  // A class that is already unlocked opens no window, but the gladiator from its statue is
  // presented by now.
  QevWindow::Of<UnlockGladiatorClassWindow>().Open(*sold);
  EXPECT_FALSE(QevWindow::Of<UnlockGladiatorClassWindow>().IsOpened());
  EXPECT_TRUE(Data().ThereIsAPendingFighterToHire()) << "the gladiator who came with it";
}

TEST_F(HiringTest, AClassThatComesLateStepsOutOfItsOwnStatue) {
  const auto& groups = FighterTypeUnlockSO::Get().GetUnlocksGroups();
  auto sold = std::ranges::find_if(groups, UnlockGladiatorClassWindow::IsForSale);
  ASSERT_NE(sold, groups.end());
  // An ordinary statue is on show when the bought one arrives. The same openButton must then use
  // the bought one, so Wood stays at 1 and the other falls from 1 to 0.
  Data().SetStatues(Wood().id, 1);
  OpenWindow();
  FighterManager::UnlockGladiatorTypeByInApp(sold->unlockGroup);
  const TarskShopItem& item = *TarskShopItem::Find(UnlockGladiatorClassWindow::PRODUCT);
  const StatueSO& silver = *Assets::Load<StatueSO>(item.guaranteeStatues.front().itemOrPath);
  Data().SetStatues(silver.id, 1);
  Pass(0.5);
  Press("openButton");
  ASSERT_TRUE(Data().ThereIsAPendingFighterToHire());
  // A recruit from the ordinary statue could be less rare than this statue promises.
  EXPECT_GE(Data().GetPendingFighterToHire()->rarity, silver.minRarity);
  EXPECT_EQ(Owned(), 1);
  EXPECT_EQ(StatueOffer::Of(silver).owned, 0);
}

TEST_F(HiringTest, AClassKeepsItsFace) {
  // Each call makes a new example and completes its looks from the start, so equal digests mean
  // that the face is not drawn by chance.
  auto drawFace = [] {
    auto shown = PreviewGladiatorWindow::MakeExample(FighterTypeUnlockSO::Get().GetUnlocksGroups().front());
    FighterVisualAspectConfigurator::BodyOf(*shown)->CompleteSkinConfig(*shown);
    return shown->savableSkinConfig->Digest();
  };
  EXPECT_EQ(drawFace(), drawFace());
}

TEST_F(HiringTest, AHeroIsWonOverForTokensOrForWhatIsMissing) {
  auto offered = HeroOffer::GetHeroes();
  const HeroFigtherSO &first = *offered[0], &second = *offered[1];
  Own(FighterTypes::SPEAR, "Varro");
  Give(ResourceTypes::HARD_COIN, 100000);
  // Neither hero can be paid for at first. Then the first one's price is given with 7 to spare, so
  // a second charge would show in what is left.
  for (const HeroFigtherSO* hero : {&first, &second}) Give(hero->costToUnlockByResources.front().type, 0);
  auto price = first.costToUnlockByResources.front();
  Give(price.type, price.quantity + 7);
  auto& hall = QevWindow::Of<HeroesResidenceWindow>();
  hall.Open();
  Pass(0.5);
  auto pictures = hall.object->GetAllInChildren<Thumbnail>();
  EXPECT_EQ(pictures[0]->grey, 0);
  EXPECT_EQ(pictures[1]->grey, 1) << "out of reach";
  Press("Recruit");
  EXPECT_TRUE(first.isUnlocked());
  EXPECT_EQ(Held(price.type), 7) << "paid once";
  EXPECT_FALSE(Data().ThereIsAPendingFighterToHire());
  EXPECT_FALSE(HeroOffer::Unlock(first)) << "there is only one";
  ASSERT_TRUE(PassUntil([] { return CanPress("exitButton"); })) << "presented at once";
  QevWindow::CloseAll();

  // Without enough tokens the direct way is refused. The preview window offers the other one,
  // where hard coins make up for what is missing.
  EXPECT_FALSE(HeroOffer::Unlock(second));
  QevWindow::Of<PreviewGladiatorWindow>().Open(second);
  Pass(0.5);
  Press("unlockHeroButton");
  Press("hardButton");
  EXPECT_TRUE(second.isUnlocked());
  EXPECT_LT(Held(ResourceTypes::HARD_COIN), 100000);
}

TEST_F(HiringTest, ANewHerosSkillsAppearOneByOne) {
  auto& window = QevWindow::Of<GladiatorPresentationWindow>();
  window.Open(PreviewGladiatorWindow::MakeExample(*HeroOffer::GetHeroes().front()), false, nullptr, false, true);
  auto places = window.object->GetAllInChildren<FighterDetailSkill>();
  ASSERT_EQ(places.size(), 5u);
  // The scale tells how far a skill has appeared: 0 is hidden and 1 is full size. When the first
  // of the five is complete the last must have hardly begun, and by the time the player can leave
  // it must be complete too.
  auto size = [&](int i) { return places[size_t(i)]->object->LocalScale().x; };
  ASSERT_TRUE(PassUntil([&] { return size(0) == 1; }));
  EXPECT_LT(size(4), 0.1f);
  ASSERT_TRUE(PassUntil([] { return CanPress("exitButton"); }));
  EXPECT_EQ(size(4), 1);
}

TEST_F(HiringTest, WhoeverLooksQuicklyFromHeroToHeroSeesTheLastOneAndFindsTheHallAsItWas) {
  auto heroes = HeroOffer::GetHeroes();
  auto& hall = QevWindow::Of<HeroesResidenceWindow>();
  auto& preview = QevWindow::Of<PreviewGladiatorWindow>();
  auto look = [&](int i) { preview.Open(*heroes[i]); };
  // The name of the window is part of the key, so the same hero has separate pictures in the hall
  // and in the preview. The lookup relies on MakeExample giving a hero the same id each time.
  auto pictureIn = [&](const QevWindow& window, int i) {
    return ThumbnailManager::Instance().Find(PreviewGladiatorWindow::MakeExample(*heroes[i])->id + "HERO" +
                                             window.object->name);
  };
  hall.Open();
  Pass(1);
  ASSERT_TRUE(pictureIn(hall, 0));
  // A copy of the size, taken before the preview draws the same hero, to show later that the
  // hall's picture was not resized or replaced by another size.
  const vec2 before = pictureIn(hall, 0)->Size();
  look(0);
  Pass(1);
  // No time passes between the two, so the second hero's picture is still being asked for when the
  // first is wanted again. It must not turn up afterwards.
  look(1), look(0);
  Pass(1);
  EXPECT_TRUE(pictureIn(preview, 0) && !pictureIn(preview, 1));
  Press("close");
  Pass(1);
  ASSERT_TRUE(pictureIn(hall, 0));
  EXPECT_EQ(pictureIn(hall, 0)->Size(), before);
}

TEST_F(HiringTest, EveryPageHoldsAtAllShapesAndLanguages) {
  Data().SetStatues(Wood().id, 2);
  RaiseHeadquarters(4);
  auto& presentation = QevWindow::Of<GladiatorPresentationWindow>();
  // Rolled once and shared by both pages below, so that they show the same gladiator in every
  // shape and language.
  auto recruit = StatueOffer::Roll(Wood());
  auto show = [&](bool isKnown) {
    QevWindow::CloseAll();
    presentation.Open(recruit, isKnown, nullptr, false, false);
  };
  // Each entry pairs a name with the steps that bring its page up. The recruit's page also waits
  // for the choice, as its buttons cannot be pressed before that.
  HoldsEverywhere({
      {"statues", [&] { QevWindow::Of<GladiatorsHiringWindow>().Open(); }},
      {"class",
       [&] { QevWindow::Of<PreviewGladiatorWindow>().Open(FighterTypeUnlockSO::Get().GetUnlocksGroups().front()); }},
      {"hero", [&] { QevWindow::Of<PreviewGladiatorWindow>().Open(*HeroOffer::GetHeroes().front()); }},
      {"heroes", [&] { QevWindow::Of<HeroesResidenceWindow>().Open(); }},
      {"recruit", [&] { show(false), ComeToChoice(); }},
      {"shown", [&] { show(true); }},
  });
}
}  // namespace
