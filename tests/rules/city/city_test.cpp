/*
 * Runs a whole city in the InCity fixture and checks building, paying, producing, selecting,
 * placing, saving and visiting from outside. Place puts up a construction that is still under way,
 * Build hands over one that already stands, Pass moves the clock, and Finish does what the player
 * does when the time is over. Give sets a stock to an amount and Held reads it. Restart leaves the
 * city and enters it again from the game data, so pointers to buildings from before it must be
 * looked up anew. AskingScreen stands in for the player wherever the city has a question.
 */
#include "data/storage/SaveGameManager.h"
#include "engine/input/input.h"
#include "engine/sound/source.h"
#include "rules/city/QuickFinish.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/buildings/ItemStores.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/levels/HealingTaskProperty.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/rewards/RewardsRegistry.h"
#include "support/in_city.h"

namespace {
using Veltrin::TaskManaging::Status;

TEST_F(InCity, ANewGameBeginsWithItsHeadquarters) {
  Building* hq = city->entities.FindBuilding("Headquarters");
  ASSERT_TRUE(hq);
  EXPECT_EQ(hq->GetLevel(), 1);
  EXPECT_EQ(CityTotals::GetHqLevel(), 1);
  Restart();
  // Entering again must find the saved headquarters and not add a second one, so one record stays
  // one record.
  EXPECT_EQ(game->buildings.size(), 1u);
  EXPECT_TRUE(city->entities.FindBuilding("Headquarters"));
}

TEST_F(InCity, AConstructionIsPaidAtOnceAndStandsWhenItsTimeIsOver) {
  Give(R::GOLD, 500);
  Building* mill = Place("Sawmill");
  ASSERT_TRUE(mill);
  // The index is the level the building has now: 0 is the step from nothing to level 1, here and
  // in GetTimeCostInSeconds.
  int cost = mill->GetLevelCosts(0).back().quantity;
  ASSERT_GT(cost, 0);
  EXPECT_EQ(Held(R::GOLD), 500 - cost);
  EXPECT_EQ(mill->GetLevel(), 0);
  // One second more than needed, so that the level staying at 0 cannot be blamed on the clock.
  Pass(mill->GetTimeCostInSeconds(0) + 1);
  EXPECT_EQ(mill->GetLevel(), 0) << "it waits for the player";
  Finish(*mill);
  EXPECT_EQ(mill->GetLevel(), 1);
  EXPECT_GT(CityTotals::GetCityTotalXP(), 0);
}

TEST_F(InCity, ACityIsTheSameAfterItWasLeft) {
  Rich();
  Building* mill = Place("Sawmill", {9, 0, 9});
  // The id is what outlives the restart. The pointer does not, which is why mill is fetched again
  // by it below.
  std::string id = mill->GetId();
  vec3 place = mill->object->Position();
  // Taken before the restart, so that the wait is measured against what was promised when the work
  // began.
  double time = mill->GetTimeCostInSeconds(0);
  Restart();
  mill = dynamic_cast<Building*>(city->entities.GetEntity(id));
  ASSERT_TRUE(mill);
  EXPECT_EQ(mill->object->Position(), place);
  EXPECT_TRUE(mill->IsUpgradeActive());
  Pass(time + 1);
  Finish(*mill);
  EXPECT_EQ(mill->GetLevel(), 1);
}

TEST_F(InCity, WorkIsFinishedForWhatIsLeftOfItAndOnlyOnce) {
  Rich();
  Give(R::HARD_COIN, 1000);
  Building* mill = Place("Sawmill");
  auto task = mill->GetActiveTask(TaskTypes::UPGRADE).front();
  // The price is read before the work is finished, because afterwards there is nothing left to put
  // a price on.
  int price = QuickFinish::OfferFinish(*task).cost.at(0).quantity;
  EXPECT_GT(price, 0);
  EXPECT_TRUE(QuickFinish::Finish(task, "Test"));
  EXPECT_EQ(mill->GetLevel(), 1);
  // The same task a second time is refused, and the balance below shows that the refusal costs
  // nothing: 1000 less one price.
  EXPECT_FALSE(QuickFinish::Finish(task, "Test"));
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - price);

  // Before a fight, where nobody's home stands.
  auto fighter = game->fighters.emplace_back(std::make_shared<FighterData>());
  fighter->id = "away", fighter->training = 3;
  // The date lies one second ahead. To be more than 600 seconds ahead afterwards, finishing must
  // push it back by about the length of the training that was skipped.
  fighter->SetTrainingLostDate(now.AddSeconds(1));
  auto training = std::make_shared<Veltrin::TaskManaging::Task>();
  // The target is named by the id of the fighter's data alone. No CityFighter is created for him,
  // so finishing has to work without one.
  training->type = TaskTypes::TRAINING, training->targetId = fighter->id, training->lengthInSeconds = 600;
  training->SetStartDate(0);
  EXPECT_TRUE(QuickFinish::Finish(training, "Test"));
  EXPECT_GT(fighter->GetTrainingLostDate(), now.AddSeconds(600)) << "it lasts as long as at home";
  fighter->normalizedHealth = 0;
  EXPECT_FALSE(QuickFinish::Heal(*fighter)) << "there is no infirmary";
  // Just a record in the game data, with no building in the scene. The healing offer takes the
  // infirmary's level from that record, so changing the level here is enough to change the time.
  auto infirmary = std::make_shared<BuildingData>();
  game->AddBuilding("Infirmary", infirmary);
  float first = QuickFinish::OfferHealing(*fighter).seconds;
  EXPECT_GT(first, 0);
  infirmary->level = 8;
  EXPECT_LT(QuickFinish::OfferHealing(*fighter).seconds, first) << "a better one heals sooner";
  // Back to the level at which the first time is reached again, so that the bonus is the one
  // difference between the two offers.
  infirmary->level = 1;
  game->SetImVIP(true);
  EXPECT_FLOAT_EQ(QuickFinish::OfferHealing(*fighter).seconds, first * GameData::VIP_HEALING_TIME_BONUS);
  game->SetImVIP(false);
  int held = Held(R::HARD_COIN);
  EXPECT_TRUE(QuickFinish::Heal(*fighter));
  EXPECT_FALSE(QuickFinish::Heal(*fighter)) << "paid once";
  // Health is a share from 0 to 1, so 1 means fully healed.
  EXPECT_EQ(fighter->normalizedHealth, 1);
  EXPECT_LT(Held(R::HARD_COIN), held);
}

TEST_F(InCity, ABuildingThatGrowsAtOnceCostsItsResourcesAndEndsWhatIsInTheWayForHardCoinsAlone) {
  Rich();
  RaiseHeadquarters(5);
  // The mill stands at level 1 and the marketplace is still being built, so it is in the way of
  // the mill's next level. The price therefore covers both.
  Building *mill = Build("Sawmill"), *other = Place("Marketplace", {-9, 0, 9});
  int wood = Held(R::WOOD), price = city->construction.OfferUpgradeNow(*mill).cost.at(0).quantity;
  // One coin short has to change nothing at all: the mill is refused and the marketplace is not
  // finished on the way either.
  Give(R::HARD_COIN, price - 1);
  EXPECT_FALSE(city->construction.UpgradeNow(*mill));
  EXPECT_EQ(other->GetLevel(), 0);
  Give(R::HARD_COIN, price);
  EXPECT_TRUE(city->construction.UpgradeNow(*mill));
  EXPECT_EQ(mill->GetLevel(), 2);
  EXPECT_EQ(other->GetLevel(), 1);
  EXPECT_EQ(Held(R::HARD_COIN), 0);
  // The wood was part of the price in hard coins, so the stock itself stays untouched.
  EXPECT_EQ(Held(R::WOOD), wood);
  EXPECT_LT(city->construction.OfferUpgradeNow(*other).cost.at(0).quantity, price) << "nothing is in the way now";
}

// Cancelling goes through the building's task. Listeners are told during the status change, while
// the refund and the missing building are checked after one more turn of the city.
TEST_F(InCity, ACancelledConstructionGoesAndGivesBackWhatItTook) {
  Rich();
  int gold = Held(R::GOLD);  // the stores are full
  Building* mill = Place("Sawmill");
  ASSERT_LT(Held(R::GOLD), gold);
  auto& saves = world.Create("Saves").Add<SaveGameManager>();
  // Starts at 1, so that the 0 below proves two things: the listener was called, and the building
  // was no longer counted at that moment.
  int standing = 1;
  Building::onBuildingTask.Add(&saves,
                               [&](Building& b, auto&) { standing = city->entities.GetCountBuildingInCity(b); });
  mill->GetActiveTask(TaskTypes::UPGRADE).front()->ChangeStatus(Status::CANCELLED, true);
  EXPECT_EQ(standing, 0) << "whoever counts hears of it";
  EXPECT_TRUE(saves.IsSaving());
  saves.Deactivate();
  // No time goes by, but the city gets a turn to carry out what is still pending.
  Pass(0);
  EXPECT_EQ(Held(R::GOLD), gold);
  EXPECT_FALSE(city->entities.FindBuilding("Sawmill"));
  EXPECT_EQ(game->buildings.size(), 1u);
}

// What the player is asked, and the answer that is given.
struct AskingScreen : CityScreen {
  // What was asked, in order. Tests read its size to see how often the player was bothered.
  std::vector<Need> needs;
  // The reply to each question until a test changes it. It starts as a refusal.
  bool answer = false;
  std::string error;
  // Kept and not called, so that a test decides when the player presses one of the buttons. Either
  // may be empty, which means that this button is not offered.
  std::function<void()> place, cancel;
  // Creating the screen on the stack of a test is enough to make it the one that the city asks.
  AskingScreen() { current = this; }
  bool IsCovered() const override { return false; }
  bool IsInterfacePressed() const override { return false; }
  void IgnoreClicks() override {}
  void ShowError(const std::string& text) override { error = text; }
  // On a yes, the shortages are filled up before the answer is passed on, since the caller goes on
  // to pay at once. A shortage is a negative difference: -30 wood adds 30 wood.
  void AskForMissing(const Need& need, Answer done) override {
    needs.push_back(need);
    if (answer)
      for (auto& d : need.differences)
        if (d.quantity < 0) QevResourcesManager::Instance->TryAdd(d.type, -d.quantity, nullptr, true, false);
    // Answers within the call and not some frames later, so Place can already return the outcome
    // to the test.
    done(answer, 12);
  }
  void ShowPlaceButtons(Building&, std::function<void()> ok, std::function<void()> no) override {
    place = ok, cancel = no;
  }
  void ClosePlaceButtons() override {}
};

TEST_F(InCity, OneBuildingGrowsAtATimeUnlessTheFirstIsFinishedForHardCoins) {
  Rich();
  AskingScreen screen;
  Building* first = Place("Sawmill", {9, 0, 9});
  EXPECT_TRUE(screen.needs.empty());
  // A refusal gives back no building, and the question was asked exactly once.
  EXPECT_FALSE(Place("Marketplace", {-9, 0, 9})) << "the player did not want to pay";
  ASSERT_EQ(screen.needs.size(), 1u);
  EXPECT_EQ(screen.needs[0].blockingTasks.size(), 1u);
  EXPECT_TRUE(screen.needs[0].offersVip);
  screen.answer = true;
  EXPECT_TRUE(Place("Marketplace", {-9, 0, 9}));
  // The yes finished the first building, and that is what made way for the second.
  EXPECT_EQ(first->GetLevel(), 1) << "paid for";
}

TEST_F(InCity, OfTwoBuildingsThatGrowTheOneThatEndsFirstIsNamedPaidForAndFinished) {
  Rich();
  RaiseHeadquarters(5);
  // With this, two buildings may grow side by side. The third is the first to raise a question, as
  // the single entry in needs shows.
  game->SetImVIP(true);
  AskingScreen screen;
  Building *longer = Place("Marketplace", {-9, 0, 9}), *shorter = Place("Sawmill", {9, 0, 9});
  // The length is set by hand, so that which of the two ends first does not depend on the tables.
  longer->GetActiveTask(TaskTypes::UPGRADE).front()->ChangeLength(3600);
  // Fetched before the third building is placed. Once the yes has finished this task, it is no
  // longer among the active ones.
  auto first = shorter->GetActiveTask(TaskTypes::UPGRADE);
  screen.answer = true;
  EXPECT_TRUE(Place("Quarry", {9, 0, -9}));
  ASSERT_EQ(screen.needs.size(), 1u);
  EXPECT_EQ(screen.needs[0].blockingTasks, first) << "else the other one's end is paid";
  EXPECT_NE(screen.needs[0].message.find(shorter->GetLocalizedName()), std::string::npos) << screen.needs[0].message;
  EXPECT_EQ(shorter->GetLevel(), 1);
  EXPECT_EQ(longer->GetLevel(), 0);
}

TEST_F(InCity, MissingResourcesAreBoughtOrNothingIsBuilt) {
  AskingScreen screen;
  EXPECT_FALSE(Place("Sawmill"));
  ASSERT_EQ(screen.needs.size(), 1u);
  // An empty list tells this question from the one about a busy builder: here it is money that is
  // missing, not a free hand.
  EXPECT_TRUE(screen.needs[0].blockingTasks.empty());
  EXPECT_EQ(game->buildings.size(), 1u);
  // Now the screen adds the missing amounts itself, and the same request goes through.
  screen.answer = true;
  EXPECT_TRUE(Place("Sawmill"));
}

TEST_F(InCity, AWorkshopFillsItsStoreUntilItIsCollected) {
  Rich();
  auto* mill = dynamic_cast<ProductionBuilding*>(Build("Sawmill"));
  ASSERT_TRUE(mill);
  Give(R::WOOD, 0);
  // Index 0 belongs to level 1, so the index is one below the level that the mill has.
  int capacity = mill->GetCapacity(), perHour = mill->GetProductionRatioInHours(0);
  EXPECT_EQ(city->totals.GetBaseProduction(R::WOOD), perHour);
  Pass(1800);
  // 1800 seconds are half an hour. The tolerance of 1 takes up what whole numbers lose in the
  // division.
  EXPECT_NEAR(mill->GetStoredResources(), perHour / 2, 1);
  Restart();
  mill = dynamic_cast<ProductionBuilding*>(city->entities.FindBuilding("Sawmill"));
  // What had gathered before leaving is still there, though the mill is a new object now.
  EXPECT_NEAR(mill->GetStoredResources(), perHour / 2, 1);
  // More than 270 hours, far beyond what the store takes, so production has to stop at the
  // capacity.
  Pass(1e6);
  EXPECT_EQ(mill->GetStoredResources(), capacity);
  EXPECT_TRUE(mill->IsFilled());

  // As much as there is room for; the rest stays.
  int room = resources.GetMaxCapacity(R::WOOD);
  // Leaves room for exactly 100. Of a full store 100 move over and the rest stays in the mill, and
  // a second try with no room left moves nothing.
  Give(R::WOOD, room - 100);
  mill->CollectResources("test");
  EXPECT_TRUE(std::ranges::any_of(AudioSource::All(), [](auto& s) { return s->clip.Path() == "sounds/wood"; }));
  EXPECT_EQ(Held(R::WOOD), room);
  EXPECT_EQ(mill->GetStoredResources(), capacity - 100);
  EXPECT_TRUE(mill->AreWarehousesFilled());
  mill->CollectResources("test");
  EXPECT_EQ(mill->GetStoredResources(), capacity - 100);
  Give(R::WOOD, room + 1000);
  // The check answers yes at exactly the limit and no above it. Do not read that no as free room:
  // the next collection still moves nothing.
  EXPECT_FALSE(mill->AreWarehousesFilled()) << "fuller than full, as after a purchase";
  mill->CollectResources("test");
  EXPECT_EQ(mill->GetStoredResources(), capacity - 100);
}

TEST_F(InCity, WhileAWorkshopGrowsItMakesNothing) {
  Rich();
  RaiseHeadquarters(5);
  auto* mill = dynamic_cast<ProductionBuilding*>(Build("Sawmill"));
  Pass(3600);
  ASSERT_TRUE(mill->UpgradeBuilding(1, false));
  // An hour's work lay there a moment ago. From the start of the upgrade the store reads as empty.
  EXPECT_EQ(mill->GetStoredResources(), 0);
  Pass(mill->GetTimeCostInSeconds(1) + 1);
  Finish(*mill);
  EXPECT_EQ(mill->GetLevel(), 2);
  Pass(3600);
  // One hour after the upgrade there is one hour's yield at the new level, index 1. Had the time
  // of growing counted as well, it would be more.
  EXPECT_NEAR(mill->GetStoredResources(), mill->GetProductionRatioInHours(1), 1);
}

TEST_F(InCity, StoresRaiseWhatThePlayerCanHold) {
  Rich();
  RaiseHeadquarters(5);
  int before = resources.GetMaxCapacity(R::GOLD);
  auto* store = dynamic_cast<Warehouse*>(Build("GoldWarehouse", {10, 0, 10}));
  ASSERT_TRUE(store);
  // The capacity of a store is added to what the player could hold before. Index 0 is again level
  // 1.
  EXPECT_EQ(resources.GetMaxCapacity(R::GOLD), before + store->GetCapacity(R::GOLD, 0));
  // With true the upgrade is done at once, without a wait or a Finish, so the new limit holds on
  // the next line.
  store->UpgradeBuilding(1, true);
  EXPECT_EQ(resources.GetMaxCapacity(R::GOLD), before + store->GetCapacity(R::GOLD, 1));
  // The same limit is also handed out in a map keyed by the resource's name, and the two must not
  // drift apart.
  EXPECT_EQ((*city->totals.GetAllMaxCapacities())["GOLD"], resources.GetMaxCapacity(R::GOLD));

  // The armory starts with 5 places from the game data. The building replaces that number by its
  // own, larger one.
  game->InitArmory(5, true);
  auto* armory = dynamic_cast<Armory*>(Build("Armory", {-10, 0, -10}));
  EXPECT_EQ(armory->GetItemCapacity(), armory->GetLevelTotalCapacity(1));
  EXPECT_GT(armory->GetItemCapacity(), 5);
}

TEST_F(InCity, WhatACityLevelBringsWaitsForThePlayer) {
  // The flag chooses the list in which the reward waits: false for the ordinary one, true for the
  // one for gifts.
  city->totals.GenerateCityLevelUpRewards(3, false);
  EXPECT_EQ(game->pendingRewards.size(), 1u) << "the game may end before he takes it";
  city->totals.GenerateCityLevelUpRewards(4, true);
  EXPECT_EQ(game->pendingRewardsFromGifts.size(), 1u) << "it came in a lesson";
}

TEST_F(InCity, NobodyPaysForWhatHeHasNotPutDown) {
  Rich();
  // A building being placed is a preview. Neither the price nor a record in the game data may come
  // before the player confirms.
  city->construction.PlaceTempBuilding(*CityConstruction::FindTemplate("Sawmill"));
  Pass(1);
  city->selection.GoIdle();  // a new level, a letter
  Pass(1);
  EXPECT_EQ(Held(R::GOLD), 1'000'000);
  EXPECT_EQ(game->buildings.size(), 1u);
}

TEST_F(InCity, WhoHasNoRoomLeftForABuildingGoesBackAfterATap) {
  AskingScreen screen;
  // One object covers 60 by 60 cells, so the search for a free place comes back with nothing.
  GridManager::Instance->ToggleGridSlot(world.Create("decorations"), {60, 60}, true);
  city->construction.PlaceTempBuilding(*CityConstruction::FindTemplate("Sawmill"));
  for (auto touch : {&Input::Press, &Input::Release}) {
    // Checked before the press and again before the release: neither the attempt to place nor a
    // mere touch offers the way back, it takes the whole tap.
    EXPECT_FALSE(screen.cancel);
    (Input::Get().*touch)({640, 360}, 0);
    Pass(0);
  }
  // An empty callback for placing: the buttons come up with a way back and no way to confirm.
  EXPECT_FALSE(screen.place);
  ASSERT_TRUE(screen.cancel);
  screen.cancel();
  EXPECT_TRUE(city->selection.IsIdle());
}

TEST_F(InCity, AResidenceShortensTheWorkOnOthers) {
  Rich();
  RaiseHeadquarters(8);
  Building* mill = Build("Sawmill", {10, 0, 10});
  // Index 1 is the step from level 1 to level 2. The mill itself does not change between the two
  // readings.
  double before = mill->GetTimeCostInSeconds(1);
  Build("Residence", {-10, 0, -10});
  EXPECT_LT(mill->GetTimeCostInSeconds(1), before);
}

TEST_F(InCity, TheHeadquartersSaysWhatMayGrowAndHowMany) {
  Building* hq = city->entities.FindBuilding("Headquarters");
  // The template, not a building in the city. The rules can be asked before anything is placed.
  Building* mill = CityConstruction::FindTemplate("Sawmill");
  std::string reason;
  EXPECT_TRUE(mill->GetBuildTaskProperty()->CanCreateTask(*mill, 0, reason));
  // The step to level 2 needs a headquarters of level 2, and the reason given to the player has to
  // name that number.
  EXPECT_FALSE(mill->GetBuildTaskProperty()->CanCreateTask(*mill, 1, reason));
  EXPECT_NE(reason.find('2'), std::string::npos) << reason;
  // A level beyond the table must be refused and not read past its end.
  EXPECT_FALSE(mill->GetBuildTaskProperty()->CanCreateTask(*mill, 99, reason));
  // At headquarters level 1 there may be one sawmill, and level 3 is the next one that allows
  // more.
  EXPECT_EQ(mill->GetMaxBuildings(1), 1);
  EXPECT_EQ(mill->GetBuildTaskProperty()->GetNextBuildingHQLevel(1), 3);
  // Reads as a condition: if the headquarters may grow, the city level is at least 1. If it may
  // not, the line proves nothing.
  EXPECT_FALSE(hq->CheckIfCanUpgrade() && CityTotals::GetCityLevel() < 1);
}

TEST_F(InCity, BuildingsFindTheNearestFreePlace) {
  Rich();
  Building* first = Build("Sawmill", {9, 0, 9});
  // Asks for the very place that is taken and has to be moved aside.
  Building* second = Place("Marketplace", {9, 0, 9});
  EXPECT_NE(first->object->Position(), second->object->Position());
  EXPECT_FALSE(GridManager::Instance->CheckIntersection(*second->object, {3, 3}));
  // A cell is 2 units wide, so buildings of 3 cells that touch are 6 apart. The extra 0.01 allows
  // for rounding.
  EXPECT_LE(glm::distance(first->object->Position(), second->object->Position()), 6.01f);
}

TEST_F(InCity, TheGridSnapsOddSizesToMiddlesAndEvenOnesToCorners) {
  GridManager& grid = *GridManager::Instance;
  Object& thing = world.Create("thing");
  struct {
    vec2 cells;
    // Along an odd size the result is the middle of the cell the object is in, along an even size
    // its lower corner. For 2 by 1 cells, 11.9 lies in the cell from 10 to 12 and becomes 10,
    // while 12.1 lies in the one from 12 to 14 and becomes 13. The height becomes 0.
    vec3 at, snapped;
  } cases[] = {{{3, 3}, {-9.2f, 5, -15.7f}, {-9, 0, -15}},
               {{2, 2}, {-9.2f, 5, -15.7f}, {-10, 0, -16}},
               {{2, 1}, {11.9f, 0, 12.1f}, {10, 0, 13}}};
  for (auto& c : cases) {
    thing.SetPosition(c.at);
    grid.SnapToGrid(thing, c.cells, 0);
    EXPECT_EQ(thing.Position(), c.snapped);
  }
  thing.SetPosition({-29, 0, -29});
  // The grid begins at -30. Three cells around -29 reach to -32, and the grid reports this by
  // returning the object itself. A single cell fits and is number 0, 0.
  EXPECT_EQ(grid.GetIntersectionObject(thing, {3, 3}), &thing) << "over the edge";
  EXPECT_FALSE(grid.CheckIntersection(thing, {1, 1}));
  grid.ToggleGridSlot(thing, {1, 1}, true);
  EXPECT_EQ(grid.GetOccupant(0, 0), &thing);
}

TEST_F(InCity, ObstaclesGoForAPriceAndStayAway) {
  Object& tree = world.Create("Tree");
  tree.tag = "CityObstacle";
  tree.SetPosition({12, 0, -3.46f});
  auto& obstacle = tree.Add<CityObstacle>();
  obstacle.cost = {R::GOLD, 150};
  obstacle.resource = {R::WOOD, 200};
  // The id is the position rounded to one decimal, so -3.46 becomes -3.5. The record of removal is
  // kept under this text, so moving an obstacle in the scene would give it another identity.
  EXPECT_EQ(obstacle.GetId(), "(12.0, 0.0, -3.5)");
  Give(R::GOLD, 100);
  city->construction.RemoveObstacle(obstacle, 0, false);
  EXPECT_EQ(Held(R::GOLD), 100) << "too dear";
  Give(R::GOLD, 200);
  CitySelection& selection = city->selection;
  // Puts the selection into the state it has after a tap on the obstacle, to see that removal
  // leads out of it again.
  selection.Fsm->ChangeState(&selection.selectingObstacleState, {.obstacle = &obstacle});
  city->construction.RemoveObstacle(obstacle, 0, false);
  EXPECT_EQ(selection.Fsm->GetCurrentState(), &selection.idleState);
  // 200 less the price of 150. The wood began at 0, so all 200 of it come from the tree.
  EXPECT_EQ(Held(R::GOLD), 50);
  EXPECT_EQ(Held(R::WOOD), 200);
  EXPECT_TRUE(game->IsObstacleRemoved("(12.0, 0.0, -3.5)"));
}

// A tap on a building also fetches what is done there, and a new city level opens a page of its own.
TEST_F(InCity, ABuildingThatIsLeftAtTheSameTapIsNotChosen) {
  CitySelection& selection = city->selection;
  Building& building = *city->entities.FindBuilding("Headquarters");
  Ref<Building> shown;
  selection.OnSelectedBuilding.Add(&building, [&](Building& chosen) { shown = chosen; });
  selection.SelectBuildingManually(building);
  EXPECT_EQ(shown, &building);
  selection.GoIdle();
  // Forget the first choice, or the check at the end would still see it.
  shown = nullptr;
  // This listener leaves the building while it is still being selected. The selection must notice
  // and not announce it through OnSelectedBuilding afterwards.
  building.onSelectBuilding.Add(&building, [&](Building&, bool isSelected) {
    if (isSelected) selection.GoIdle();
  });
  selection.SelectBuildingManually(building);
  EXPECT_FALSE(shown) << "nothing would close its buttons";
}

TEST_F(InCity, ADecorationStandsAtOnceAndTurns) {
  Rich();
  RaiseHeadquarters(3);
  Building* neighbour = Place("Decoration Hedges 2x1 Building", {-12, 0, 9});
  auto* hedge = dynamic_cast<DecorationBuilding*>(Place("Decoration Hedges 2x1 Building", {12, 0, 9}));
  ASSERT_TRUE(hedge);
  EXPECT_EQ(hedge->GetLevel(), 1);
  auto& saves = world.Create("Saves").Add<SaveGameManager>();
  hedge->Rotate();
  EXPECT_TRUE(saves.IsSaving());
  saves.Deactivate();
  // Two by one becomes one by two, and the turn has to survive the restart.
  EXPECT_EQ(hedge->Cells(), glm::ivec2(1, 2));
  std::string id = hedge->GetId();
  vec3 at = hedge->object->Position();
  // Turned, the hedge is 2 units wide and just touches its neighbour, which ends 1 unit left of
  // the hedge's middle. Unturned it would be 4 wide and overlap. So loading must turn it before
  // looking for room, or it would be pushed aside.
  neighbour->BuildingData->SetPosition(at - vec3(3, 0, 0));  // close beside it, and there before it
  Restart();
  auto* again = dynamic_cast<Building*>(city->entities.GetEntity(id));
  EXPECT_EQ(again->Cells(), glm::ivec2(1, 2));
  EXPECT_EQ(again->object->Position(), at);
}

TEST_F(InCity, AStatueHelpsTheCityInWhichItStandsAndNoVisitor) {
  constexpr const char* STATUE = "Decoration Statue Season Pass 1";
  auto host = std::make_shared<GameData>();
  for (const char* name : {GameData::HEADQUARTER_NAME, STATUE}) {
    // This compares pointers, not text. It works because the list holds the very pointer STATUE.
    auto record = std::make_shared<BuildingData>(name == STATUE ? 12.0f : 0.0f, 0.0f, 0.0f, 1, name);
    host->AddBuilding(record->id, record);
  }
  auto mars = std::make_shared<BuildingData>(-12.0f, 0.0f, 0.0f, 1, "SculptorStatue_Small_Orange");
  host->AddBuilding(mars->id, mars);
  auto bonus = std::make_shared<BonusData>(mars->id, BonusTypes::FIGHTER_STATS, 5, "Damage");
  // A value of about 0.83, far above what the statue gives. Entering the city has to work it out
  // anew, which brings it below 0.1.
  bonus->cachedValue = 5 / 6.0f;  // the server knows the step alone
  host->AddSculptorStatueBonus(bonus);
  // Both must be set before the restart, since the city decides on entering whose game it shows.
  CurrentGame::isSpectator = true;
  CurrentGame::hostGame = host;
  Restart(host);
  ASSERT_TRUE(city->entities.FindBuilding(STATUE));
  EXPECT_LT(bonus->cachedValue, 0.1f);
  EXPECT_TRUE(game->generalBonuses.empty());
  // These are shared by the whole program, so they are put back before the player's own game is
  // looked at.
  CurrentGame::isSpectator = false;
  CurrentGame::hostGame = nullptr;
  game->AddGeneralBonus({BonusTypes::PRODUCTION_GOLD, GeneralBonusReason::DECORATION_STATUE, 0.05f, "a host's"});
  game->AddGeneralBonus({BonusTypes::HEALING_TRAINING_TIME, GeneralBonusReason::VIPPLAYER, 0.5f, ""});
  // The player owns no statue, so a bonus with that reason has nothing to stand on and goes. The
  // other has a different reason and stays.
  game->ForgetLostStatues();
  ASSERT_EQ(game->generalBonuses.size(), 1u) << "what older visits left is gone";
  EXPECT_EQ(game->generalBonuses[0]->bonusReason, GeneralBonusReason::VIPPLAYER);
}

TEST_F(InCity, AVisitorSeesWhomTheHostHasHealedSinceAndHasNothingOfIt) {
  auto host = std::make_shared<GameData>();
  // The same id in both games, so that healing the wrong one would show.
  for (GameData* city : {game.get(), host.get()}) {  // an earlier copy of his own
    auto hurt = city->fighters.emplace_back(std::make_shared<FighterData>());
    hurt->id = "Flamma", hurt->normalizedHealth = 0.2f;
  }
  int healed = 0;
  Scope scope;
  // Counts how often healing is announced. A visit must not announce anything as if it were the
  // player's own.
  HealingTaskProperty::OnHealed.Add(&scope, [&] { ++healed; });
  Veltrin::TaskManaging::Task task;
  task.type = TaskTypes::HEALING, task.targetId = "Flamma";
  CurrentGame::isSpectator = true;
  CurrentGame::hostGame = host;
  // The task knows a mere id. Which game it is looked up in depends on isSpectator and hostGame.
  HealingTaskProperty().DoTaskAction(task);
  CurrentGame::isSpectator = false;
  CurrentGame::hostGame = nullptr;
  EXPECT_EQ(host->fighters.back()->normalizedHealth, 1);
  EXPECT_EQ(game->fighters.back()->normalizedHealth, 0.2f);
  EXPECT_EQ(healed, 0);
}

TEST_F(InCity, EveryTemplateIsComplete) {
  auto all = CityConstruction::LoadTemplates();
  EXPECT_GT(all.size(), 40u);
  for (Building* building : all) {
    const std::string& name = building->GetOriginalPrefabName();
    // These are paid for with orbs and have a task of their own, so the ordinary table of levels
    // is not asked of them.
    if (auto* statue = dynamic_cast<SculptorStatue*>(building)) {
      ASSERT_TRUE(statue->statueTaskProperty) << name;
      EXPECT_GT(statue->statueTaskProperty->orbCost.quantity, 0) << name;
    } else {
      ASSERT_TRUE(building->GetBuildTaskProperty()) << name;
      EXPECT_FALSE(building->GetBuildTaskProperty()->levels.empty()) << name;
      // At headquarters level 15 at least one must be allowed, or the building could not be had
      // there.
      EXPECT_GT(building->GetMaxBuildings(15), 0) << name;
    }
    // A name equal to its key means that the text is missing.
    EXPECT_NE(building->GetLocalizedName(), building->nameKey) << name;
    // A building without stages still has one model, that of level 1, so the loop runs at least
    // once.
    int stages = std::max(1, int(building->levels.size()));
    for (int stage = 0; stage < stages; ++stage) {
      int level = building->levels.empty() ? 1 : building->levels[size_t(stage)].level;
      EXPECT_TRUE(Assets::Exists("models/buildings/" + building->LoadOriginalPrefabName(level))) << name << level;
    }
  }
}
}  // namespace
