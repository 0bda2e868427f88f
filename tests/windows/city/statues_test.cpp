/*
 * Takes statues the whole way from the order to their place in the city. An order needs orbs and a
 * free sculptor and goes in through QevSculptorStatueInfo::OnChosen or straight through
 * StatueWorkshop::Build; then the statue's time passes, and it waits in the workshop until it is
 * claimed for an orb, cancelled or put down. StatueWorkshop holds that one statue and its task, on
 * which the windows and the bar over the sculptor depend. Clicks are raised on the buttons
 * themselves, and BuyCallbackWrapper(true) plays the player's agreement in ClaimStatueWindow.
 */
#include "core/trade/OrbManager.h"
#include "data/player/GameData.h"
#include "rules/city/QuickFinish.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "support/in_city.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/BuildingSelectedButtons.h"
#include "windows/city/CityHud.h"
#include "windows/city/statues/ClaimStatueWindow.h"
#include "windows/city/statues/QevSculptorDeployWindow.h"
#include "windows/city/statues/QevSculptorStatueSelectedWindow.h"
#include "windows/city/statues/QevSculptorWindow.h"

namespace {
class StatueWindowsTest : public InCity {
 protected:
  StatueWindowsTest() {
    QevWindow::Reset();
    RaiseHeadquarters(12);
    Rich();
  }
  // Raises the click on the button itself instead of touching the screen, then lets zero seconds
  // pass so that its effects can show. A failed ASSERT_TRUE leaves only this helper: the test goes
  // on without the click.
  void Press(Object& window, const char* name) {
    Object* button = window.Find(name);
    ASSERT_TRUE(button && button->IsActive()) << name;
    button->Get<VeltrinButton>()->OnClickEvent.Raise(*button);
    Pass(0);
  }
};

TEST_F(StatueWindowsTest, AStatueOfASeasonTellsHowMuchItHelpsTheCity) {
  auto& window = QevWindow::Of<QevSculptorStatueSelectedWindow>();
  auto bonusOf = [&](const char* statue) {
    window.OpenFor(*CityConstruction::FindTemplate(statue));
    return window.object->Find("bonus")->Get<Text>()->text.Get();
  };
  EXPECT_EQ(bonusOf("Decoration Statue Season Pass 1"), "+5% bonus");
  EXPECT_EQ(bonusOf("Decoration Statue Season Pass 5"), "+10% bonus") << "a tenth less to pay";
}

TEST_F(StatueWindowsTest, AStatueIsPaidOnceWaitsWhenItIsDoneAndGoesForAnOrb) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor"));
  SculptorStatue& statue = *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL);
  auto& window = QevWindow::Of<QevSculptorWindow>();
  window.OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  EXPECT_FALSE(StatueWorkshop::GetTask()) << "no orbs";
  int price = statue.statueTaskProperty->orbCost.quantity;
  // Enough for two, so that the second order below is refused because the sculptor is busy and not
  // for want of orbs: one price is spent, one is left.
  OrbManager::Add("BLUE_SMALL", 2 * price);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  ASSERT_TRUE(StatueWorkshop::GetTask());
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_SMALL"), price);
  auto& workshop = QevWindow::Of<QevSculptorDeployWindow>();
  ASSERT_TRUE(workshop.IsOpened());
  workshop.Close(false);
  window.OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_SMALL"), price) << "one at a time";
  window.Close(false);

  Pass(statue.statueTaskProperty->timeInSeconds + 2);
  workshop.OpenFor(sculptor);
  // Opening the workshop on a finished statue draws its bonus and keeps it in the game's data.
  // Were it drawn on each opening, a player could close and reopen the window until he liked it.
  auto drawn = game->GetCacheBonusData();
  ASSERT_TRUE(drawn);
  workshop.Close(false);
  workshop.OpenFor(sculptor);
  EXPECT_EQ(game->GetCacheBonusData(), drawn) << "drawn once";
  // A claimed statue is given up for one orb of the next size, BLUE_MEDIUM for a BLUE_SMALL one,
  // and leaves the workshop empty.
  Press(*workshop.object, "m_claimButton");
  QevWindow::Of<ClaimStatueWindow>().BuyCallbackWrapper(true);
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_MEDIUM"), 1);
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue());
}

TEST_F(StatueWindowsTest, AStatueThatWasFinishedForHardCoinsWaitsForItsPlaceLikeAnyOther) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor"));
  OrbManager::Add("GREEN_SMALL", 100);
  Give(ResourceTypes::HARD_COIN, 100);
  ASSERT_TRUE(StatueWorkshop::Build(sculptor, *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL)));
  ASSERT_TRUE(QuickFinish::Finish(StatueWorkshop::GetTask(), "Test"));
  // Finishing for hard coins ends the carving but must not remove the task, as that is what still
  // shows the statue.
  ASSERT_TRUE(StatueWorkshop::GetTask()) << "its sign stands over the sculptor";
  EXPECT_TRUE(StatueWorkshop::IsStatueReady());
  StatueWorkshop::GetTask()->ChangeStatus(Veltrin::TaskManaging::Status::COMPLETED, true);
  EXPECT_TRUE(ActionsOf(sculptor).second.ready) << "nothing else leads to it, and no other is begun before";
}

TEST_F(StatueWindowsTest, WorkOnAStatueThatNobodyKnowsAnyMoreKeepsNoSculptorBusy) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor"));
  SculptorStatue& statue = *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL);
  int price = statue.statueTaskProperty->orbCost.quantity;
  OrbManager::Add(statue.statueTaskProperty->orbCost);
  ASSERT_TRUE(StatueWorkshop::Build(sculptor, statue));
  // Forgets the statue but leaves the work on it. Opening the sculptor's window then clears that
  // away and gives the orbs back, which pays for the new order below.
  game->RemoveCacheStatueBuilding();
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  EXPECT_EQ(OrbManager::GetOrbQuantity("BLUE_SMALL"), price);
  QevSculptorStatueInfo::OnChosen.Raise(statue);
  EXPECT_TRUE(StatueWorkshop::GetSculptorStatue());
}

// The sculptor stays chosen while his windows are open.
TEST_F(StatueWindowsTest, TheWayToTheWorkshopIsOpenAsLongAsAStatueIsThere) {
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  OrbManager::Add(kind.statueTaskProperty->orbCost);
  city->selection.SelectBuildingManually(sculptor);
  // The bar takes up the new choice and the state of the workshop when the world runs, hence
  // Pass(0) before each look at the button.
  Pass(0);
  auto isOpen = [] {
    return CityHud::Instance->buildingSelectedButtons->object->Find("secondButton")
        ->Get<VeltrinButton>()
        ->IsInteractable();
  };
  EXPECT_FALSE(isOpen());
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(kind);
  QevWindow::CloseAll();
  Pass(0);
  EXPECT_TRUE(isOpen()) << "he works on it";
  QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
  // Cancelling asks first; the agreement in ClaimStatueWindow is what clears the workshop.
  Press(*QevWindow::Of<QevSculptorDeployWindow>().object, "m_cancelButton");
  QevWindow::Of<ClaimStatueWindow>().BuyCallbackWrapper(true);
  Pass(0);
  EXPECT_FALSE(isOpen()) << "there is nothing any more";
}

// He carves while his house grows, and both may be done when the player comes back.
TEST_F(StatueWindowsTest, WhoFetchesTheSculptorsUpgradeIsNotAskedToPayForTheStatueThatIsDoneToo) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor"));
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  OrbManager::Add(kind.statueTaskProperty->orbCost);
  ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
  ASSERT_TRUE(sculptor.UpgradeBuilding(1, false));
  // Both times added up, so that upgrade and statue are done whichever takes longer.
  // GetTimeCostInSeconds takes the level to start from: 0 for the first building, 1 for the way to
  // level 2.
  Pass(sculptor.GetTimeCostInSeconds(1) + kind.statueTaskProperty->timeInSeconds + 2);
  city->selection.SelectBuildingManually(sculptor);
  Finish(sculptor);
  ASSERT_EQ(sculptor.GetLevel(), 2);
  EXPECT_TRUE(ActionsOf(sculptor).works.empty()) << "nothing is left to finish";
  Pass(1);
  EXPECT_FALSE(sculptor.IsSelected()) << "the next tap leads to the statue's place";
}

TEST_F(StatueWindowsTest, AStatueThatFindsNoRoomWaitsOrTakesTheOldOnesPlace) {
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));  // who allows one of each god
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  // Orders one statue with just enough orbs, waits until it is done and opens the workshop on it.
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
  // Copied, since the old statue is gone when its id is compared at the end.
  std::string oldId = old->GetId();
  carve();
  // A statue of the same god already stands, so this one can't be placed: the workshop stays open
  // and the bar has no building.
  Press(*QevWindow::Of<QevSculptorDeployWindow>().object, "m_buildButton");
  EXPECT_TRUE(QevWindow::Of<QevSculptorDeployWindow>().IsOpened());
  BuildingSelectedButtons& bar = *CityHud::Instance->buildingSelectedButtons;
  EXPECT_FALSE(bar.GetBuilding());
  QevWindow::CloseAll();
  bar.UpdateButtonForReplaceStatue(city->statues.GetAllStatues(), kind);
  EXPECT_EQ(bar.GetBuilding(), old);
  EXPECT_TRUE(bar.object->Find("leftButton")->IsActive());
  // Replacing gives up the old statue at once, before the new one has a place. Saying no to the
  // place therefore leaves the city without statues and the new one in the workshop.
  Press(*bar.object, "replaceButton");
  EXPECT_EQ(OrbManager::GetOrbQuantity("GREEN_MEDIUM"), 1) << "for the old one";
  Press(*CityHud::Instance->object, "noButton");
  EXPECT_TRUE(city->statues.GetAllStatues().empty());
  ASSERT_TRUE(StatueWorkshop::GetSculptorStatue()) << "the new one waits for its place";

  QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
  Press(*QevWindow::Of<QevSculptorDeployWindow>().object, "m_buildButton");
  Press(*CityHud::Instance->object, "okButton");
  auto statues = city->statues.GetAllStatues();
  ASSERT_EQ(statues.size(), 1u);
  EXPECT_NE(statues[0]->GetId(), oldId);
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue());
}

// A city that holds more statues than its sculptor allows.
TEST_F(StatueWindowsTest, AFullCitysSculptorTakesNoOrdersUntilAStatueGoes) {
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));
  // Grows before it is used, so the three statues stand at z -1, 4 and 9 and don't share a spot.
  float z = -6;
  for (OrbColor color : {OrbColor::GREEN, OrbColor::BLUE, OrbColor::ORANGE}) {
    SculptorStatue& kind = *Sculptor::GetStatue(color, OrbSize::SMALL);
    OrbManager::Add(kind.statueTaskProperty->orbCost);
    ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
    Pass(kind.statueTaskProperty->timeInSeconds + 2);
    QevWindow::Of<QevSculptorDeployWindow>().OpenFor(sculptor);
    QevWindow::CloseAll();
    ASSERT_TRUE(Place(kind.GetOriginalPrefabName(), {13, 0, z += 5}));
  }
  ASSERT_GT(int(city->statues.GetAllStatues().size()), sculptor.GetMaxStatues());
  SculptorStatue& wanted = *Sculptor::GetStatue(OrbColor::GREEN, OrbSize::SMALL);
  OrbManager::Add(wanted.statueTaskProperty->orbCost);
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  // Above the limit the order is refused and the window stays open; the orbs for it are there, so
  // they aren't the reason.
  QevSculptorStatueInfo::OnChosen.Raise(wanted);
  EXPECT_FALSE(StatueWorkshop::GetTask());
  EXPECT_TRUE(QevWindow::Of<QevSculptorWindow>().IsOpened());
  QevWindow::CloseAll();
  BuildingSelectedButtons& bar = *CityHud::Instance->buildingSelectedButtons;
  bar.UpdateButtonForRemoveStatue(city->statues.GetAllStatues());
  Building* first = bar.GetBuilding();
  ASSERT_TRUE(dynamic_cast<SculptorStatue*>(first));
  Press(*bar.object, "rightButton");
  EXPECT_NE(bar.GetBuilding(), first);
  Press(*bar.object, "claimStatueButton");
  ASSERT_TRUE(QevWindow::Of<ClaimStatueWindow>().IsOpened());
  QevWindow::Of<ClaimStatueWindow>().BuyCallbackWrapper(true);
  // One of three has gone and the count equals the limit, which is therefore 2. At the limit,
  // unlike above it, the next order is taken.
  EXPECT_EQ(int(city->statues.GetAllStatues().size()), sculptor.GetMaxStatues());
  QevWindow::Of<QevSculptorWindow>().OpenFor(sculptor);
  QevSculptorStatueInfo::OnChosen.Raise(wanted);
  EXPECT_TRUE(StatueWorkshop::GetTask()) << "one may be made to take another's place";
}

TEST_F(StatueWindowsTest, WhomAStatueHelpsShinesWhileItIsChosen) {
  auto& sculptor = dynamic_cast<Sculptor&>(*Build("Sculptor", {-10, 0, -10}));
  Building& mill = *Build("Sawmill", {9, 0, 9});
  SculptorStatue& kind = *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL);
  OrbManager::Add(kind.statueTaskProperty->orbCost);
  ASSERT_TRUE(StatueWorkshop::Build(sculptor, kind));
  Pass(kind.statueTaskProperty->timeInSeconds + 2);
  Building* statue = Place(kind.GetOriginalPrefabName(), {13, 0, 9});
  ASSERT_TRUE(statue);
  // Reads the tint of the mill's first view; a blue part above zero means the glow is on.
  auto isShining = [&] { return mill.MeshTransform()->GetAllInChildren<View>(true).front()->tint.b > 0; };
  Pass(0);
  EXPECT_FALSE(isShining());
  statue->ToggleSelected(true);
  Pass(0);
  EXPECT_TRUE(isShining());
  statue->ToggleSelected(false);
  Pass(0);
  EXPECT_FALSE(isShining());
}
}  // namespace
