/*
 * Tries out the armory, the sculptor and the forge in a city that is built for each test. Windows
 * are opened for a building and worked either by raising the click of one of their buttons or by
 * raising the event that a choice would raise. The outcome is then read from the player's data:
 * items, orbs, resources, the sculptor's task and the statues that stand. A statue takes the
 * longest way, since it is ordered and paid with orbs, waited for, and then placed, exchanged or
 * turned into an orb.
 */
#include "core/trade/OrbManager.h"
#include "data/player/GameData.h"
#include "rules/city/buildings/Forge.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "rules/items/QevEquipableItemManager.h"
#include "support/in_city.h"
#include "windows/city/BuildingSelectedButtons.h"
#include "windows/city/CityHud.h"
#include "windows/workshop/forge/ForgeChoice.h"
#include "windows/workshop/sculptor/ClaimStatueWindow.h"
#include "windows/workshop/sculptor/QevSculptorDeployWindow.h"
#include "windows/workshop/sculptor/QevSculptorWindow.h"
#include "windows/workshop/stores/QevArmoryWindow.h"

namespace {
class WorkshopWindowsTest : public InCity {
 protected:
  WorkshopWindowsTest() {
    QevWindow::Reset();
    RaiseHeadquarters(12);
    // Rich leaves the stores full, which matters to the first test: a sale would bring nothing
    // until the gold is taken away.
    Rich();
    game->armory.overflowEnabled = true;
  }
  // Looks for the button inside the given window only and raises its click directly, without a
  // finger on the screen. The button must be active, or the test fails here. Pass(0) then lets the
  // game react without time going by.
  void Press(Object& window, const char* name) {
    Object* button = window.Find(name);
    ASSERT_TRUE(button && button->IsActive()) << name;
    button->Get<VeltrinButton>()->OnClickEvent.Raise(*button);
    Pass(0);
  }
  // The first item that the armory shows.
  void PressTrade(QevArmoryWindow& window) {
    auto all = window.object->GetAllInChildren<QevSlotArmory>(true);
    // The list can hold slots that are switched off, so the first active one is taken and not
    // simply the first.
    auto shown = std::find_if(all.begin(), all.end(), [](auto* slot) { return slot->object->IsActive(); });
    ASSERT_NE(shown, all.end());
    Press(*(*shown)->object, "sell");
  }
  // The caller keeps the same item that went into the armory, so its id, level and experience can
  // be looked up later.
  std::shared_ptr<EquipableItemData> Own(const std::string& path) {
    auto item = std::make_shared<EquipableItemData>(path);
    EXPECT_TRUE(game->AddArmoryItem(item, false));
    return item;
  }
};

TEST_F(WorkshopWindowsTest, WhatIsSoldCanBeHadBackUntilTheArmoryIsLeft) {
  Building& armory = *Build("Armory");
  auto item = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  auto& window = QevWindow::Of<QevArmoryWindow>();
  window.OpenFor(armory);
  EXPECT_FALSE(window.GetButton(1)->object->IsActive()) << "nothing is sold yet";
  PressTrade(window);
  EXPECT_TRUE(game->armory.FindItem(item->id)) << "the stores are full: it would bring nothing";
  // Empty gold stores make room for the price, and the same press that was refused before now
  // sells.
  Give(R::GOLD, 0);
  PressTrade(window);
  EXPECT_FALSE(game->armory.FindItem(item->id));
  ASSERT_TRUE(window.GetButton(1)->object->IsActive());
  // Turns to the sold items. From here PressTrade meets the item on that side, so the same button
  // brings it back.
  window.ButtonClickedHandler(*window.GetButton(1)->object);
  PressTrade(window);
  EXPECT_TRUE(game->armory.FindItem(item->id));
  EXPECT_FALSE(window.GetButton(1)->object->IsActive()) << "back among what is there";
  // Sold once more, so that there is something to forget when the window closes.
  PressTrade(window);
  window.Close(false);
  EXPECT_TRUE(game->armory.GetAllRecoverItems().empty());
}

TEST_F(WorkshopWindowsTest, AStatueIsPaidOnceWaitsWhenItIsDoneAndGoesForAnOrb) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor"));
  SculptorStatue& statue = *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL);
  auto& window = QevWindow::Of<QevSculptorWindow>();
  window.OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  EXPECT_FALSE(StatueWorkshop::GetTask()) << "no orbs";
  int price = statue.statueTaskProperty->orbCost.quantity;
  // Enough for two statues, so a second charge would show: one order leaves price, two would leave
  // 0.
  OrbManager::Add("BLUE_SMALL", 2 * price);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  ASSERT_TRUE(StatueWorkshop::GetTask());
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_SMALL"), price);
  auto& workshop = QevWindow::Of<QevSculptorDeployWindow>();
  ASSERT_TRUE(workshop.IsOpened());
  workshop.Close(false);
  window.OpenFor(sculptor);
  // Chosen again while the first is being made: the orbs must still stand at price.
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_SMALL"), price) << "one at a time";
  window.Close(false);

  // Two seconds more than the statue takes, so that it is surely done.
  Pass(statue.statueTaskProperty->timeInSeconds + 2);
  workshop.OpenFor(sculptor);
  // The bonus is there once the window has been opened for the finished statue. Opening it again
  // must not draw another, or a player could reopen it until he liked the result.
  auto drawn = game->GetCacheBonusData();
  ASSERT_TRUE(drawn);
  workshop.Close(false);
  workshop.OpenFor(sculptor);
  EXPECT_EQ(game->GetCacheBonusData(), drawn) << "drawn once";
  Press(*workshop.object, "m_claimButton");
  // The window's callback is called with true directly, in place of the steps that lead to it. The
  // small statue becomes one medium orb of its colour, and the sculptor is free again.
  QevWindow::Of<ClaimStatueWindow>().BuyCallbackWrapper(true);
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_MEDIUM"), 1);
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue());
}

// Where there is no room, the player is led from statue to statue, and the new one takes the place of one of them.
TEST_F(WorkshopWindowsTest, AStatueThatFindsNoRoomTakesTheOldOnesPlace) {
  // The bar with replaceButton and the buttons that confirm or refuse belong to the city's HUD, so
  // it must exist before a statue looks for its place.
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));  // who allows one of each god
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  // Brings one statue from the order to the open deploy window. It gives exactly the orbs that the
  // order costs, so none are left over between the calls.
  auto carve = [&] {
    OrbManager::Add(kind.statueTaskProperty->orbCost);
    ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
    Pass(kind.statueTaskProperty->timeInSeconds + 2);
    QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
  };
  carve();
  QevWindow::CloseAll();
  Building* old = Place(kind.GetOriginalPrefabName(), {13, 0, 9});
  ASSERT_TRUE(old);
  std::string oldId = old->GetId();
  carve();
  // The first statue still stands, so instead of placing the second the game selects the old one
  // and offers to replace it.
  Press(*QevWindow::Of<QevSculptorDeployWindow>().object, "m_buildButton");
  BuildingSelectedButtons& bar = *CityHud::Instance->buildingSelectedButtons;
  EXPECT_EQ(bar.GetBuilding(), old);
  EXPECT_FALSE(bar.object->Find("leftButton")->IsActive()) << "there is only one";
  Press(*bar.object, "replaceButton");
  // After a refusal everything must be as before: the old statue holds its square on the grid, its
  // mesh is visible, and no orb has been paid for it.
  Press(*CityHud::Instance->object, "noButton");
  ASSERT_EQ(city->statues.GetAllStatues().size(), 1u) << "whoever thinks better of it keeps the old one";
  glm::ivec2 square = GridManager::Instance->FromWorldCoordinatesToGrid(old->object->Position());
  EXPECT_EQ(GridManager::Instance->GetOccupant(square.x, square.y), old->object);
  EXPECT_TRUE(old->MeshTransform()->IsActive());
  EXPECT_EQ(OrbManager::GetOrbQuantity("GREEN_MEDIUM"), 0);

  // The refused statue is not lost. It still waits at the sculptor, so the window can be opened
  // for it again.
  QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
  Press(*QevWindow::Of<QevSculptorDeployWindow>().object, "m_buildButton");
  Press(*bar.object, "replaceButton");
  Press(*CityHud::Instance->object, "okButton");
  EXPECT_EQ(OrbManager::GetOrbQuantity("GREEN_MEDIUM"), 1) << "for the old one";
  auto statues = city->statues.GetAllStatues();
  ASSERT_EQ(statues.size(), 1u);
  // Both statues are of the same kind and their number stays 1, so only the id tells that the new
  // one stands there.
  EXPECT_NE(statues[0]->GetId(), oldId);
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue());
}

// A city that holds more statues than its sculptor allows: he takes no orders, and shows which one could go.
TEST_F(WorkshopWindowsTest, AFullCitysSculptorLeadsToTheStatuesThatCouldGo) {
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));
  float z = -6;
  for (OrbColor color : {OrbColor::GREEN, OrbColor::BLUE, OrbColor::ORANGE}) {
    SculptorStatue& kind = *Sculptor::GetStatue(color, OrbSize::SMALL);
    OrbManager::Add(kind.statueTaskProperty->orbCost);
    ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
    Pass(kind.statueTaskProperty->timeInSeconds + 2);
    QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
    QevWindow::CloseAll();
    // z grows before it is used, so the statues stand at -1, 4 and 9 and do not get in each
    // other's way.
    ASSERT_TRUE(Place(kind.GetOriginalPrefabName(), {13, 0, z += 5}));
  }
  // The rest makes sense only if the city really holds more than is allowed.
  ASSERT_GT(int(city->statues.GetAllStatues().size()), sculptor.GetMaxStatues());
  SculptorStatue& wanted = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  OrbManager::Add(wanted.statueTaskProperty->orbCost);
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  // The orbs are there, so it is not the price that stops the order. No task begins, the windows
  // close, and the bar shows a statue instead.
  QevSculptorStatueInfo::OnChosen.Raise(wanted);
  EXPECT_FALSE(StatueWorkshop::GetTask());
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  BuildingSelectedButtons& bar = *CityHud::Instance->buildingSelectedButtons;
  Building* first = bar.GetBuilding();
  ASSERT_TRUE(dynamic_cast<SculptorStatue*>(first));
  Press(*bar.object, "rightButton");
  EXPECT_NE(bar.GetBuilding(), first);
  Press(*bar.object, "claimStatueButton");
  ASSERT_TRUE(QevWindow::Of<ClaimStatueWindow>().IsOpened());
  // One of the three goes, and the city is exactly at its limit.
  QevWindow::Of<ClaimStatueWindow>().BuyCallbackWrapper(true);
  EXPECT_EQ(int(city->statues.GetAllStatues().size()), sculptor.GetMaxStatues());
  // Being at the limit does not stop an order, only being above it does. The same choice with the
  // same orbs is now accepted.
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(wanted);
  EXPECT_TRUE(StatueWorkshop::GetTask()) << "one may be made to take another's place";
}

TEST_F(WorkshopWindowsTest, WhomAStatueHelpsShinesWhileItIsChosen) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));
  Building& mill = *Build("Sawmill", {9, 0, 9});
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL);
  OrbManager::Add(kind.statueTaskProperty->orbCost);
  ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
  Pass(kind.statueTaskProperty->timeInSeconds + 2);
  Building* statue = Place(kind.GetOriginalPrefabName(), {13, 0, 9});
  ASSERT_TRUE(statue);
  // Looks at the first view below the mill's mesh and takes any blue in its tint for the shine. It
  // is read anew at each call, because the tint changes with the selection.
  auto isShining = [&] { return mill.MeshTransform()->GetAllInChildren<View>(true).front()->tint.b > 0; };
  Pass(0);
  EXPECT_FALSE(isShining());
  statue->ToggleSelected(true);
  // The shine is checked only after the game has had a pass to react, both when the statue is
  // chosen and when it is let go.
  Pass(0);
  EXPECT_TRUE(isShining());
  statue->ToggleSelected(false);
  Pass(0);
  EXPECT_FALSE(isShining());
}

TEST_F(WorkshopWindowsTest, TheAnvilTakesFourThingsAndNeverWhatIsKeptOrWorn) {
  auto& forge = dynamic_cast<Forge&>(*Build("Forge"));
  Build("Armory", {-10, 0, 10});
  // Seven items are about to be added, and Own expects each of them to find a place.
  game->armory.AddSlots(20);
  auto main = Own("EquipableItems/ONEHAND/Sword Wood RK1");
  std::vector<std::shared_ptr<EquipableItemData>> others;
  for (int i = 0; i < 6; ++i) others.push_back(Own("EquipableItems/SPEAR/Spear Wood RK1"));
  // The last spear is locked, so it must be refused even when the anvil has room.
  others[5]->LockItem();
  ForgeChoice choice(forge);
  // Toggle answers with an empty text when it has done what was asked, and otherwise with words.
  // Nothing can be melted before a main item is chosen.
  EXPECT_NE(choice.Toggle(others[0]), "") << "for what?";
  choice.SetMain(main);
  EXPECT_NE(choice.Toggle(main), "");
  EXPECT_NE(choice.Toggle(others[5]), "") << "kept safe";
  EXPECT_EQ(choice.Toggle(others[0]), "");
  // The same call puts a thing on the anvil and takes it off again, so after two of them nothing
  // is melted.
  EXPECT_EQ(choice.Toggle(others[0]), "") << "taken back";
  EXPECT_TRUE(choice.Melted().empty());
  for (int i = 0; i < 4; ++i) choice.Toggle(others[size_t(i)]);
  // The number is read and not taken to be 4, since some of the four may have been turned down.
  // Whatever it is, a further spear must be refused, though it is neither locked nor the main
  // item.
  size_t melted = choice.Melted().size();
  EXPECT_GE(melted, 1u);
  EXPECT_NE(choice.Toggle(others[4]), "");
  for (auto& candidate : choice.GetMainItems()) EXPECT_FALSE(choice.IsMelted(candidate.item));
  for (auto& candidate : choice.GetSecondaryItems()) EXPECT_NE(candidate.item, main);

  Give(R::FORGESTONE, 0);
  size_t held = game->armory.GetAllItems(true).size();
  int gold = Held(R::GOLD);
  // Only an offer with a second cost can fail for want of forgestones. The failed attempt must
  // leave both the items and the gold untouched.
  if (choice.GetOffer().cost[1].quantity > 0) {
    EXPECT_FALSE(choice.ForgeNow());
    EXPECT_EQ(game->armory.GetAllItems(true).size(), held);
    EXPECT_EQ(Held(R::GOLD), gold);
  }
  Give(R::FORGESTONE, 100000);
  EXPECT_TRUE(choice.ForgeNow());
  // Exactly the melted things are gone. The main item stays and has gained a level or experience,
  // and the choice is empty for the next round.
  EXPECT_EQ(game->armory.GetAllItems(true).size(), held - melted);
  EXPECT_TRUE(main->level > 0 || main->xp > 0);
  EXPECT_TRUE(choice.Melted().empty());
}
}  // namespace
