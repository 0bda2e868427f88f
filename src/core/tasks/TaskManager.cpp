/*
 * Keeps the list of timed tasks, moves them through their states and tells listeners what became
 * of them. A pass, started by the timer or by a request through the task event, marks finished
 * tasks and then hands those no longer active to CarryOut. That removes the task, starts the next
 * one for its target, runs its action and raises the events. Load must supply the data before
 * tasks are created or queried, and binds saved ids to live entities again. The queries all filter
 * the same map and return shared pointers.
 */
#include "core/tasks/TaskManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"

namespace Veltrin::TaskManaging {
DESCRIBE(TaskManager) {
  type.Base<Component>();
  FIELDS(m_secondsToAppearFreeButton, cheatMode, pathTaskProperties, evaluateInterval);
}

Ref<TaskManager> TaskManager::Instance;

namespace {
void Attach(Task& task, AbstractEntity* target, AbstractEntity* source, TaskProperties* properties) {
  task.target = target;
  task.source = source;
  task.taskProperties = properties;
  // The ids stand beside the pointers so that Bind can find the same entities again after loading.
  task.targetId = target->GetId();
  if (source) task.sourceId = source->GetId();
  if (properties) task.propertyId = properties->GetId();
}

// Compares ids, not addresses. Null is the same as nothing, not even another null.
bool IsSame(const AbstractEntity* a, const AbstractEntity* b) { return a && b && a->GetId() == b->GetId(); }
}  // namespace

void TaskManager::OnCreate() {
  Instance = this;
  // Keeps a cheat setting left on in the data from working where the developer menu is off.
  if (!DeveloperMode::DeveloperMenuEnabled()) cheatMode = false;
  Task::OnEvaluationAsked().Add(this, &TaskManager::EvaluateTasks);
}

void TaskManager::OnDestroy() { ClearSubscriptions(); }

// The stage's step is scaled already: speeding the game up shortens the interval twice over.
void TaskManager::OnFrame() {
  elapsedTime_ += Step() * World::Get().stageSpeed;
  if (elapsedTime_ < evaluateInterval) return;
  // Time beyond the interval is dropped, and a long frame brings one pass, not several.
  elapsedTime_ = 0;
  EvaluateTasks();
}

void TaskManager::EvaluateTasks() {
  // Tasks are gathered first and carried out after the loop, because CarryOut removes them from
  // the map. The shared pointers also keep each task alive while its listeners run.
  std::vector<TaskRef> requested;
  for (auto& [id, task] : TaskManagerData::Tasks(data_->activeTasks)) {
    if (!task) continue;
    task->KeepProgress();
    if (task->GetProgress() >= 1) {
      // A task that completes by itself is marked and gathered below in the same pass. One that
      // needs the player goes from PROGRESS to waiting, and as that status fails the test next
      // time, OnManualTask is raised once.
      if (task->autoComplete) {
        task->status = Status::COMPLETED;
      } else if (task->status == Status::PROGRESS) {
        task->status = Status::WAITING_MANUAL_COMPLETE;
        OnManualTask(*task);
      }
    }
    if (!task->IsActive()) requested.push_back(task);
  }
  for (const TaskRef& task : requested)
    if (GetTask(task->id) == task) CarryOut(*task);  // a pass within this one may have done it
}

// The order matters to the listeners: the task is gone and the next one runs before anybody hears of it.
void TaskManager::CarryOut(Task& task) {
  if (task.IsActive()) return;
  // Read once at the start, so that the steps below follow the original request whatever happens
  // to the status meanwhile.
  const Status request = task.status;
  // Comes first, so that the action and the listeners see a finished task.
  if (request == Status::QUICK_COMPLETED) task.SetProgress(1);
  // Once it is out of the map, a pass set off by the next steps cannot pick it up again.
  data_->RemoveActiveTask(task.id);
  SaveSoon();
  ActiveNextTask(task.target);
  // A cancelled task runs no action and raises no completion event, while a quick completion
  // raises both its own event and the general one.
  if (request == Status::CANCELLED) return OnTaskCancel(task);
  if (task.taskProperties) task.taskProperties->DoTaskAction(task);
  if (request == Status::QUICK_COMPLETED) OnTaskQuickComplete(task);
  OnTaskComplete(task);
}

void TaskManager::ActiveNextTask(const AbstractEntity* target) {
  TaskList waiting = GetActiveTasks(target);
  // Takes the first in the order of the map, even if that one is running already.
  if (!waiting.empty()) waiting.front()->ChangeStatus(Status::PROGRESS);
}

bool TaskManager::HasRoomFor(const AbstractEntity& target) const {
  // Only running tasks take up room; paused ones and those waiting for the player do not.
  return int(GetActiveTasks(&target, Status::PROGRESS).size()) < target.GetMaxActivesTasks();
}

TaskManager::TaskRef TaskManager::CreateTask(AbstractEntity& target, double seconds, TaskTypes type, bool autoComplete,
                                             TaskProperties* taskProperties, bool pauseOtherTasks,
                                             AbstractEntity* source) {
  // Counted before the new task is stored, so it tells of older ones only.
  size_t running = GetActiveTasks(&target, Status::PROGRESS).size();
  if (!HasRoomFor(target)) {
    Log::Warning("Max queue reached: {0}", target.GetMaxActivesTasks());
    // A full target changes nothing: no task is stored, saved or announced.
    return nullptr;
  }
  auto task = std::make_shared<Task>();
  task->id = NewGuid();
  task->lengthInSeconds = cheatMode ? 2 : seconds;
  task->creationDate = task->startDate = CurrentGame::ServerTime();
  task->autoComplete = autoComplete;
  task->type = type;
  Attach(*task, &target, source, taskProperties);
  // Stored before OnTaskAdded is raised, so that a listener can already find the task by its id.
  data_->activeTasks[task->id] = task;
  if (running > 0 && pauseOtherTasks) {
    TaskList active = GetActiveTasks(&target);
    // Pauses the entry before the last: with two tasks the index is 0. This relies on the new task
    // being active and standing last, and on the older running one counted above.
    active[active.size() - 2]->ChangeStatus(Status::PAUSED, true);
  }
  SaveSoon();
  OnTaskAdded(*task);
  return task;
}

void TaskManager::PauseAllTasks() {
  for (auto& [id, task] : data_->activeTasks)
    if (task->status == Status::PROGRESS) task->ChangeStatus(Status::PAUSED);
}

void TaskManager::UnpauseAllTasks() {
  // Resumes whatever is paused, including tasks that CreateTask paused in favour of a newer one.
  for (auto& [id, task] : data_->activeTasks)
    if (task->status == Status::PAUSED) task->ChangeStatus(Status::PROGRESS);
}

// An empty collection makes the next Load read the properties again.
void TaskManager::ResetTaskManager() { taskPropertiesCollection_.clear(); }

void TaskManager::ClearSubscriptions() {
  for (Event<Task&>* event : {&OnTaskComplete, &OnTaskQuickComplete, &OnTaskCancel, &OnTaskAdded, &OnManualTask})
    event->Clear();
}

TaskManagerData& TaskManager::Load(std::shared_ptr<TaskManagerData> data, const Entities& gameEntities) {
  data_ = std::move(data);
  // Has to come before the loop, as Bind looks the properties up in this collection.
  LoadTaskPropertiesCollection();
  for (auto& [id, task] : TaskManagerData::Tasks(data_->activeTasks))
    if (!task || !Bind(*task, gameEntities)) data_->RemoveActiveTask(id);
  Scenes::Keep(*object);
  return *data_;
}

bool TaskManager::Bind(Task& task, const Entities& gameEntities) {
  auto find = [&](const char* what, const std::string& id) -> AbstractEntity* {
    auto found = gameEntities.find(id);
    if (found != gameEntities.end() && found->second) return found->second;
    Log::Error("[ERROR] {0}: {1} not found in gameEntities dictionary", what, id);
    return nullptr;
  };
  AbstractEntity* target = find("Target", task.targetId);
  // A task need not have a source, but one that names a source must find it.
  AbstractEntity* source = task.sourceId.empty() ? nullptr : find("Source", task.sourceId);
  if (!target || (!source && !task.sourceId.empty())) return false;
  TaskProperties* properties = nullptr;
  // No id means a task without properties, which is allowed; an unknown id rejects the task.
  if (!task.propertyId.empty()) {
    auto known = taskPropertiesCollection_.find(task.propertyId);
    if (known == taskPropertiesCollection_.end()) {
      Log::Error("[ERROR] Task properties not found: {0} target: {1}", task.propertyId, task.targetId);
      return false;
    }
    properties = known->second;
  }
  std::string error;
  // Runs on the entities found, before Attach, so a rejected task keeps its old links.
  if (!IsTaskIntegrityOK(source, target, task, error)) {
    Log::Error("[ERROR] Task integrity is wrong: {0} target: {1} source: {2}", error, task.targetId, task.sourceId);
    return false;
  }
  Attach(task, target, source, properties);
  return true;
}

void TaskManager::LoadTaskPropertiesCollection() {
  if (!taskPropertiesCollection_.empty()) return Log::Info("TaskManager load properties skipped");
  // Without a path the collection stays empty, and Bind then rejects each saved task that names
  // properties.
  if (pathTaskProperties.empty())
    return Log::Warning("[ERROR] YOU HAVE FORGOTTEN TO ADD A PATH TASK PROPERTIES. Task WILL NOT BE LOADED!!!!!!!!!!!");
  for (TaskProperties* properties : Assets::LoadAll<TaskProperties>(pathTaskProperties)) {
    if (taskPropertiesCollection_.contains(properties->GetId()))
      Log::Error("There are 2 o more properties with the same key (key: {0})", properties->GetId());
    // Of two with the same key the later one replaces the earlier.
    taskPropertiesCollection_[properties->GetId()] = properties;
  }
}

// Accepts everything; a derived manager overrides it to add its rules.
bool TaskManager::IsTaskIntegrityOK(AbstractEntity*, AbstractEntity*, const Task&, std::string&) { return true; }

// Keeps the order of the map and skips empty entries. The result is a list of its own, so callers
// may change the map while they walk through it.
template <class Test>
TaskManager::TaskList TaskManager::Filter(Test test) const {
  TaskList found;
  for (auto& [id, task] : data_->activeTasks)
    if (task && test(*task)) found.push_back(task);
  return found;
}

TaskManager::TaskRef TaskManager::GetTask(const std::string& taskId) const {
  auto found = data_->activeTasks.find(taskId);
  return found == data_->activeTasks.end() ? nullptr : found->second;
}

TaskManager::TaskList TaskManager::GetActiveTasks(const AbstractEntity* target) const {
  return Filter([&](const Task& t) { return t.IsActive() && IsSame(t.target, target); });
}

TaskManager::TaskList TaskManager::GetActiveTasks(TaskTypes type) const {
  // Tests the type alone, so tasks of any status and target are included, unlike in the overloads
  // that take a target.
  return Filter([&](const Task& t) { return t.type == type; });
}

TaskManager::TaskList TaskManager::GetActiveTasks(const AbstractEntity* target, Status status) const {
  return Filter([&](const Task& t) { return t.status == status && IsSame(t.target, target); });
}

TaskManager::TaskList TaskManager::GetActiveTasks(const AbstractEntity* target, TaskTypes type) const {
  return Filter([&](const Task& t) { return t.type == type && t.IsActive() && IsSame(t.target, target); });
}

TaskManager::TaskRef TaskManager::GetFirstActiveTask(const AbstractEntity* target, TaskTypes type) const {
  TaskList all = GetActiveTasks(target, type);
  return all.empty() ? nullptr : all.front();
}

bool TaskManager::HasTaskType(const AbstractEntity* target, TaskTypes type) const {
  return GetFirstActiveTask(target, type) != nullptr;
}

bool TaskManager::IsFirstActiveTaskProgressGreaterOrEqualThan(const AbstractEntity* target, TaskTypes type,
                                                              float progress) const {
  TaskRef first = GetFirstActiveTask(target, type);
  // Without such a task the answer is false, even for a progress of 0.
  return first && first->GetProgress() >= progress;
}

TaskManager::TaskList TaskManager::GetActiveTasksFromSource(const AbstractEntity* source) const {
  return Filter([&](const Task& t) { return t.IsActive() && IsSame(t.source, source); });
}

TaskManager::TaskList TaskManager::GetActiveTasksFromSource(const AbstractEntity* source, TaskTypes type) const {
  return Filter([&](const Task& t) { return t.type == type && t.IsActive() && IsSame(t.source, source); });
}

int TaskManager::CountActiveTasksFromSource(const AbstractEntity* source, TaskTypes type) const {
  return int(GetActiveTasksFromSource(source, type).size());
}

std::vector<AbstractEntity*> TaskManager::GetAllTargets() const {
  std::vector<AbstractEntity*> targets;
  for (auto& [id, task] : data_->activeTasks)
    if (task && task->target && std::find(targets.begin(), targets.end(), task->target) == targets.end())
      targets.push_back(task->target);
  return targets;
}
}  // namespace Veltrin::TaskManaging
