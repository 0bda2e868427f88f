/*
 * Opens the windows of the armory, the storehouse and the forge for a rich player and checks,
 * after what he does, both what is shown and what the stores really hold. Items are put straight
 * into the game's stores, so a test decides what is owned before a window opens and reads it. Two
 * of the forge's tests use ForgeChoice without its window, since the rules for what may be melted
 * live there. Clicks are raised as events on the buttons, and answers or choices are partly given
 * by calling the handlers themselves.
 */
#include "data/player/GameData.h"
#include "rules/city/buildings/Forge.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/BoosterManager.h"
#include "support/in_city.h"
#include "windows/items/forge/QevForgeWindow.h"
#include "windows/items/stores/QevArmoryWindow.h"
#include "windows/items/stores/QevItemWindow.h"
#include "windows/items/stores/QevStorehouseConflictWindow.h"
#include "windows/items/stores/QevStorehouseWindow.h"
#include "windows/rewards/ApplyRewardsErrorsWindow.h"

namespace {
class ItemWindowsTest : public InCity {
 protected:
  // Windows are shared between tests, so they are reset before anything else. With overflow on, an
  // item that finds no free place is still taken in, and Own counts on that when there is no
  // armory or it is full.
  ItemWindowsTest() {
    QevWindow::Reset();
    RaiseHeadquarters(12);
    Rich();
    game->armory.overflowEnabled = true;
  }
  // The click is raised on the button itself and not at a point on the screen, so nothing else
  // would notice a hidden button. That is why it is checked here.
  void Press(Object& window, const char* name) {
    Object* button = window.Find(name);
    ASSERT_TRUE(button && button->IsActive()) << name;
    button->Get<VeltrinButton>()->OnClickEvent.Raise(*button);
    Pass(0);
  }
  // The first item that the armory shows.
  void PressTrade(QevArmoryWindow& window) {
    // Hidden slots are in this list too, so the first active one is looked for. The same "sell"
    // button takes an item back when the list of sold things is shown.
    auto all = window.object->GetAllInChildren<QevSlotArmory>(true);
    auto shown = std::find_if(all.begin(), all.end(), [](auto* slot) { return slot->object->IsActive(); });
    ASSERT_NE(shown, all.end());
    Press(*(*shown)->object, "sell");
  }
  std::shared_ptr<EquipableItemData> Own(const std::string& path) {
    auto item = std::make_shared<EquipableItemData>(path);
    EXPECT_TRUE(game->AddArmoryItem(item, false));
    return item;
  }
};

TEST_F(ItemWindowsTest, WhatIsSoldCanBeHadBackUntilTheArmoryIsLeft) {
  Building& armory = *Build("Armory");
  auto item = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  auto& window = QevWindow::Of<QevArmoryWindow>();
  window.OpenFor(armory);
  // This is the tab of what was sold, and it stays hidden as long as there is nothing to take
  // back.
  EXPECT_FALSE(window.GetButton(1)->object->IsActive()) << "nothing is sold yet";
  auto& closer = QevWindow::Of<QevItemWindow>();
  closer.Open(item);
  EXPECT_EQ(closer.object->Find("rank")->Get<Text>()->Says(), "Rank 1");
  closer.Close(true);
  PressTrade(window);
  EXPECT_TRUE(game->armory.FindItem(item->id)) << "the stores are full: it would bring nothing";
  // Answers yes to the question that the sale has raised. Until then the item must stay, because a
  // player with full stores would give it away for nothing.
  QevWindow::Of<ApplyRewardsErrorsWindow>().BuyCallbackWrapper(true);
  EXPECT_FALSE(game->armory.FindItem(item->id));
  // The change of this flag doesn't reach the open window by itself, so the grid is reloaded after
  // each change. The flag is static and has to be put back.
  CurrentGame::isSpectator = true;
  window.ReloadGrid();
  EXPECT_FALSE(window.GetButton(1)->object->IsActive()) << "a visitor can't take it back";
  CurrentGame::isSpectator = false;
  window.ReloadGrid();
  ASSERT_TRUE(window.GetButton(1)->object->IsActive());
  // From here on the window shows what was sold, so the next press takes the sword back.
  window.ButtonClickedHandler(*window.GetButton(1)->object);
  PressTrade(window);
  EXPECT_TRUE(game->armory.FindItem(item->id));
  EXPECT_FALSE(window.GetButton(1)->object->IsActive()) << "back among what is there";
  // With nothing left to take back the window shows what is owned again, and this press is a sale
  // once more. It gives the closing window something to forget.
  PressTrade(window);
  window.Close(false);
  EXPECT_TRUE(game->armory.GetAllRecoverItems().empty());
}

TEST_F(ItemWindowsTest, ASupplyThatThisGameDoesNotKnowStaysUnseenInTheStorehouse) {
  Building& storehouse = *Build("Storehouse");
  // No prefab belongs to this path, so no slot can show it. It must still be kept, as the count at
  // the end proves, and not be thrown away with the window.
  game->AddConsumableItem(std::make_shared<ConsumableItemData>("EquipableItems/Consumables/Forgotten"), false);
  auto& window = QevWindow::Of<QevStorehouseWindow>();
  window.OpenFor(storehouse);
  auto slots = window.object->GetAllInChildren<QevConsumableStorehouseSlotBase>(true);
  EXPECT_TRUE(std::ranges::none_of(slots, [](auto* slot) { return slot->object->IsActive(); }));
  window.Close(false);
  EXPECT_EQ(game->inventoryConsumable.GetAllItems(true).size(), 1u);
}

TEST_F(ItemWindowsTest, AQuestionAboutABoosterGoesWithTheStorehouse) {
  auto& window = QevWindow::Of<QevStorehouseWindow>();
  window.OpenFor(*Build("Storehouse"));
  // Calls the handler directly, as if the player had chosen a booster that clashes with another.
  // The question has no window of its own to return to, so it must close along with the
  // storehouse.
  QevConsumableStorehouseSlotBase::OnBoosterConflictSelected(
      *BoosterManager::GetBoosterPrefab("EquipableItems/Consumables/BOOSTER/Boost XP Low"));
  auto& question = QevWindow::Of<QevStorehouseConflictWindow>();
  EXPECT_TRUE(question.IsSeen());
  window.Close(false);
  EXPECT_FALSE(question.IsSeen());
}

TEST_F(ItemWindowsTest, WhatOverflowsTakesPlacesOfTheArmory) {
  auto& armory = dynamic_cast<Armory&>(*Build("Armory"));
  while (game->armory.GetAllOverflowItems().size() < 2) Own("EquipableItems/ONEHAND/Sword Wood RK1");
  auto& window = QevWindow::Of<QevArmoryWindow>();
  window.OpenFor(armory);
  // The two that overflow are counted within the places of the highest level and don't add two
  // more.
  EXPECT_EQ(int(window.object->GetAllInChildren<StorePlace>().size()), armory.GetMaxLevelCapacity());
}

TEST_F(ItemWindowsTest, TheAnvilTakesFourThingsAndNeverWhatIsKeptOrWorn) {
  auto& forge = dynamic_cast<Forge&>(*Build("Forge"));
  Build("Armory", {-10, 0, 10});
  game->armory.AddSlots(20);
  auto main = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  std::vector<std::shared_ptr<EquipableItemData>> others;
  // Four of them can fill the anvil, the fifth is the one too many and the sixth is locked.
  for (int i = 0; i < 6; ++i) others.push_back(Own("EquipableItems/SPEAR/Spear Wood RK1"));
  others[5]->LockItem();
  ForgeChoice choice(forge);
  // Toggle gives the reason for a refusal, or an empty text when it has put the item in or taken
  // it out.
  EXPECT_NE(choice.Toggle(others[0]), "") << "for what?";
  choice.SetMain(main);
  EXPECT_NE(choice.Toggle(main), "");
  EXPECT_NE(choice.Toggle(others[5]), "") << "kept safe";
  EXPECT_EQ(choice.Toggle(others[0]), "");
  EXPECT_EQ(choice.Toggle(others[0]), "") << "taken back";
  EXPECT_TRUE(choice.Melted().empty());
  // Answers are ignored here, because how many fit is measured afterwards and not assumed.
  // Whatever the number is, one more must not change it.
  for (int i = 0; i < 4; ++i) choice.Toggle(others[size_t(i)]);
  size_t melted = choice.Melted().size();
  EXPECT_GE(melted, 1u);
  choice.Toggle(others[4]);
  EXPECT_EQ(choice.Melted().size(), melted) << "there is no more room";
  for (auto& candidate : choice.GetMainItems()) EXPECT_FALSE(choice.IsMelted(candidate.item));
  for (auto& candidate : choice.GetSecondaryItems()) EXPECT_NE(candidate.item, main);

  // Locked after it was chosen, so Toggle had no chance to refuse it. The offer has to notice, and
  // LeaveOutKeptSafe drops just this one.
  choice.Melted()[0]->LockItem();
  EXPECT_TRUE(choice.GetOffer().refusal) << "kept safe since it was chosen";
  choice.LeaveOutKeptSafe();
  ASSERT_EQ(choice.Melted().size(), melted - 1);
  // Unlocked, it may fill the gap again. The number is then counted anew, since the sum after
  // forging depends on it.
  others[0]->UnlockItem();
  if (choice.Melted().size() < melted) choice.Toggle(others[0]);
  melted = choice.Melted().size();

  Give(R::FORGESTONE, 0);
  size_t held = game->armory.GetAllItems(true).size();
  int gold = Held(R::GOLD);
  // Applies just when forging costs something of the second resource. A forging that can't be paid
  // must leave both items and gold as they were.
  if (choice.GetOffer().cost[1].quantity > 0) {
    EXPECT_FALSE(choice.ForgeNow());
    EXPECT_EQ(game->armory.GetAllItems(true).size(), held);
    EXPECT_EQ(Held(R::GOLD), gold);
  }
  Give(R::FORGESTONE, 100000);
  EXPECT_TRUE(choice.ForgeNow());
  // What was melted is gone and the improved item remains, so 10 things with 4 melted would leave
  // 6. Points may turn into a level and leave no rest, so either of the two counts as progress.
  EXPECT_EQ(game->armory.GetAllItems(true).size(), held - melted);
  EXPECT_TRUE(main->level > 0 || main->xp > 0);
  EXPECT_TRUE(choice.Melted().empty());
}

TEST_F(ItemWindowsTest, WhatIsToBeMeltedStaysWhenAnotherItemIsToBecomeBetter) {
  auto& forge = dynamic_cast<Forge&>(*Build("Forge"));
  Build("Armory", {-10, 0, 10});
  auto good = Own("EquipableItems/ONEHAND/Sword Wood RK1"), nearlyDone = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  const auto& kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(good->objPath)->equipmentInfo;
  // One level and one point short of the best. The level has to be set first, because the points
  // still needed are worked out from it.
  nearlyDone->level = kind.maxForgeLevel - 1;
  nearlyDone->xp = ForgeWeaponSO::Load()->GetExpToNextLevelFromWeapon(*nearlyDone) - 1;
  ForgeChoice choice(forge);
  choice.SetMain(good);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(choice.Toggle(Own("EquipableItems/SPEAR/Spear Wood RK1")), "");
  choice.SetMain(nearlyDone);
  // A single spear would be enough for the new item, yet all three must stay chosen when the main
  // one changes.
  EXPECT_EQ(choice.Melted().size(), 3u);
}

TEST_F(ItemWindowsTest, NobodyLeavesTheForgeWhileItWorks) {
  Build("Armory", {-10, 0, 10});
  game->armory.AddSlots(20);
  auto main = Own("EquipableItems/ONEHAND/Sword Wood RK1"), other = Own("EquipableItems/SPEAR/Spear Wood RK1");
  Give(R::FORGESTONE, 100000);
  auto& window = QevWindow::Of<QevForgeWindow>();
  window.OpenFor(*Build("Forge"));
  // Raised as if both had been tapped. The order matters: the first becomes the item to improve
  // and the second is melted for it.
  for (auto& item : {main, other}) QevForgeItemBase::OnSelectedItemClick.Raise({.item = item, .canBeChosen = true});
  Press(*window.object, "forgeButton");
  ASSERT_TRUE(main->level > 0 || main->xp > 0);
  // The sword already has its gain, but the window is still showing the work and refuses to close
  // until the frames below have passed.
  EXPECT_FALSE(window.TryToClose());
  for (int i = 0; i < 60; ++i) world.Frame(STAGE_STEP);
  EXPECT_TRUE(window.TryToClose());
}

TEST_F(ItemWindowsTest, WhatTheForgeHasAddedIsReadBeforeAnythingIsPressed) {
  auto sword = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  auto& window = QevWindow::Of<QevItemWindow>();
  window.Open(sword, 0);
  Pass(0);
  // It dereferences what the search finds, so the button's presence is asserted before the first
  // use.
  auto isResting = [] { return VeltrinButton::IsResting(*ScreenReader::Find("closeButton")); };
  ASSERT_TRUE(ScreenReader::Find("closeButton"));
  EXPECT_FALSE(isResting()) << "nothing was added";
  // Both times the window is opened with 0 and just the sword's own level differs. The second time
  // there is a gain to read, so the button rests for a while and is back within 200 frames.
  sword->level = 10;
  window.Open(sword, 0);
  Pass(0);
  EXPECT_TRUE(isResting());
  for (int i = 0; i < 200; ++i) world.Frame(STAGE_STEP);
  EXPECT_FALSE(isResting());
}
}  // namespace
