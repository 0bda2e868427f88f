/*
 * Decides which buildings the city offers, and puts up, pays for and removes them together with
 * obstacles. A new building is first a loose copy that is only snapped to the grid; once
 * confirmed, it passes the check for resources and free builders, and AddBuilding then starts its
 * construction and enters it in the city's data. The answer to that check may come later from the
 * screen, so tempBuilding remembers what is waiting for it. Whatever is refused or deleted must
 * also give its cells back to the grid.
 */
#include "rules/city/CityConstruction.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/city/QuickFinish.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"

DESCRIBE(CityConstruction) {
  FIELDS(defaultUpgradeSound, defaultDeleteBuilding, removeObstacleSound, removeBuildingParticles,
         removeObstacleParticles);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

namespace {
constexpr const char* TEMPLATES = "Buildings/Logic";
constexpr std::string_view FREE = "Free";  // variants that come as a present

// Whether the player has bought gladiators of the class that trains there.
bool IsPresent(const TrainingBuilding& original) {
  if (!CurrentGame::gameData) return false;
  for (int group : CurrentGame::gameData->unlockedGladiatorsByInApp)
    for (const auto* look : FighterTypeUnlockSO::Get().GetUnlockedFighters(UnlockGroup(group)))
      if (look->gladiatorType == original.type) return true;
  return false;
}
// Cuts the last four characters without looking at them, so it is meant for templates whose name
// ends in Free: TrainingBowFree would become TrainingBow.
std::string PaidVariant(const Building& original) {
  const std::string& name = original.GetOriginalPrefabName();
  return name.substr(0, name.size() - FREE.size());
}
}  // namespace

std::vector<Building*> CityConstruction::LoadTemplates() {
  std::vector<Building*> all;
  for (const std::string& path : Assets::List(TEMPLATES, ".xml"))
    if (auto* building = Assets::Template<Building>(path); building && building->object->IsActiveSelf())
      all.push_back(building);
  return all;
}
// Unlike LoadTemplates this also finds templates that are switched off, so whoever wants to build
// from the result checks IsActiveSelf itself.
Building* CityConstruction::FindTemplate(const std::string& name) {
  std::string path = std::string(TEMPLATES).append("/").append(name);
  return Assets::Exists(path) ? Assets::Template<Building>(path) : nullptr;
}

// A present is offered until it has been built, and stands in for the variant that costs something.
std::vector<Building*> CityConstruction::GetAllAvailableBuildings() {
  std::vector<Building*> available = LoadTemplates();
  bool twoStatues = FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTwoStatues);
  // One of the two variants is dropped in either case, so both are not offered side by side.
  std::vector<std::string> dropped{twoStatues ? "TrainingTwoHands" : "TrainingTwoHandsTestB"};
  for (Building* original : available) {
    auto* training = dynamic_cast<TrainingBuilding*>(original);
    if (!training || !training->IsFree()) continue;
    const std::string& name = original->GetOriginalPrefabName();
    // Three cases: without the purchase the free variant goes; with it, and not yet built, the
    // paid one goes; once the free one is built, neither is dropped here.
    if (!IsPresent(*training))
      dropped.push_back(name);
    else if (!CityEntities::IsBuildingAlreadyBuild(name))
      dropped.push_back(PaidVariant(*original));
  }
  // Names are gathered first and erased here, so the loop above doesn't change the list that it
  // walks through.
  std::erase_if(available, [&](Building* b) {
    return std::find(dropped.begin(), dropped.end(), b->GetOriginalPrefabName()) != dropped.end();
  });
  return available;
}
std::vector<Building*> CityConstruction::GetAvailableBuildings(BuildingCategories category) {
  std::vector<Building*> found = GetAllAvailableBuildings();
  std::erase_if(found, [&](Building* original) { return original->category != category; });
  return found;
}
// Compares what two neighbouring levels allow: a kind with at most 1 at level 2 and 2 at level 3
// is listed for level 3. Below level 1 the former limit is taken as 0, so whatever is allowed at
// all is listed. Statues are left out.
std::vector<Building*> CityConstruction::GetUnlockedBuildings(int hqLevel) {
  std::vector<Building*> found;
  for (Building* original : GetAllAvailableBuildings()) {
    int before = hqLevel < 1 ? 0 : original->GetMaxBuildings(hqLevel - 1);
    if (original->category != BuildingCategories::SCULPTOR_STATUE && original->GetMaxBuildings(hqLevel) > before)
      found.push_back(original);
  }
  return found;
}
// Kinds are matched by nameKey, so variants that share one are counted together. The answer is yes
// as soon as one of them is below its last level; otherwise it depends on whether another may be
// built now or at a later headquarters level. A kind that has not been built, or is unknown, also
// gives true.
bool CityConstruction::CanStillGrow(const std::string& nameKey) {
  if (!CurrentGame::gameData) return true;
  const Building* kind = nullptr;
  int count = 0;
  for (auto& [id, building] : CurrentGame::gameData->buildings) {
    const Building* original = FindTemplate(building->originalPrefab);
    const BuildingTaskProperty* table = original ? original->GetBuildTaskProperty() : nullptr;
    if (!table || original->nameKey != nameKey) continue;
    if (building->level < int(table->levels.size())) return true;
    kind = original;
    ++count;
  }
  return !kind || count < kind->GetMaxBuildings() ||
         kind->GetBuildTaskProperty()->GetNextBuildingHQLevel(CurrentGame::gameData->GetHqLevel()) > 0;
}
int CityConstruction::GetMaxNumberOfConstructionAtTheSameTime() {
  bool isVip = CurrentGame::gameData && CurrentGame::gameData->GetImVIP();
  return isVip ? MAX_NUMBER_OF_CONSTRUCTIONS_AT_THE_SAME_TIME_VIP : MAX_NUMBER_OF_CONSTRUCTIONS_AT_THE_SAME_TIME;
}

bool CityConstruction::PlaceTempBuilding(const Building& original) {
  CameraBehaviour* camera = selection_.cityCameraBehaviour.Get();
  // The copy is snapped but takes no cells while the player is still choosing a place. It has no
  // record yet either, so it accepts a drag without being selected.
  Building& building = InstantiateBuilding(original, camera ? camera->GetFloorCenteredPosition() : vec3(0), true);
  building.CreateNewBuilding();
  tempBuilding = building;
  selection_.Fsm->ChangeState(&selection_.movingState, {.building = &building});
  return true;
}

Building* CityConstruction::InstantiateBuilding(const std::string& name, vec3 position, bool avoidGridRegister,
                                                int rotation) {
  if (const Building* original = FindTemplate(name); original && original->object->IsActiveSelf())
    return &InstantiateBuilding(*original, position, avoidGridRegister, rotation);
  Log::Warning("[WARNING] Building prefab: {0} not found in available buildings. Add it to the propper folder: {1}",
               name, TEMPLATES);
  return nullptr;
}
Building& CityConstruction::InstantiateBuilding(const Building& original, vec3 position, bool avoidGridRegister,
                                                int rotation) {
  Building& made = *World::Get().Instantiate(*original.object, position, quat(1, 0, 0, 0)).Get<Building>();
  // Turned before its cells are read, since a turn may change the footprint that the grid is asked
  // for.
  made.Turn(rotation);
  vec2 cells(made.Cells());
  if (avoidGridRegister)
    selection_.GridManager->SnapToGrid(*made.object, cells, 0);
  else
    selection_.GridManager->PlaceObjectInGrid(*made.object, cells, 0, true);
  return made;
}

void CityConstruction::PlaceNewBuildingIfMoney(Building& building) {
  if (auto* statue = dynamic_cast<SculptorStatue*>(&building)) {
    // Statues have their own way in and skip the check for builders; one that is not accepted is
    // taken off the grid again.
    if (!statues_.AddSculptorStatue(*statue)) Refuse(building);
    return;
  }
  // Set before the check, because the callback can run before TryToUpgradeBuilding returns and is
  // told only whether it was paid, not for which building.
  tempBuilding = building;
  TaskList upgrades = TaskManager::Instance ? TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE) : TaskList();
  TryToUpgradeBuilding(building, building.GetLevelCosts(0), upgrades,
                       [this](bool paid, int hardCoins) { PlaceNewBuildingWithHardCoins(paid, hardCoins); });
}
void CityConstruction::PlaceNewBuildingWithHardCoins(bool paid, int) {
  // Emptied while it is read, so a second answer finds nothing and can't place the same building
  // twice.
  Ref<Building> building = std::exchange(tempBuilding, nullptr);
  if (!building) return;
  // Nothing has been charged for the construction at this point: rightNow is false, so
  // UpgradeBuilding takes the level 0 costs itself.
  if (paid) return AddBuilding(*building, true, false, 0);
  Refuse(*building);
}
// For a building that has not entered the city's data: it only frees the cells and unloads it. One
// that is registered goes through DeleteBuilding.
void CityConstruction::Refuse(Building& building) {
  selection_.GridManager->RemoveObjectFromGrid(*building.object, vec2(building.Cells()));
  building.Unload();
}

// Keeps the tasks that occupy a builder. Statues don't, nor do tasks whose target is gone; a
// target that is not a building still counts.
CityConstruction::TaskList CityConstruction::FindBlocking(const TaskList& activeTasks) {
  TaskList blocking;
  for (auto& task : activeTasks) {
    auto* target = dynamic_cast<Building*>(task->target.Get());
    bool isStatue = target && target->category == BuildingCategories::SCULPTOR_STATUE;
    if (task->target && !isStatue) blocking.push_back(task);
  }
  return blocking;
}

std::string CityConstruction::MessageFor(const Building& building, bool hasAll, const TaskList& blocking,
                                         bool hasRoom) {
  std::string name = building.GetLocalizedName();
  if (hasRoom) return VeltrinLocalization::Get("BUY_RESOURCES_MESSAGE", {name});
  // Reached only without room, when the list has at least one task as long as the limit is above
  // 0; front() on an empty list would be undefined.
  auto* first = dynamic_cast<Building*>(blocking.front()->target.Get());
  if (!first) Log::Error("[ERROR] Currently code doesn't support other entities different to Buildings");
  return VeltrinLocalization::Get(hasAll ? "FINISH_PREVIOUS_UPGRADE" : "FINISH_PREVIOUS_UPGRADE_AND_BUY_RESOURCES",
                                  {name, first ? first->GetLocalizedName() : ""});
}

// True means that the callback has already run with a yes. False means either a refusal, given at
// once when there is no screen, or a question on the screen whose answer reaches the callback
// later. Nothing is charged for the costs here; they are only compared with what the player has.
bool CityConstruction::TryToUpgradeBuilding(Building& building, const Costs& costs, const TaskList& activeTasks,
                                            Callback callback) {
  Costs differences = QevResourcesManager::Instance->GetResourcesDiff(costs);
  bool hasAll = QevResourcesCollection::AllPositives(differences);
  TaskList blocking = FindBlocking(activeTasks);
  // Strictly less, as the new step needs a place too: with a limit of 1, one running construction
  // already leaves no room.
  bool hasRoom = int(blocking.size()) < GetMaxNumberOfConstructionAtTheSameTime();
  if (hasAll && hasRoom) {
    callback(true, 0);
    return true;
  }
  CityScreen* screen = CityScreen::current;
  if (!screen) {
    callback(false, 0);
    return false;
  }
  bool isVip = CurrentGame::gameData && CurrentGame::gameData->GetImVIP();
  // One of several is enough: it alone is named, paid for and ended.
  TaskList inTheWay;
  if (auto first = hasRoom ? nullptr : HardCost::FirstToEnd(blocking)) inTheWay = {first};
  CityScreen::Need need{MessageFor(building, hasAll, inTheWay.empty() ? blocking : inTheWay, hasRoom), inTheWay,
                        differences, !isVip && !hasRoom};
  // Both captures are copies, because the answer may come after this method has returned and its
  // locals are gone.
  screen->AskForMissing(need, [callback, inTheWay](bool paid, int hard) {
    callback(paid, hard);
    if (paid)
      for (auto& task : inTheWay) task->ChangeStatus(Status::QUICK_COMPLETED, true);
  });
  return false;
}

// Null means that a builder is free. Otherwise it is the one task whose end makes room, picked by
// the same rule as in TryToUpgradeBuilding, so both ways name the same one.
std::shared_ptr<Veltrin::TaskManaging::Task> CityConstruction::FindTaskInTheWay() const {
  TaskManager* tasks = TaskManager::Instance;
  TaskList blocking = tasks ? FindBlocking(tasks->GetActiveTasks(TaskTypes::UPGRADE)) : TaskList();
  return int(blocking.size()) < GetMaxNumberOfConstructionAtTheSameTime() ? nullptr : HardCost::FirstToEnd(blocking);
}

Offer CityConstruction::OfferUpgradeNow(const Building& building) const {
  const TaskManager* tasks = TaskManager::Instance;
  if (!tasks || !tasks->HasRoomFor(building) || building.IsUpgradeActive() || !building.CheckIfCanUpgrade())
    return {.refusal = {"NO_LONGER_AVAILABLE"}};
  const ResourcesManager& resources = *QevResourcesManager::Instance;
  int level = building.GetLevel();
  // The price has three parts: the time of the step, its resources turned into hard coins, and the
  // rest of the task in the way, if there is one. Since resources are converted in full, what the
  // player already owns doesn't lower it.
  return HardCost{.QuickCompleteCost = resources.ConvertToHardCoin(building.GetTimeCostInSeconds(level)),
                  .NeededResourcesCost = resources.ConvertToHardCoin(building.GetLevelCosts(level)),
                  .FinishOtherTasksCost = HardCost::OfWork(FindTaskInTheWay())}
      .ToOffer();
}
bool CityConstruction::UpgradeNow(Building& building) {
  return OfferUpgradeNow(building).Take("Upgrade Building", [&] {
    // The other task ends first, so its builder is free before this step begins. The step is then
    // started with rightNow, which charges nothing more, as the offer has covered it.
    if (auto inTheWay = FindTaskInTheWay()) inTheWay->ChangeStatus(Status::QUICK_COMPLETED, true);
    building.UpgradeBuilding(building.GetLevel(), true);
  });
}

void CityConstruction::AddBuilding(Building& building, bool isNew, bool rightNow, int level) {
  if (isNew) {
    // Must come before the next line: for level 0 it creates the record whose id and data are
    // entered in the city. If the step can't begin, nothing has been entered yet and Refuse is
    // enough.
    if (!building.UpgradeBuilding(level, rightNow)) return Refuse(building);
    entities_.GetCityData()->AddBuilding(building.GetId(), building.BuildingData);
  }
  // A building that is not new is registered without a step and without saving, as its record is
  // expected to exist already.
  if (entities_.Register(building) && isNew) SaveSoon();
}

void CityConstruction::DeleteBuilding(Building& building, bool returnResources) {
  // The selection lets go first, so it isn't left holding a building that is about to be
  // destroyed.
  selection_.GoIdle();
  // Done while the building is still registered and on the grid, since what it gives to others has
  // to be taken back before it disappears. Id, cells and position are read from it below, so
  // Destroy comes last.
  building.RemoveBonus();
  entities_.GetCityData()->RemoveBuilding(building.GetId());
  entities_.Forget(building);
  selection_.GridManager->RemoveObjectFromGrid(*building.object, vec2(building.Cells()));
  if (returnResources) building.GiveBackCosts();
  SoundManager::PlayUI(defaultDeleteBuilding);
  ParticleSystemManager::Instance()->Play(removeBuildingParticles, building.object->Position());
  building.object->Destroy();
}

Offer CityConstruction::OfferClearing(const CityObstacle& obstacle) { return {.cost = {obstacle.cost}}; }

// Silently means without price, present, particles or sound: only the grid, the city's data and
// the object are cleared. Otherwise all of that hangs on the offer being taken, and an obstacle
// that can't be paid for stays where it is.
void CityConstruction::RemoveObstacle(CityObstacle& obstacle, int, bool silently) {
  auto remove = [&] {
    selection_.GridManager->RemoveObjectFromGrid(*obstacle.object, vec2(obstacle.Cells()));
    entities_.GetCityData()->RemoveObstacle(obstacle.GetId());
    obstacle.object->Destroy();
  };
  if (silently) return remove();
  bool isGone = OfferClearing(obstacle).Take("Remove Obstacle", [&] {
    // What it is made of is a present: as much as there is room for.
    auto [type, quantity] = obstacle.resource;
    QevResourcesManager::Instance->Earn(type, quantity, obstacle.object);
    ParticleSystemManager::Instance()->Play(removeObstacleParticles, obstacle.object->Position());
    selection_.GoIdle();  // first, or what marks the chosen obstacle goes with it
    remove();
  });
  if (isGone) SoundManager::PlayUI(removeObstacleSound);
}
