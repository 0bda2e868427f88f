/*
 * Lets a building produce one resource over time and hand it to the player. Progress of a task,
 * times the capacity, is the stored amount, so nothing is counted up unit by unit. Collecting
 * cancels that task and starts a new one, which carries over what the warehouses could not take.
 * An upgrade stops production, and each frame the fill level is compared with remembered flags to
 * raise events.
 */
#include "rules/city/buildings/ProductionBuilding.h"

#include "core/sound/SoundManager.h"
#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(ProductionBuilding) {
  type.Base<Building>();
  FIELDS(resource, minimumProgress);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

namespace {
constexpr double SECONDS_AN_HOUR = 3600, ROUNDING = 1e-4;  // whole units are not lost to rounding
}

int ProductionBuilding::GetCapacity(int row) const {
  const BuildingSheet& sheet = BuildingSheet::Of(GetOriginalPrefabName());
  // The store holds twice the sheet's figure: 500 there means 1000 here.
  return 2 * sheet.Whole("CAPACITY_" + EnumName(resource), row, "Production building capacity");
}
float ProductionBuilding::GetProductionRatioInSeconds(int row) const {
  const BuildingSheet& sheet = BuildingSheet::Of(GetOriginalPrefabName());
  float perHour = sheet.Number("PRODUCTION_" + EnumName(resource), row, "Production building ratio in seconds");
  // Bonuses are summed from 0 and added to 1. With 360 an hour and bonuses of 0.1 and 0.2, the
  // rate is 0.1 * 1.3 = 0.13 a second.
  float bonus = 0;
  GetBonus(BonusTypes::PRODUCTION, true, true, bonus);
  return float(perHour / SECONDS_AN_HOUR) * (1 + bonus);
}
int ProductionBuilding::GetProductionRatioInHours(int row) const {
  return int(std::floor(GetProductionRatioInSeconds(row) * SECONDS_AN_HOUR + ROUNDING));
}
double ProductionBuilding::TimeToFillCapacity() const {
  // A capacity of 1000 at 0.1 a second takes 10000 seconds. An unbuilt or idle producer gives 0,
  // which StartToProduce takes as a reason not to start.
  double perSecond = GetLevel() > 0 ? GetProductionRatioInSeconds(GetLevel() - 1) : 0;
  return perSecond > 0 ? GetCapacity() / perSecond : 0;
}
int ProductionBuilding::GetStoredResources() const {
  if (!currentproductionTask) return 0;
  // Progress is a float: 0.29 of 100 comes out just below 29, and the small addition keeps the
  // floor from losing that unit.
  return int(std::floor(double(currentproductionTask->GetProgress()) * GetCapacity() + ROUNDING));
}
float ProductionBuilding::GetNormalizedStorageCapacity() const {
  return currentproductionTask ? currentproductionTask->GetProgress() : 0;
}
bool ProductionBuilding::IsMinimumCapacityReached() const {
  // Without a task, for instance during an upgrade, the last known answer holds.
  if (!currentproductionTask) return minimumReached;
  if (minimumProgress != 0) return currentproductionTask->GetProgress() >= minimumProgress;
  // With no minimum set, one whole unit is enough, and the answer then stays true until a
  // collection resets it.
  return minimumReached || GetStoredResources() > 0;
}
bool ProductionBuilding::AreWarehousesFilled() const {
  return QevResourcesManager::Instance && QevResourcesManager::Instance->GetCapacityDiff(resource, 0) == 0;
}
std::string ProductionBuilding::TellFilled() const {
  return VeltrinLocalization::Get("WAREHOUSE_FILLED_ERROR", {VeltrinLocalization::Get("_" + EnumName(resource))});
}

void ProductionBuilding::OnStart() {
  Building::OnStart();
  if (!CurrentGame::isSpectator) StartToProduce(0);
}

bool ProductionBuilding::StartToProduce(float initialProgress) {
  TaskManager* tasks = TaskManager::Instance;
  // Needs a placed, built building that is not being upgraded.
  if (!tasks || !IsPlaced() || GetLevel() < 1 || IsUpgradeActive()) return false;
  // A task that is already active is taken up again, and resumed if paused; initialProgress then
  // has no effect. This keeps the store's contents when OnStart asks for a start from 0.
  currentproductionTask = tasks->GetFirstActiveTask(this, TaskTypes::PRODUCTION);
  if (currentproductionTask) {
    if (currentproductionTask->status == Status::PAUSED) currentproductionTask->ChangeStatus(Status::PROGRESS, true);
    return true;
  }
  double seconds = TimeToFillCapacity();
  if (seconds <= 0) return false;
  currentproductionTask =
      tasks->CreateTask(*this, seconds, TaskTypes::PRODUCTION, false, GetBuildTaskProperty(), false, this);
  if (currentproductionTask) currentproductionTask->SetProgress(initialProgress);
  return currentproductionTask != nullptr;
}
void ProductionBuilding::StopProducing() {
  // The member is emptied before the status changes, so whatever reacts to the cancelling finds no
  // current task.
  if (auto task = std::exchange(currentproductionTask, nullptr)) task->ChangeStatus(Status::CANCELLED, true);
}

void ProductionBuilding::CollectResources(const std::string&) {
  // Read before production stops, because without a task the stored amount is 0.
  int stored = GetStoredResources(), capacity = GetCapacity();
  int added = QevResourcesManager::Instance->Earn(resource, stored, object);
  // When nothing fits in the warehouses, the task runs on untouched.
  if (added < 1) return;
  if (auto* option = QevResourcesManager::Instance->GetResourceOption(resource)) SoundManager::PlayUI(option->sound);
  int surplus = stored - added;
  if (currentproductionTask) {
    StopProducing();
    // With 800 of 1000 stored and room for 500, the surplus of 300 restarts the task at 0.3. A
    // part of a unit is dropped.
    StartToProduce(surplus >= 1 ? float(double(surplus) / capacity) : 0);
  }
  // Set directly, so a surplus above the minimum does not raise OnMinResourcesReached again. The
  // strict comparison keeps an empty store at false even when the minimum is 0.
  minimumReached = GetNormalizedStorageCapacity() > minimumProgress;
  maximumReached = false;
  OnResourcesCollected.Raise(*this);
}

void ProductionBuilding::CacheAndNotifyCapacities() {
  if (!currentproductionTask) return;
  bool isEnough = IsMinimumCapacityReached();
  // Raised only when the flag turns true, not on each frame while there is enough.
  if (std::exchange(minimumReached, isEnough) != isEnough && isEnough) OnMinResourcesReached.Raise(*this);
  if (std::exchange(maximumReached, IsFilled()) != maximumReached && maximumReached) OnMaxCapacity.Raise(*this);
}

// What is not collected before the building grows is lost.
void ProductionBuilding::HandleTask(Task& task) {
  Building::HandleTask(task);
  // Other tasks leave production alone. Once the upgrade is no longer active, however it ended,
  // the store starts again from empty.
  if (task.type != TaskTypes::UPGRADE || task.targetId != GetId()) return;
  if (task.IsActive())
    StopProducing();
  else
    StartToProduce(0);
}

void ProductionBuilding::RefreshActions() {
  // A changed rate or capacity gives a new time to fill; a time of 0 is not passed on to the
  // running task. The city's totals are refreshed either way.
  if (currentproductionTask && TimeToFillCapacity() > 0)
    currentproductionTask->ChangeLength(float(TimeToFillCapacity()));
  if (CityManager* city = CityManager::Instance) city->totals.CacheProduction();
}

bool ProductionBuilding::GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const {
  bool found = Building::GetBonus(type, includeDonations, additive, value);
  // A resource other than gold, wood or stone is treated as iron.
  BonusTypes own = resource == ResourceTypes::GOLD    ? BonusTypes::PRODUCTION_GOLD
                   : resource == ResourceTypes::WOOD  ? BonusTypes::PRODUCTION_WOOD
                   : resource == ResourceTypes::STONE ? BonusTypes::PRODUCTION_STONE
                                                      : BonusTypes::PRODUCTION_IRON;
  const auto& game = CurrentGame::ShownGame();
  auto statue = game ? game->GetGeneralBonus(GeneralBonusReason::DECORATION_STATUE, own) : nullptr;
  if (!statue) return found;
  // Added to a base of 0.2, a statue's 0.1 gives 0.3; without a statue, the base result stands.
  value = additive ? value + statue->bonusValue : value * statue->bonusValue;
  return true;
}
