/*
 * Builds the shown city from its saved records and keeps it in step while the scene lasts.
 * OnCreate prepares the selection, the obstacles and the hooks for fighters; Initialize then takes
 * the city's data and makes buildings, statues and gladiators from it, in an order where each step
 * relies on the ones before. Later, finished upgrades come in through HandleOnTaskComplete, which
 * renews the totals and statues and passes the news on.
 */
#include "rules/city/CityManager.h"

#include "core/Blackboard.h"
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "online/RemoteConfiguration.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSurroundings.h"

DESCRIBE(SpecialsBuildingToBuildAutomactlyAtTheBeginning) { FIELDS(building, positioToBuild); }
DESCRIBE(CityManager) {
  type.Base<Component>();
  FIELDS(totals, selection, construction, specialBuildings);
}

using Veltrin::TaskManaging::TaskManager;

namespace {
const vec3 MIDDLE(0);  // where the headquarters of a new city stands
}

void CityManager::OnCreate() {
  Instance = this;
  selection.MakeSelection();
  PlaceObstacles();
  skins.SetTerrainDependsOnLiveData();
  RemoteConfiguration::OnTaken.Add(this, [this](const auto&) { skins.SetTerrainDependsOnLiveData(); });
  SceneSignals::SceneInitialized.Add(this, &CityManager::CheckIntegrity);
  // These two hooks capture this object, so OnDestroy has to clear them before it is gone.
  FighterSurroundings::addGladiatorToCity = [this](auto fighter, bool isNew) {
    gladiators.AddGladiator(fighter, isNew);
  };
  FighterSurroundings::gladiatorsInCity = [this] {
    // Before Initialize has set the data there is no city yet, and the answer is an empty
    // collection.
    const auto& city = entities.GetCityData();
    return city ? city->fighters : GameData::Fighters();
  };
}
void CityManager::OnDestroy() {
  // If another manager has already become Instance, the hooks belong to that one and must stay.
  if (Instance.GetEvenIfEnded() != this) return;
  FighterSurroundings::addGladiatorToCity = nullptr;
  FighterSurroundings::gladiatorsInCity = nullptr;
}

void CityManager::PlaceObstacles() {
  for (Object* obstacle : World::Get().FindAllByTag("CityObstacle"))
    if (auto* footprint = obstacle->Get<CityObstacle>(); footprint && selection.GridManager)
      selection.GridManager->PlaceObjectInGrid(*obstacle, vec2(footprint->Cells()), 0.01f, true);
}
// Needs the city data to be set, as it asks the records about each obstacle. Nothing is charged:
// the coins are 0 and the removal is silent.
void CityManager::RemoveClearedObstacles() {
  for (Object* obstacle : World::Get().FindAllByTag("CityObstacle"))
    if (auto* there = obstacle->Get<CityObstacle>(); there && entities.GetCityData()->IsObstacleRemoved(there->GetId()))
      construction.RemoveObstacle(*there, 0, true);
}

namespace {
// A clan is asked for orbs twice a day; what nobody has given by then doesn't come any more.
void CloseOldOrbRequest(ClanRecords& clan) {
  constexpr double HOURS = 11;
  if ((CurrentGame::ServerTime() - clan.orbsRequestDate).TotalHours() > HOURS) clan.isOrbsRequestActive = false;
}
}  // namespace

void CityManager::Initialize(std::shared_ptr<GameData> city) {
  // Has to come first, because the steps below read the city through entities. Without a city the
  // player's own is taken.
  entities.SetCityData(city ? std::move(city) : CurrentGame::gameData);
  const auto& cityData = entities.GetCityData();
  if (TaskManager* tasks = TaskManager::Instance) tasks->OnTaskComplete.Add(this, &CityManager::HandleOnTaskComplete);
  if (selection.cityCameraBehaviour) selection.cityCameraBehaviour->Initialize(Blackboard::Instance()->cityCamPos);
  RemoveClearedObstacles();
  // Only adds a record when the city is new; MakeBuildings right after it turns that record into a
  // building like the others.
  MakeFirstBuildings();
  MakeBuildings();
  MakeSpecialBuildings();
  statues.RefreshAllStatues();
  for (auto& fighter : cityData->fighters) gladiators.AddGladiator(fighter, false);
  // The totals are sums over the registered buildings, so they are cached once those are made.
  totals.CacheProduction();
  totals.CacheCapacity();
  if (CurrentGame::gameData) CloseOldOrbRequest(CurrentGame::Clan());
  // Raised before the flag is set, so listeners still get false from IsInitialized here.
  OnEndedInitialization.Raise();
  isInitialized = true;
  selection.GoIdle();
}

// A new game begins with its headquarters.
void CityManager::MakeFirstBuildings() {
  const auto& cityData = entities.GetCityData();
  // A spectator must not add to the city he visits, and a single saved building is enough to show
  // that the game isn't new.
  if (CurrentGame::isSpectator || cityData->GetHqLevel() > 0 || !cityData->buildings.empty()) return;
  auto record = std::make_shared<BuildingData>(MIDDLE.x, MIDDLE.y, MIDDLE.z, 1, GameData::HEADQUARTER_NAME);
  cityData->AddBuilding(record->id, record);
}

void CityManager::MakeBuildings() {
  // Walks over a copy of the collection, so that changes to the city's own one during the loop
  // can't disturb it. The records are shared pointers, so what is written to them reaches the
  // saved data.
  for (auto& [id, record] : GameData::Buildings(entities.GetCityData()->buildings)) {
    if (entities.GetCityEntities().contains(id)) {
      Log::Warning("[WARNING] Building {0} skipped", id);
      continue;
    }
    Building* building =
        construction.InstantiateBuilding(record->originalPrefab, record->GetPosition(), false, record->rotation);
    if (!building) {
      Log::Warning("[WARNING] Can' create building {0} from save game because it can't be instantiated", id);
      continue;
    }
    // Takes over the place where the building really stands, which may differ from the one that
    // was asked for.
    record->SetPosition(building->object->Position());
    record->level = std::max(record->level, 0);  // support can send any number
    building->InitializeBuilding(record);
    construction.AddBuilding(*building, false, false, 0);
    // Kept for CheckIntegrity, which waits for the signal that the scene is initialized.
    buildingListForItegrityCheck.emplace_back(*building);
    if (building->isHeadQuarter && selection.cityCameraBehaviour)
      selection.cityCameraBehaviour->GoTo(building->object->Position(), 0.5f, false, 1);
  }
}

void CityManager::MakeSpecialBuildings() {
  for (const auto& special : specialBuildings) {
    Object* original = Assets::Template("Buildings/Special/" + special.building);
    if (!original) continue;
    Object& made = World::Get().Instantiate(*original);
    made.SetPosition(special.positioToBuild);
    // The template's name is handed over in place of a saved record, as these have none in the
    // city data.
    if (auto* building = made.Get<Building>()) building->ManuallyInitializeBuilding(special.building);
  }
}

void CityManager::CheckIntegrity(const UserInfo&) {
  // The exchange empties the list, so a building is checked once even if the signal comes again.
  // Some may have ended since they were made, hence the test.
  for (auto& building : std::exchange(buildingListForItegrityCheck, {}))
    if (building && !CurrentGame::isSpectator) building->IntegrityCheck();
}

void CityManager::HandleOnTaskComplete(Veltrin::TaskManaging::Task& task) {
  auto* building = dynamic_cast<Building*>(task.target.Get());
  if (task.type != TaskTypes::UPGRADE || !building) return;
  // Totals and statues are renewed before the event, so its listeners read the figures with the
  // new level.
  totals.CacheProduction();
  totals.CacheCapacity();
  statues.RefreshAllStatues();
  OnBuildingLevelUp.Raise(*building);
}

void CityManager::ExitScene() {
  if (selection.cityCameraBehaviour)
    Blackboard::Instance()->cityCamPos = selection.cityCameraBehaviour->object->Position();
}
