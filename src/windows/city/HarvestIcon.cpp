/*
 * Runs two bubbles over buildings: one to collect what a workshop has made, one to finish work
 * that waits for the player. Both subscribe to their building and to the task manager in Setup,
 * and from then on work out their look anew in CheckState whenever something happens. A touch
 * collects the resources, completes a task or opens the window where a statue gets its place.
 * ManualTaskIcon also keeps a static register by building id, which its instances enter in Setup
 * and leave in OnDestroy.
 */
#include "windows/city/HarvestIcon.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/city/CityManager.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/ResourceFollower.h"

DESCRIBE(HarvestIcon) {
  type.Base<QevUIFloat>();
  FIELDS(disableIfNoMinimum);
}
DESCRIBE(ManualTaskIcon) {
  type.Base<QevUIFloat>();
  FIELDS(m_button_Sculptor);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

namespace {
const char* PictureOf(TaskTypes type) {
  switch (type) {
    case TaskTypes::TRAINING:
      return "training";
    case TaskTypes::LEVELING_UP:
      return "upgrade";
    case TaskTypes::BUILDING_STATUE:
      return "statue";
    default:
      return "hammer";
  }
}
}  // namespace

void HarvestIcon::OnCreate() {
  QevUIFloat::OnCreate();
  icon = object->Get<Bubble>();
  object->Get<VeltrinButton>()->OnClickEvent.Add(this, &HarvestIcon::HarvestIconClicked);
}

void HarvestIcon::Setup(ProductionBuilding* production) {
  productionBuilding = production;
  // Without a workshop there is nothing to listen to, and the icon just closes.
  if (!production) return Close();
  icon->icon = ResourceFollower::IconOf(production->resource);
  production->OnMaxCapacity.Add(this, &HarvestIcon::HandleOnProduction);
  production->OnMinResourcesReached.Add(this, &HarvestIcon::HandleOnProduction);
  production->OnResourcesCollected.Add(this, &HarvestIcon::HandleOnProduction);
  production->onSelectBuilding.Add(this, &HarvestIcon::OnSelectBuilding);
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskCancel, &tasks->OnTaskComplete})
      event->Add(this, &HarvestIcon::HandleOnTask);
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnResourcesModified.Add(this, &HarvestIcon::HandleOnResourcesModified);
  Open();
}

void HarvestIcon::Open() {
  // Over the city the bubble stays away while its building is chosen. The one that does not float
  // stands among the buttons and opens all the same.
  if (!productionBuilding || (floating && productionBuilding->IsSelected())) return;
  QevUIFloat::Open(productionBuilding->object);
  CheckState();
}

void HarvestIcon::CheckState() {
  // Open shows the bubble first and then comes here, so this method may close it again at once, as
  // during an upgrade.
  if (!productionBuilding || productionBuilding->IsUpgradeActive()) return Close();
  bool isReady = productionBuilding->IsMinimumCapacityReached(), hasRoom = !productionBuilding->AreWarehousesFilled();
  // Full stores keep the bubble in sight even when there is too little to collect, as the player
  // should learn of them.
  if (!isReady && hasRoom && disableIfNoMinimum) return Close();
  // Reached only where disableIfNoMinimum is off, as the line above has closed the others. With 1
  // in stock the bubble is pale, with 5 but still below the minimum it is solid; both are stone.
  bool isPale = !isReady && hasRoom && productionBuilding->GetStoredResources() <= 1;
  icon->alpha = isPale ? 0.65f : 1;
  // Full stores, what is still too little, a full building where nothing is made any more, and a harvest.
  icon->fill = !hasRoom ? "red" : !isReady ? "stone" : productionBuilding->IsFilled() ? "saffron" : "cream";
}

void HarvestIcon::HandleOnResourcesModified(ResourceTypes type, int, int, Object*) {
  // A change of resources refreshes a bubble that is active but does not bring back a closed one.
  if (productionBuilding && type == productionBuilding->resource && object->IsActiveSelf()) CheckState();
}
void HarvestIcon::OnSelectBuilding(Building&, bool isSelected) {
  if (isSelected && floating)  // what is made from now on is fetched beside the other buttons
    Close();
  else
    Open();
}
void HarvestIcon::HandleOnTask(Task& task) {
  // Upgrades are matched by their target, the building that is being raised.
  if (!productionBuilding || task.type != TaskTypes::UPGRADE || task.targetId != productionBuilding->GetId()) return;
  if (task.IsActive())
    Close();
  else
    Open();
}

void HarvestIcon::HarvestIconClicked(Object&) {
  if (IgnoresClicks() || !productionBuilding) return;
  ProductionBuilding& works = *productionBuilding;
  // Asked first, so nothing is collected when there is no room for it.
  if (works.AreWarehousesFilled()) return ErrorMessageManager::Instance().ShowError(works.TellFilled(), true);
  if (works.IsMinimumCapacityReached())
    works.CollectResources("Harvest Icon");
  else if (works.GetStoredResources() == 0)
    ErrorMessageManager::Tell({"WAREHOUSE_EMPTY_ERROR"});
}

void ManualTaskIcon::OnCreate() {
  QevUIFloat::OnCreate();
  icon = object->Get<Bubble>();
  object->Get<VeltrinButton>()->OnClickEvent.Add(this, &ManualTaskIcon::HandleOnClick);
  m_button_Sculptor->OnClickEvent.Add(this, &ManualTaskIcon::HandleOnClickSculptorTask);
}
void ManualTaskIcon::OnDestroy() {
  // This icon is just ending, so it is compared through GetEvenIfEnded. An entry that belongs to
  // another icon stays.
  std::erase_if(buildingsids, [this](auto& known) { return known.second.GetEvenIfEnded() == this; });
}

// Above the bar of what else the building does, as where one has been trained while another learns a level.
void ManualTaskIcon::OnLateFrame() {
  constexpr float ABOVE = 48;
  const QevProgressBar* bar = building ? QevProgressBar::EntityHasAProgressBar(*building) : nullptr;
  // Worked out anew in each late frame, so the icon sinks back as soon as the bar is gone.
  shift.y = bar && bar->object->IsActive() ? -ABOVE : 0;
  QevUIFloat::OnLateFrame();
}

ManualTaskIcon* ManualTaskIcon::GetManualTaskIcon(const Building& building) {
  auto known = buildingsids.find(building.GetId());
  return known == buildingsids.end() ? nullptr : known->second.Get();
}

void ManualTaskIcon::Setup(Building& of) {
  building = of;
  // An entry that is already there is kept, so the first icon of a building remains the one that
  // GetManualTaskIcon finds.
  buildingsids.try_emplace(of.GetId(), this);
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskAdded, &tasks->OnManualTask, &tasks->OnTaskComplete, &tasks->OnTaskCancel})
      event->Add(this, &ManualTaskIcon::HandleOnTask);
  of.onSelectBuilding.Add(this, &ManualTaskIcon::OnSelectBuilding);
  // Work may have been waiting before this icon existed, and no event would tell of it again.
  CheckState();
}

Building::TaskList ManualTaskIcon::GetManualCompletedTask() const {
  // A list of its own, so a task can change its status while a caller walks through it.
  Building::TaskList waiting;
  if (building && TaskManager::Instance)
    for (auto& task : TaskManager::Instance->GetActiveTasksFromSource(building))
      if (task->status == Status::WAITING_MANUAL_COMPLETE) waiting.push_back(task);
  return waiting;
}

void ManualTaskIcon::CheckState() {
  shown_ = TaskTypes::NONE;
  m_button_Sculptor->object->SetActive(false);
  for (auto& task : GetManualCompletedTask()) {
    bool isTapped =
        task->type == TaskTypes::UPGRADE || task->type == TaskTypes::TRAINING || task->type == TaskTypes::LEVELING_UP;
    // A statue followed by finished training shows both: training takes the main bubble and the
    // statue moves to the second button. The first task that a touch can complete ends the search.
    if (isTapped && shown_ == TaskTypes::BUILDING_STATUE) m_button_Sculptor->object->SetActive(true);
    if (isTapped || task->type == TaskTypes::BUILDING_STATUE) shown_ = task->type;
    if (isTapped) break;
  }
  // Takes the second button's horizontal place, or 0 when the bubble stands alone.
  beside = m_button_Sculptor->object->IsActiveSelf() ? m_button_Sculptor->Get<Rect>()->at.x : 0;
  if (shown_ == TaskTypes::NONE) return Close();
  icon->icon = PictureOf(shown_);
  Open(building->object);
}

void ManualTaskIcon::CompleteTasks(TaskTypes type) {
  for (auto& task : GetManualCompletedTask())
    if ((type == TaskTypes::NONE || task->type == type) && task->type != TaskTypes::BUILDING_STATUE &&
        task->type != TaskTypes::PRODUCTION)
      return task->ChangeStatus(Status::COMPLETED, true);
}
void ManualTaskIcon::HandleOnClick(Object& source) {
  if (shown_ == TaskTypes::BUILDING_STATUE) return HandleOnClickSculptorTask(source);
  if (!IgnoresClicks()) CompleteTasks(shown_);
}
void ManualTaskIcon::HandleOnClickSculptorTask(Object&) {
  if (IgnoresClicks()) return;
  // The selection is dropped before the window opens, so the building's buttons do not stay behind
  // it.
  if (CityManager* city = CityManager::Instance) city->selection.GoIdle();
  OpenSecondBuildingWindow(*building);  // a statue is done when it has its place
}
void ManualTaskIcon::HandleOnTask(Task& task) {
  // Compared with the source, the building that does the work, just as GetManualCompletedTask
  // looks tasks up.
  if (building && task.sourceId == building->GetId()) CheckState();
}
void ManualTaskIcon::OnSelectBuilding(Building&, bool isSelected) {
  // Choosing the building has the effect of a touch on the icon, for whichever task comes first. A
  // spectator's choice completes nothing.
  if (isSelected && !CurrentGame::isSpectator) CompleteTasks(TaskTypes::NONE);
}
