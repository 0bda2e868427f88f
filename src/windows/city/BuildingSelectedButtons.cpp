#include "windows/city/BuildingSelectedButtons.h"

#include "core/tasks/TaskManager.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "windows/city/CityHud.h"
#include "windows/common/popups/YesNoWindow.h"

DESCRIBE(BuildingSelectedButtons) {
  type.Base<Component>();
  FIELDS(top, bottom, buildingName, buildingLevel, hqRequiredText, bar, infoButton, upgradeButton, specialButton,
         secondButton, cancelButton, rotateButton, hardCoinButton);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

void BuildingSelectedButtons::OnCreate() {
  auto listen = [this](const Ref<Tile>& button, void (BuildingSelectedButtons::*handler)(Object&)) {
    button->object->Get<VeltrinButton>()->OnClickEvent.Add(this, handler);
  };
  listen(infoButton, &BuildingSelectedButtons::OnClickEventedInfo);
  listen(upgradeButton, &BuildingSelectedButtons::OnClickEventedInfo);
  listen(specialButton, &BuildingSelectedButtons::OnClickEventedSpecial);
  listen(secondButton, &BuildingSelectedButtons::OnClickEventedSecond);
  listen(cancelButton, &BuildingSelectedButtons::OnClickEventCancel);
  listen(rotateButton, &BuildingSelectedButtons::OnRotateButton);
  bar->OnTaskSwitch.Add(this, &BuildingSelectedButtons::OnTaskSwitch);
  object->SetActive(false);
}

void BuildingSelectedButtons::OnEnable() {
  TaskManager* tasks = TaskManager::Instance;
  if (!tasks) return;
  for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskComplete, &tasks->OnTaskCancel})
    event->Add(this, &BuildingSelectedButtons::HandleOnTask);
}
void BuildingSelectedButtons::OnDisable() {
  TaskManager* tasks = TaskManager::Instance;
  if (!tasks) return;
  for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskComplete, &tasks->OnTaskCancel})
    event->Remove(this, &BuildingSelectedButtons::HandleOnTask);
}

void BuildingSelectedButtons::Open(Building& building) {
  QevUIFloat::IgnoreClicks();
  myBuilding = building;
  object->SetActive(true);
  top->offset = building.selectedButtonsTopOffset;
  bottom->offset = building.selectedButtonsBottomOffset;
  top->Open(building.object);
  bottom->Open(building.object);
  Configure();
}
void BuildingSelectedButtons::Close() {
  QevUIFloat::IgnoreClicks();
  if (bar) bar->Reset();
  myBuilding = nullptr;
  object->SetActive(false);
}

void BuildingSelectedButtons::Configure() {
  if (!myBuilding) return;
  BuildingActions actions = ActionsOf(*myBuilding);
  buildingName->text = actions.name;
  buildingLevel->text = actions.level;
  buildingLevel->object->SetActive(!actions.level.empty());
  hqRequiredText->text = actions.neededHq;
  hqRequiredText->object->SetActive(!actions.neededHq.empty());
  infoButton->object->SetActive(actions.info);
  upgradeButton->object->SetActive(actions.upgrade);
  cancelButton->object->SetActive(actions.cancel);
  rotateButton->object->SetActive(actions.rotate);
  ShowDoor(*specialButton, actions.special);
  ShowDoor(*secondButton, actions.second);
  bar->InitBar(*myBuilding, actions.upgrades, actions.works);
  bar->object->SetActive(bar->HasAnActiveTask());
  ShowHardButton(bar->HasAnActiveTask());
}

void BuildingSelectedButtons::ShowDoor(Tile& button, const BuildingDoor& door) {
  button.object->SetActive(!door.window.empty());
  if (door.window.empty()) return;
  button.icon = door.icon;
  button.label = Words::Key(door.labelKey);
  button.object->Get<VeltrinButton>()->SetInteractable(door.ready);
}

std::shared_ptr<BuildingSelectedButtons::Task> BuildingSelectedButtons::SelectedTask() const {
  return bar->HasAnActiveTask() ? bar->GetSelectedTask() : nullptr;
}
void BuildingSelectedButtons::ShowHardButton(bool isNeeded) {
  auto task = SelectedTask();
  hardCoinButton->object->SetActive(isNeeded && task);
  if (isNeeded && task)
    hardCoinButton->Initialize(*task, myBuilding->nameKey, "Building Selected Quick Complete",
                               [this](bool paid) { FinishNow(paid); });
}
void BuildingSelectedButtons::OnFrame() {
  if (!myBuilding) return Close();
  KeepApart();
  if (auto task = SelectedTask()) hardCoinButton->RefreshTime(float(task->GetRemainingSeconds()));
}

// At the edge of the screen the buttons stay below the name.
void BuildingSelectedButtons::KeepApart() {
  constexpr float GAP = 8;
  if (free_ == Margins()) free_ = top->taken;
  top->taken.bottom = free_.bottom + bottom->Get<Rect>()->Size().y + GAP;
  bottom->taken.top = free_.top + top->Get<Rect>()->Size().y + GAP;
}

void BuildingSelectedButtons::FinishNow(bool paid) {
  if (auto task = SelectedTask(); paid && task) task->ChangeStatus(Status::QUICK_COMPLETED, true);
  Configure();
}

void BuildingSelectedButtons::OnClickEventedInfo(Object&) {
  if (myBuilding) CityHud::Instance->OpenSelectedBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnClickEventedSpecial(Object&) {
  if (myBuilding) OpenSpecialBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnClickEventedSecond(Object&) {
  if (myBuilding) OpenSecondBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnRotateButton(Object&) {
  if (auto* decoration = dynamic_cast<DecorationBuilding*>(myBuilding.Get())) decoration->Rotate();
}
void BuildingSelectedButtons::OnClickEventCancel(Object&) {
  auto& window = QevWindow::Of<YesNoWindow>();
  window.Open([this](bool yes) { CancelTask(yes); }, "ARE_YOU_SURE", "CANCEL_TASK_RECOVER_ALL", true);
}
void BuildingSelectedButtons::CancelTask(bool yes) {
  if (!yes) return;
  if (auto task = SelectedTask()) return task->ChangeStatus(Status::CANCELLED, true);
  Log::Error("Something is wrong, you are cancelling taks but no active tasks are available for this entity: {0}",
             myBuilding ? myBuilding->object->name : "none");
}
