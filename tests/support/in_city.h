/*
 * Holds a city in a world that moves only when a test asks for it. The constructor fills the
 * static data of CurrentGame, which the destructor clears again, and Open builds the scene on top
 * of it. A building is first placed, then waits for its time, then has its upgrade tasks
 * completed; Build does all three in this order.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/tasks/QevTaskManager.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/city/CityScreen.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CameraBehaviour.h"

// A city without any window, on a clock of its own.
class InCity : public testing::Test {
 protected:
  using R = ResourceTypes;
  InCity() {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    CurrentGame::gameData = game;
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    // Reads the fixture's time anew at each call through this, so it must not outlive the fixture;
    // the destructor clears it.
    CurrentGame::serverClock = [this] { return now; };
    resources.Initialize(game);
    Open();
  }
  ~InCity() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
    CurrentGame::serverClock = nullptr;
  }
  // The scene with its city, built from the saved game.
  void Open(std::shared_ptr<GameData> host = nullptr) {
    Object& eye = world.Create("Camera");
    eye.Add<CameraView>().Look({{0, 0, 0}, 50, 0, 20, 40});
    eye.Add<RectCameraBounds>();
    eye.Add<RTSCamera>();
    eye.Add<CameraBehaviour>();
    Object& grid = world.Create("Grid");
    grid.SetPosition({-30, 0, -30});
    grid.Add<QevGridManager>();
    city = world.Create("City").Add<CityManager>();
    city->Initialize(std::move(host));
    resources.OverwriteCapacities(city->totals.GetAllMaxCapacities());
    // This pointer shares ownership of the whole GameData but points at its taskSaveGame, so the
    // records aren't copied and can't go while it is held.
    tasks.Load(std::shared_ptr<Veltrin::TaskManaging::TaskManagerData>(game, &game->taskSaveGame),
               city->entities.GetCityEntities());
    Pass(0);
  }
  // Leaves the city and comes back, or into a host's.
  void Restart(std::shared_ptr<GameData> host = nullptr) {
    // The city, the grid and the camera go, while the game data, the resources, the tasks and the
    // clock stay for Open to build on.
    city->ExitScene();
    city->object->Destroy();
    GridManager::Instance->object->Destroy();
    CameraBehaviour::Instance->object->Destroy();
    world.Frame(STAGE_STEP);
    Open(std::move(host));
  }
  void Pass(double seconds) {
    // The clock jumps by the whole time at once and the world runs just three steps, so an hour
    // costs no more frames than a second.
    now = now.AddSeconds(seconds);
    tasks.EvaluateTasks();
    for (int i = 0; i < 3; ++i) world.Frame(STAGE_STEP);
  }
  void Give(R type, int quantity) { resources.SetResource(type, quantity); }
  int Held(R type) const { return resources.GetResource(type); }
  void Rich() {
    for (R type : {R::GOLD, R::WOOD, R::STONE, R::IRON}) Give(type, 1'000'000);
  }
  void RaiseHeadquarters(int level) { city->entities.FindBuilding("Headquarters")->BuildingData->level = level; }
  // Placed and paid for, as after a press on OK.
  Building* Place(const std::string& name, vec3 at = vec3(10, 0, 10)) {
    Building& made = city->construction.InstantiateBuilding(*CityConstruction::FindTemplate(name), at, false);
    made.CreateNewBuilding();
    // Held in a Ref across the payment and the frame after it; what is returned may be null, which
    // Build checks.
    Ref<Building> building = made;
    city->construction.PlaceNewBuildingIfMoney(made);
    world.Frame(STAGE_STEP);
    return building;
  }
  // The player's tap on what is done.
  void Finish(Building& building) {
    for (auto& task : building.GetActiveTask(TaskTypes::UPGRADE))
      task->ChangeStatus(Veltrin::TaskManaging::Status::COMPLETED, true);
  }
  Building* Build(const std::string& name, vec3 at = vec3(10, 0, 10)) {
    Building* building = Place(name, at);
    if (!building) return nullptr;
    // One second more than the building takes, so that the clock stands past the end: for 30 s it
    // passes 31.
    Pass(building->GetTimeCostInSeconds(0) + 1);
    Finish(*building);
    return building;
  }

  DateTime now = DateTime(2026, 5, 1);
  // Must stand before the resources and the tasks, whose initializers create objects in it.
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
  QevTaskManager& tasks = world.Create("Tasks").Add<QevTaskManager>();
  Ref<CityManager> city;
};
