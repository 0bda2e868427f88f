/*
 * Keeps a badge with the number of building kinds that still have room in the city, refreshed when
 * the scene is ready and on each upgrade task event. It counts kinds, not places: one kind with
 * three free places and another with one give 2.
 */
#include "windows/city/AvailableBuildingsIcon.h"

#include "core/scenes/SceneSignals.h"
#include "core/tasks/TaskManager.h"
#include "data/player/UserInfo.h"
#include "rules/city/CityManager.h"

DESCRIBE(AvailableBuildingsIcon) {
  type.Base<Component>();
  FIELDS(category, checkDecoration);
}

void AvailableBuildingsIcon::OnCreate() {
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { RefreshBuildings(); });
  Building::onBuildingTask.Add(this, [this](Building&, Building::Task& task) {
    if (task.type == TaskTypes::UPGRADE) RefreshBuildings();
  });
}

bool AvailableBuildingsIcon::Counts(const Building& kind, const Building::TaskList& upgrades) const {
  if (kind.category == BuildingCategories::SCULPTOR_STATUE) return false;
  if (kind.category == BuildingCategories::DECORATION && !checkDecoration) return false;
  if (category != BuildingCategories::NONE && category != kind.category) return false;
  // A kind that is under construction or being upgraded anywhere doesn't count, even with places
  // left. Tasks whose target isn't a building are passed over.
  for (auto& task : upgrades)
    if (auto* target = dynamic_cast<Building*>(task->target.Get());
        target && target->GetOriginalPrefabName() == kind.GetOriginalPrefabName())
      return false;
  return CityManager::Instance->entities.GetCountBuildingInCity(kind) < kind.GetMaxBuildings();
}

void AvailableBuildingsIcon::RefreshBuildings() {
  using Veltrin::TaskManaging::TaskManager;
  // Signals can arrive while there is no city. A missing task manager only means that no upgrades
  // are running.
  if (!CityManager::Instance) return;
  Building::TaskList upgrades =
      TaskManager::Instance ? TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE) : Building::TaskList();
  const auto& kinds = CityManager::Instance->construction.GetAllAvailableBuildings();
  auto count = std::ranges::count_if(kinds, [&](Building* kind) { return Counts(*kind, upgrades); });
  object->Get<Badge>()->text = count > 0 ? std::to_string(count) : "";
}
