/*
 * Runs one building of the city from its placing through its timed steps to its removal. A step
 * begins in StartStep, which takes the price and creates an UPGRADE task; from then on the
 * TaskManager's events lead back here and are matched by comparing ids with GetId. The saved
 * record, BuildingData, holds level, position and the upgrading flag; until it exists the level
 * reads as 0 and GetId falls back on the object's name. Model, scaffolds and signboard are
 * refreshed by hand after the record changes, so the order of those calls matters.
 */
#include "rules/city/Building.h"

#include "core/sound/SoundManager.h"
#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/Offer.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/render/collider.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/gladiators/FighterSurroundings.h"

Event<Building&, SculptorStatue&> Building::BonusRegistered;
Event<Building&, Building::Task&> Building::onBuildingTask;

DESCRIBE(Building) {
  type.Base<BuildingModel>();
  FIELDS(isHeadQuarter, category, nameKey, descriptionKey, canMove, isSpecial, canDoActionsWhileUpgrading,
         showOnlyWindowButton, minHQLevelToUse, selectedButtonsTopOffset, selectedButtonsBottomOffset, autoFinish,
         selectedSound, unlockBuildingSound, buildTaskPropertyDefault, buildTaskPropertyTestB);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

std::string Building::GetLocalizedName() const { return VeltrinLocalization::Get(nameKey); }

// Variant B is used only if the campaign is active and the building has such a table. The result
// can still be null when no default is set, which is why the callers here check it.
BuildingTaskProperty* Building::GetBuildTaskProperty() const {
  bool testB = FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTimes);
  return testB && buildTaskPropertyTestB ? buildTaskPropertyTestB.Get() : buildTaskPropertyDefault.Get();
}
// Entry i of the table is the step that leads away from level i: with 5 entries, level 4 can still
// grow and level 5 can't. A building without a table counts as finished.
bool Building::IsAtMaxLevel() const {
  const BuildingTaskProperty* table = GetBuildTaskProperty();
  return !table || GetLevel() >= int(table->levels.size());
}
bool Building::IsOpenToUse() const {
  const auto& city = CurrentGame::ShownGame();
  return !city || city->GetHqLevel() >= minHQLevelToUse;
}
Building::TaskList Building::GetActiveTask(TaskTypes type) const {
  return TaskManager::Instance ? TaskManager::Instance->GetActiveTasks(this, type) : TaskList();
}
// A level outside the table gives an empty list, which reads as costing nothing: with 3 entries,
// levels 0 to 2 have a price and level 3 has none.
Building::Costs Building::GetLevelCosts(int level) const {
  const BuildingTaskProperty* table = GetBuildTaskProperty();
  bool isThere = table && level >= 0 && level < int(table->levels.size());
  return isThere ? table->levels[size_t(level)].resources : Costs();
}
float Building::GetTimeCostInSeconds(int level) const {
  const BuildingTaskProperty* table = GetBuildTaskProperty();
  return table ? table->GetTaskTime(level, *this) : 0;
}
int Building::GetMaxBuildings() const { return GetMaxBuildings(CityTotals::GetHqLevel()); }
int Building::GetMaxBuildings(int hqLevel) const {
  const BuildingTaskProperty* table = GetBuildTaskProperty();
  return table ? table->GetMaxAllowed(hqLevel) : 0;
}
bool Building::CheckIfCanUpgrade() const {
  BuildingTaskProperty* table = GetBuildTaskProperty();
  std::string message;
  return table && !CurrentGame::isSpectator && table->CanCreateTask(*this, GetLevel(), message);
}

Warehouse* Building::GetWarehouse() const { return object->Get<Warehouse>(); }
ProductionBuilding* Building::GetProduction() const { return object->Get<ProductionBuilding>(); }

void Building::ToggleSelected(bool selected) {
  isSelected = selected;
  onSelectBuilding.Raise(*this, selected);
  if (selected)
    PunchModel();
  else
    isMoving = false;
}
// Until this runs the record keeps the former position, so GetSavedPosition can still lead back to
// it.
void Building::SaveCurrentPosition() {
  if (BuildingData) BuildingData->SetPosition(object->Position());
}
void Building::SetActiveTrigger(bool enable) {
  if (auto* box = Get<BoxCollider>()) box->SetEnabled(enable);
}

void Building::OnPointerDown(const PointerEvent& e) {
  originalPosWhenDragging = e.at;
  finger_ = e.finger;
  isPressed = true;
}
void Building::OnPointerUp(const PointerEvent&) { isMoving = isDragging = isPressed = false; }
void Building::OnDrag(const PointerEvent& e) {
  if (canMove && glm::distance(e.at, originalPosWhenDragging) > SQR_DRAG_THRESHOLD) isMoving = true;
  isDragging = true;
}

// In a spectated city, or without a TaskManager, no handler is added, so tasks and experience
// change nothing on this building.
void Building::OnStart() {
  if (CurrentGame::isSpectator || !TaskManager::Instance) return;
  TaskManager& tasks = *TaskManager::Instance;
  tasks.OnTaskAdded.Add(this, &Building::HandleTask);
  tasks.OnTaskComplete.Add(this, &Building::HandleTask);
  tasks.OnTaskCancel.Add(this, &Building::HandleOnTaskCancel);
  tasks.OnManualTask.Add(this, &Building::HandleOnManualTask);
  if (isHeadQuarter && CityManager::Instance) CityManager::Instance->totals.OnAddXp.Add(this, &Building::HandleOnAddXp);
}

// The record comes first, because position, model level and the signboard's check are all read
// from it.
void Building::InitializeBuilding(std::shared_ptr<::BuildingData> record) {
  BuildingData = std::move(record);
  object->SetPosition(BuildingData->GetPosition());
  InstantiateModel(BuildingData->level);
  if (BuildingData->upgrading) InstantiateUpgradingScaffolds();
  RefreshSignboard();
}
// The id is replaced by the caller's own, so the building can be found under the same name each
// time; it starts at level 1, already constructed.
void Building::ManuallyInitializeBuilding(const std::string& manualId) {
  vec3 at = object->Position();
  auto record = std::make_shared<::BuildingData>(at.x, at.y, at.z, 1, GetOriginalPrefabName());
  record->id = manualId;
  InitializeBuilding(std::move(record));
}

void Building::HandleOnAddXp(int, int, float, bool newLevel, Object*) {
  if (newLevel) RefreshSignboard();
}
// When the headquarters begins or ends a step, everybody looks anew at what it may do.
void Building::HandleTask(Task& task) {
  if (task.targetId.empty()) return;
  if (CityManager::Instance && task.targetId == CityManager::Instance->entities.GetHQId()) RefreshSignboard();
  if (task.targetId == GetId()) onBuildingTask.Raise(*this, task);
  // Added and completed tasks share this handler, so the status has to be checked before a finish
  // is played.
  bool isDone = task.status == Status::COMPLETED || task.status == Status::QUICK_COMPLETED;
  bool isSeen = task.type == TaskTypes::UPGRADE || task.type == TaskTypes::TRAINING ||
                task.type == TaskTypes::LEVELING_UP || task.type == TaskTypes::BUILDING_STATUE;
  // The target passes the event on, while the source plays the finish; the two ids may belong to
  // different things.
  if (isDone && isSeen && task.sourceId == GetId()) PlayFinish();
}
void Building::HandleOnManualTask(Task& task) {
  if (task.sourceId != GetId() || task.type == TaskTypes::PRODUCTION) return;
  if (CityManager::Instance) CityManager::Instance->selection.UnselectBuilding();
  PlayReady();
}
void Building::HandleOnTaskCancel(Task& task) {
  if (task.targetId != GetId()) return;
  if (task.type == TaskTypes::BUILDING_STATUE) PlayFinish();
  if (task.type != TaskTypes::UPGRADE) return;
  // Level 0 means that the construction itself was cancelled: nothing usable stands there, so the
  // building goes and its costs come back. At a higher level it returns to the model it had, and
  // nothing is paid back here.
  if (GetLevel() == 0 && CityManager::Instance) {
    CityManager::Instance->construction.DeleteBuilding(*this, true);
  } else {
    InstantiateModel(GetLevel());
    BuildingData->upgrading = false;
  }
  onBuildingTask.Raise(*this, task);
}

bool Building::UpgradeBuilding(int level, bool rightNow) {
  // An instant step is completed at once like one wanted right now, but its resources are still
  // charged; only rightNow passes empty costs. Scaffolds appear when neither applies.
  bool isInstant = GetTimeCostInSeconds(level) == 0 && autoFinish;
  if (!StartStep(level, rightNow || isInstant, rightNow ? Costs() : GetLevelCosts(GetLevel()))) return false;
  if (!rightNow && !isInstant) InstantiateUpgradingScaffolds();
  return true;
}
bool Building::UpgradeBuildingWithOutPay(int level, bool rightNow) { return StartStep(level, rightNow, {}); }

bool Building::StartStep(int level, bool rightNow, const Costs& costs) {
  TaskManager* tasks = TaskManager::Instance;
  Offer offer{.cost = costs, .seconds = GetTimeCostInSeconds(level), .place = *object};
  // The lambda below uses the TaskManager unchecked, so it relies on a refused offer not being
  // carried out.
  if (!tasks || !tasks->HasRoomFor(*this)) offer.refusal = {"NO_LONGER_AVAILABLE"};
  bool hasBegun = offer.Take("Upgrade Building", [&] {
    vec3 at = object->Position();
    // The construction step makes the record before the task, since GetId changes from the
    // object's name to the record's id once there is one.
    if (level == 0) BuildingData = std::make_shared<::BuildingData>(at.x, at.y, at.z, 0, GetOriginalPrefabName());
    auto task = tasks->CreateTask(*this, offer.seconds, TaskTypes::UPGRADE, false, GetBuildTaskProperty(), false, this);
    // Raised before the task may be completed below: IncreaseBuildingLevel lowers the flag, and
    // raising it afterwards could leave a finished building marked as growing.
    BuildingData->upgrading = true;
    if (rightNow) task->ChangeStatus(Status::QUICK_COMPLETED, true);
  });
  if (!hasBegun) Log::Warning("{0} can't start to grow", GetOriginalPrefabName());
  return hasBegun;
}

void Building::IncreaseBuildingLevel() {
  ++BuildingData->level;
  InstantiateModel(BuildingData->level);
  BuildingData->upgrading = false;
  // Comes after the level and the flag, so that the check behind the signboard sees the finished
  // step.
  RefreshSignboard();
  if (CityManager::Instance) SoundManager::PlayUI(CityManager::Instance->construction.defaultUpgradeSound);
}

// Repairs a record that says upgrading while no such task runs. Without a TaskManager the task
// list is empty too, so the tasks must be there before this is called. A building above level 0
// keeps its level and loses its scaffolds; one at level 0 was never finished and is deleted with
// its costs returned.
void Building::IntegrityCheck() {
  if (!BuildingData || !BuildingData->upgrading || IsUpgradeActive()) return;
  BuildingData->upgrading = false;
  Log::Error("[ERROR] Building {0} has something wrong and we have to fix it", GetOriginalPrefabName());
  if (GetLevel() > 0) return RemoveScaffolds();
  Log::Error("[ERROR] Building {0} has had some problem when building the fist time and we have to auto deleve it",
             GetOriginalPrefabName());
  CityManager::Instance->construction.DeleteBuilding(*this, true);
}

// Only the price of the first step comes back, whatever level was reached.
void Building::GiveBackCosts() { Offer{.cost = GetLevelCosts(0), .place = *object}.PayOut(); }

// Actions are refreshed and the event is raised only when the bonus was really added, so a
// repeated call with the same statue has no further effect.
bool Building::RegisterBonus(SculptorStatue& statue) {
  auto bonus = BuildingData ? statue.GetStatueBonusData() : nullptr;
  if (!bonus || !BuildingData->statuesBonuses.RegisterBonus(*bonus)) return false;
  RefreshActions();
  BonusRegistered.Raise(*this, statue);
  return true;
}
void Building::ClearBonus(SculptorStatue& statue) {
  if (!BuildingData) return;
  BuildingData->statuesBonuses.RemoveBonus(statue.GetStatueBonusData().get());
  RefreshActions();
}

// The value starts at what changes nothing, 0 for sums and 1 for products, and stays there when
// false is returned. Parts of 0.2 and 0.5 add up to 0.7; factors of 1.2 and 1.5 multiply to 1.8.
bool Building::GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const {
  float neutral = additive ? 0 : 1;
  value = neutral;
  const auto& game = CurrentGame::ShownGame();
  if (!game) return false;
  bool found = false;
  auto add = [&](float part) {
    value = additive ? value + part : value * part;
    found = true;
  };
  if (BuildingData && BuildingData->statuesBonuses.HasBonus(type))
    add(game->GetAccumulatedBonus(type, BuildingData->statuesBonuses, additive));
  float donations = includeDonations ? game->GetAccumulatedDonationsBonuses(type, additive) : neutral;
  // Donations equal to the neutral value count as none, so by themselves they don't make the
  // result true.
  if (donations != neutral) add(donations);
  return found;
}
