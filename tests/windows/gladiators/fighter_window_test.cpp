/*
 * Plays through the gladiator's page and the windows around it: equipment, levels, skills,
 * potions, selling, names and looks. Most tests make a gladiator with Own, open his page by
 * pressing or directly, and then compare the player's data with what the screen shows. Changes
 * made behind an open page are followed by a wait, since the page has to notice them by itself.
 */
#include "at_gladiators.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/skills/SkillSelectionWindow.h"
#include "windows/gladiators/widgets/FighterDetailRow.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
constexpr const char* SWORD = "EquipableItems/ONEHAND/Sword Wood RK1";
constexpr const char* GILDED = "EquipableItems/ONEHAND/Sword Gold RK1";

class FighterWindowTest : public AtGladiators {
 protected:
  static int Power(const Gladiator& fighter) { return fighter->power; }
};

TEST_F(FighterWindowTest, WhatIsPutOnLeavesTheArmoryAndComesBack) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro");
  // Counted before the two swords are stored. With one of them worn the armory holds one more than
  // this, and with both back two more.
  size_t before = Data().armory.GetAllItems(true).size();
  auto wooden = Store(SWORD), gilded = Store(GILDED);
  Press("gladiators");
  Press("Varro");
  int bare = Power(varro);
  Press("rightItem");
  // Every item in the list has a button of this name, and the press takes the first.
  Press("SurfaceButton(Clone)");
  EXPECT_EQ(varro->GetItem(SlotType::RightWeapon), gilded) << "the stronger one stands first";
  EXPECT_GT(Power(varro), bare);
  EXPECT_EQ(Data().armory.GetAllItems(true).size(), before + 1);
  EXPECT_TRUE(Sees("Equipped"));
  Press("Equipped");
  EXPECT_EQ(varro->GetItem(SlotType::RightWeapon), nullptr);
  EXPECT_EQ(Power(varro), bare);
  EXPECT_EQ(Data().armory.GetAllItems(true).size(), before + 2);
  Press("rightItem");
  EXPECT_FALSE(Sees("Choose an item")) << "a second press on the place closes the list";
}

TEST_F(FighterWindowTest, ALevelIsTakenByHandAndItsSkillChosen) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro");
  BuildHouse("TrainingOneHand");
  // Without skills at the start, one skill at the end can only be the one that was chosen.
  varro->activeSkills.clear();
  // Three times what the next level needs, so that after one level has been taken the next is
  // already waiting, as the last check expects.
  varro->totalExperience = 3 * FighterLevels::GetTotalExpToNextLevel(*varro);
  Press("gladiators");
  Press("Varro");
  EXPECT_EQ(varro->lvlData.metaLvl, 0) << "nothing happens by itself";
  Press("promoteBtn");
  Press("multiResourcesButtonInstance");
  EXPECT_EQ(varro->lvlData.metaLvl, 0) << "learning takes its time";
  // Completes the learning at once instead of waiting for it. The level rises only here, not when
  // it was paid for.
  FinishWork(*varro);
  Pass(0.1);
  EXPECT_EQ(varro->lvlData.metaLvl, 1);
  EXPECT_FALSE(CanPress("close")) << "first the feast";
  // The choice of skills comes after the feast, so the test waits for the button itself rather
  // than for a fixed time.
  ASSERT_TRUE(PassUntil([] { return CanPress("Learn"); }));
  EXPECT_TRUE(Data().FighterHasPendingSkills(varro->id)) << "a new start would offer the same";
  Press("Learn");
  ASSERT_TRUE(PassUntil([&] { return !varro->activeSkills.empty(); }));
  // The pending choice is written down until a skill has been taken, and only then removed.
  EXPECT_FALSE(Data().FighterHasPendingSkills(varro->id));
  EXPECT_EQ(varro->activeSkills.size(), 1u);
  EXPECT_TRUE(PassUntil([] { return CanPress("multiResourcesButtonInstance"); })) << "the next level waits already";
}

TEST_F(FighterWindowTest, WhoLearnsALevelBeginsNothingElse) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro");
  BuildHouse("TrainingOneHand");
  ReadyForNextLevel(*varro);
  varro->training = 0;
  Press("gladiators");
  Press("Varro");
  for (const char* button : {"promoteBtn", "trainBtn"}) EXPECT_TRUE(CanPress(button)) << button;
  // Started without touching the page, which therefore has to lock both buttons by itself within
  // the 1.1 s that follow.
  ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(varro));
  Pass(1.1);
  for (const char* button : {"promoteBtn", "trainBtn"}) EXPECT_FALSE(CanPress(button)) << button;
  EXPECT_TRUE(CanPress("moreStatsBtn"));
}

TEST_F(FighterWindowTest, TrainingThatFadesTakesItsShareOfTheFiguresOnTheOpenPage) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro");
  varro->training = 10;
  Press("gladiators");
  Press("Varro");
  int trained = Power(varro);
  // The training is taken away while the page is open. No frame runs between RefreshPower and the
  // search for the figure, so the page must have written the lower number during the wait.
  varro->training = 0;
  Pass(1.1);
  FighterManager::RefreshPower(*varro);
  // Were the power unchanged, the search below would find the old figure and prove nothing.
  ASSERT_LT(Power(varro), trained);
  EXPECT_TRUE(Sees(std::to_string(Power(varro))));
}

TEST_F(FighterWindowTest, ATouchOnAKnownSkillTellsWhatItDoes) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1);
  ASSERT_FALSE(varro->activeSkills.empty());
  Press("gladiators");
  Press("Varro");
  EXPECT_FALSE(Sees("Skill points"));
  Press("button");
  EXPECT_TRUE(Sees("Skill points")) << "what it costs";
}

TEST_F(FighterWindowTest, ASkillThatWaitedIsLearntWhereTheGladiatorGrows) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1);
  // A gladiator of the first level without a skill still has a choice to make, and the promotion
  // page must offer it when opened directly.
  varro->activeSkills.clear();
  QevWindow::Of<FighterWindow>().OpenPromoteFighter(varro, false, false);
  ASSERT_TRUE(PassUntil([] { return CanPress("Learn"); }));
  Press("Learn");
  EXPECT_TRUE(PassUntil([&] { return !varro->activeSkills.empty(); }));
}

TEST_F(FighterWindowTest, FurtherStatsStandInPlainFiguresBelowTheMainOnes) {
  Own(FighterTypes::SWORD_SHIELD, "Varro");
  Press("gladiators");
  Press("Varro");
  Press("moreStatsBtn");
  // Pairs the first text of each row with the second and leaves out rows that have fewer than two.
  // Asking for a name that isn't there gives an empty text, so a missing row fails the
  // comparisons.
  std::map<std::string, std::string> rows;
  for (auto* row : World::Get().FindAll<FighterDetailRow>())
    if (auto texts = row->object->GetAllInChildren<Text>(); texts.size() > 1)
      rows[texts[0]->text.Get()] = texts[1]->text.Get();
  EXPECT_EQ(rows["Damage from behind"], "1.25");
  EXPECT_TRUE(rows["Critical chance"].ends_with('%'));
  EXPECT_FALSE(rows.contains("Attack"));
}

TEST_F(FighterWindowTest, AShortTouchTellsWhatAStatMeans) {
  Own(FighterTypes::SWORD_SHIELD, "Varro");
  Press("gladiators");
  Press("Varro");
  Press("what");
  EXPECT_TRUE(Sees("The higher it is, the more blows hit.")) << "the first is attack";
}

TEST_F(FighterWindowTest, EverySkillFitsOnItsCardInAllLanguages) {
  auto skills = Assets::LoadAll<SkillScriptableObject>("Skills");
  auto& window = QevWindow::Of<SkillSelectionWindow>();
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    // Shows the skills two at a time, as the window offers them: 0 with 1, then 2 with 3. The
    // window is closed after each pair so that the next one opens afresh.
    for (size_t i = 1; i < skills.size(); i += 2) {
      window.Open(0, [](auto&, int) {}, nullptr, {skills[i - 1], skills[i]});
      Pass(0.4);
      for (const std::string& fault : CheckLayout(*window.Get<Rect>()->GetCanvas()))
        ADD_FAILURE() << skills[i - 1]->ID() << ", " << skills[i]->ID() << " " << language << ": " << fault;
      window.Close(false);
    }
  }
}

TEST_F(FighterWindowTest, APotionHealsTheOneThatIsShown) {
  auto varro = Own(FighterTypes::SPEAR, "Varro"), nero = Own(FighterTypes::SPEAR, "Nero");
  // Both are of the same kind and equally hurt, so only being the one on the page sets Varro
  // apart.
  varro->normalizedHealth = nero->normalizedHealth = 0.3f;
  // Of the healing potions only those worth 0.5 are stocked. One of them lifts 0.3 to 0.8, which
  // is the bound checked below, while Nero must stay under 0.5.
  for (auto* kind : Assets::LoadAll<ConsumableItemPrefab>("EquipableItems/Consumables/HEALING"))
    if (kind->GetConsumableItemDefinition().value == 0.5f)
      Data().AddConsumableItem(std::make_shared<ConsumableItemData>(kind->path), false);
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(varro);
  Pass(0.5);
  Press("consumablesBtn");
  Press("50%");
  EXPECT_GE(varro->normalizedHealth, 0.8f);
  EXPECT_LT(nero->normalizedHealth, 0.5f);
  EXPECT_TRUE(Data().inventoryConsumable.GetAllItems(true).empty());
  Press("closeBtn");
  EXPECT_TRUE(CanPress("healBtn"));
}

TEST_F(FighterWindowTest, OneGladiatorAndWhatIsKeptSafeStayWhateverIsSold) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro"), nero = Own(FighterTypes::SPEAR, "Nero");
  varro->rarity = Rarity::R3;
  auto sword = std::make_shared<EquipableItemData>(GILDED);
  // Locked before it is put on, so that the sale has something to send back to the armory.
  sword->LockItem();
  varro->AddItem(sword, SlotType::RightWeapon);
  // The price is asked before the sale, while Varro is still owned, and is compared with the coins
  // afterwards.
  int coins = Held(ResourceTypes::HARD_COIN), price = FighterClasses::GetFighterPrice(*varro, true).front().quantity;
  int savings = Data().GetHardCoinsSavings();
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(varro);
  Pass(0.5);
  Press("sellBtn");
  EXPECT_TRUE(Sees("Only what you keep safe goes back to the armoury."));
  Press("resourcesButton");
  EXPECT_EQ(Data().fighters, std::vector<Gladiator>{nero});
  EXPECT_EQ(Data().armory.FindItem(sword->id), sword);
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), coins + price);
  // Half the price goes to the savings as well, rounded down by whole division: a price of 5 would
  // add 2.
  EXPECT_EQ(Data().GetHardCoinsSavings(), savings + price / 2);
  // Nero is the last one left, so he can't be sold and there is no arrow to another page.
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(nero);
  Pass(0.5);
  EXPECT_FALSE(CanPress("sellBtn"));
  EXPECT_FALSE(Sees("rightBtn")) << "there is nobody to go on to";
}

TEST_F(FighterWindowTest, ANameIsKeptAsItIsWritten) {
  auto varro = Own(FighterTypes::SPEAR, "Varro");
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(varro);
  Pass(0.5);
  Press("inputName");
  // The commas and spaces belong to the typed text and must survive both the reading of the script
  // and the saving of the name.
  EXPECT_EQ(Do("type \", the Great,\""), "");
  Press("OK");
  EXPECT_NE(varro->name.find(", the Great,"), std::string::npos) << varro->name;
  // With a single gladiator this text has to be his name exactly, commas included.
  EXPECT_EQ(Data().GetFightersName(), varro->name);
}

// With gladiators of all kinds on them, as the layouts' own test can't have them.
TEST_F(FighterWindowTest, EveryPageHoldsAtAllShapesAndLanguages) {
  // A long name at a high level strains the width of the page, and the second gladiator brings
  // another type and a refused promotion.
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Marcus Valerius Maximus", 22),
       nero = Own(FighterTypes::DUAL_WEAPON, "Nero", 9);
  varro->normalizedHealth = 0.4f;
  ReadyForNextLevel(*nero);
  // Comes before the training house, which it would otherwise remove from the player's buildings.
  RaiseHeadquarters(4);
  BuildHouse("TrainingDual");  // too small for Nero, as his page says
  for (auto* item : QevEquipableItemManager::Instance().GetWeapons(FighterTypes::SWORD_SHIELD, SlotType::LeftWeapon))
    Store(item->path);
  for (auto* kind : Assets::LoadAll<ConsumableItemPrefab>("EquipableItems/Consumables"))
    Data().AddConsumableItem(std::make_shared<ConsumableItemData>(kind->path), false);
  auto& window = QevWindow::Of<FighterWindow>();
  // The order matters: the pages for items and potions are reached by pressing buttons on Varro's
  // page, which the entry before them has opened.
  HoldsEverywhere({
      {"refused", [&] { window.OpenWithOwnedFighter(nero); }},
      {"detail", [&] { window.OpenWithOwnedFighter(varro); }},
      {"items", [&] { Press("leftItem"); }},
      {"potions", [&] { Press("consumablesBtn"); }},
      {"all stats", [&] { window.OpenMoreInfo(varro); }},
      {"way up", [&] { window.OpenEvolution(varro, true); }},
      {"promotion", [&] { window.OpenPromoteFighter(nero, false, true); }},
  });
}

TEST_F(FighterWindowTest, LooksThatCannotBePaidYetAreStillTriedOnAfterTheShop) {
  // One coin is too little for the new hair, so the first press on apply leads away from the looks
  // to the shop.
  Give(ResourceTypes::HARD_COIN, 1);
  auto& looks = QevWindow::Of<CustomizationWindow>();
  looks.OpenWithFighter(Own(FighterTypes::SPEAR, "Varro"), false);
  Pass(0.5);
  Press("Hair");
  Press("nextStyle");
  Press("apply");
  EXPECT_FALSE(looks.IsSeen());
  Do("press 4,700");  // beside the shop
  Pass(0.5);
  // Enough coins arrive only after the shop has been closed. The second press must then apply the
  // very style that was chosen before, without choosing it again.
  Give(ResourceTypes::HARD_COIN, 1000);
  Press("apply");
  Pass(0.5);
  // Once the style has been paid for there is nothing left to apply, so the button no longer
  // reacts.
  EXPECT_FALSE(CanPress("apply"));
  EXPECT_FALSE(ScreenReader::Find("Try a tint")) << "nothing was refused";
}
}  // namespace
