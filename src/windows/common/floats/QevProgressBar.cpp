/*
 * Shows the progress of one selected task out of up to two lists that belong to an entity. InitBar
 * sorts the lists, selects from the first and opens the widget; a repeating timer and the task's
 * own change event then refresh the slider. When a task ends, it is taken out and InitBar runs
 * again with what is left, until both lists are empty and Reset closes the bar. A map from entity
 * ids to floating bars lets others find the bar of an entity.
 */
#include "windows/common/floats/QevProgressBar.h"

#include "core/tasks/QevTaskProperty.h"
#include "core/tasks/TaskManager.h"
#include "engine/base/log.h"

DESCRIBE(QevProgressBar) {
  type.Base<QevUIFloat>();
  FIELDS(taskSwitchButton, icon1, icon2, qty1, qty2, mySlider);
}

using namespace Veltrin::TaskManaging;

namespace {
std::map<std::string, Ref<QevProgressBar>> entitiesWithProgressBar;

// The list must not be empty, since its first task gives the icon. One task shows no quantity;
// three show "x3".
void ShowKind(const QevProgressBar::TaskList& tasks, Image& icon, Text& quantity) {
  auto* kind = dynamic_cast<const QevTaskProperty*>(tasks.front()->taskProperties);
  icon.icon = kind && !kind->icon.empty() ? kind->icon : "hammer";
  quantity.text = "x" + std::to_string(tasks.size());
  quantity.object->SetActive(tasks.size() > 1);
}
}  // namespace

QevProgressBar* QevProgressBar::EntityHasAProgressBar(const AbstractEntity& entity) {
  auto known = entitiesWithProgressBar.find(entity.GetId());
  return known == entitiesWithProgressBar.end() ? nullptr : known->second.Get();
}

void QevProgressBar::OnCreate() {
  QevUIFloat::OnCreate();
  taskSwitchButton->OnClickEvent.Add(this, &QevProgressBar::SecondaryTaskIconClicked);
}
void QevProgressBar::OnEnable() {
  QevUIFloat::OnEnable();
  TaskManager* manager = TaskManager::Instance;
  if (!manager) {
    Log::Error("QevTaskManager not found!");
    return Reset();
  }
  // Done, finished by hand or cancelled: in each case the task leaves the bar in the same way.
  for (auto* event : {&manager->OnTaskComplete, &manager->OnManualTask, &manager->OnTaskCancel})
    event->Add(this, &QevProgressBar::HandleOnTaskFinished);
  constexpr float GLANCES = 0.2f;  // seconds; once in each second it would now and then miss one
  Every(GLANCES, [this] { ManualUpdate(); });
}
void QevProgressBar::OnDisable() {
  if (TaskManager* manager = TaskManager::Instance)
    for (auto* event : {&manager->OnTaskComplete, &manager->OnManualTask, &manager->OnTaskCancel})
      event->Remove(this, &QevProgressBar::HandleOnTaskFinished);
}

void QevProgressBar::InitBar(AbstractEntity& entity, TaskList tasks, TaskList others) {
  source = entity;
  primaryTasks = std::move(tasks);
  secondaryTasks = std::move(others);
  // Work only in the second list moves to the first, so that the first has a task to select
  // whenever there is one.
  if (primaryTasks.empty()) std::swap(primaryTasks, secondaryTasks);
  if (primaryTasks.empty()) return Reset();
  // The shortest comes first and is the one followed: of lengths 30, 10 and 20 it is the 10. Equal
  // ones keep their order.
  for (TaskList* list : {&primaryTasks, &secondaryTasks})
    std::stable_sort(list->begin(), list->end(), [](auto& a, auto& b) { return a->GetLength() < b->GetLength(); });
  taskSwitchButton->object->SetActive(!secondaryTasks.empty());
  SetActiveTask(false);
  // The first floating bar of an entity keeps the entry; a later one does not replace it.
  if (auto& known = entitiesWithProgressBar[entity.GetId()]; floating && !known) known = this;
  Open(entity.object);
}

void QevProgressBar::SetActiveTask(bool second) {
  followsSecond = second;
  const TaskList &shown = second ? secondaryTasks : primaryTasks, &other = second ? primaryTasks : secondaryTasks;
  // The old task is let go before selectedTask changes, or it would go on calling this bar.
  if (selectedTask) selectedTask->OnTaskChange.Remove(this, &QevProgressBar::OnTaskChange);
  selectedTask = shown.front();
  selectedTask->OnTaskChange.Add(this, &QevProgressBar::OnTaskChange);
  ShowKind(shown, *icon1, *qty1);
  if (!other.empty()) ShowKind(other, *icon2, *qty2);
  ManualUpdate();
  mySlider->Jump();
}

void QevProgressBar::ManualUpdate() {
  if (!selectedTask) return;
  mySlider->value = selectedTask->GetProgress();
  mySlider->text = selectedTask->GetAutoFormatedDate();
}

void QevProgressBar::SecondaryTaskIconClicked(Object&) {
  if (secondaryTasks.empty()) return;
  SetActiveTask(!followsSecond);
  OnTaskSwitch.Raise(*selectedTask);
}

void QevProgressBar::HandleOnTaskFinished(Task& task) {
  auto isIt = [&](const TaskRef& t) { return t.get() == &task; };
  // The manager reports tasks of all entities; if neither list held this one, the bar stays as it
  // is.
  if (std::erase_if(primaryTasks, isIt) + std::erase_if(secondaryTasks, isIt) == 0 || !source) return;
  // Read before InitBar, which goes back to the first list. If the first list is empty, InitBar
  // moves the second into its place and there is nothing to switch to.
  bool staysWithSecond = followsSecond && !primaryTasks.empty();
  // Copies, since the bar starts anew with them.
  InitBar(*source, TaskList(primaryTasks), TaskList(secondaryTasks));
  if (staysWithSecond && !secondaryTasks.empty()) SetActiveTask(true);
}

void QevProgressBar::Open(Object* over) {
  QevUIFloat::Open(over);
  // A task that is no longer in progress is handled as finished at once. That leads through
  // InitBar back to here, so ended tasks drop out one by one until an active one is selected or
  // none is left. The copied reference keeps the task alive while the lists let go of it.
  if (selectedTask && !HasAnActiveTask()) HandleOnTaskFinished(*TaskRef(selectedTask));
}
bool QevProgressBar::HasAnActiveTask() const { return selectedTask && selectedTask->status == Status::PROGRESS; }

void QevProgressBar::Reset() {
  std::erase_if(entitiesWithProgressBar, [this](auto& known) { return known.second.GetEvenIfEnded() == this; });
  if (selectedTask) selectedTask->OnTaskChange.Remove(this, &QevProgressBar::OnTaskChange);
  selectedTask = nullptr;
  source = nullptr;
  primaryTasks.clear();
  secondaryTasks.clear();
  Close();
}
