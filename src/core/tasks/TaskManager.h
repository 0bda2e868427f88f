#pragma once
#include "core/tasks/AbstractEntity.h"
#include "core/tasks/TaskProperties.h"
#include "data/tasks/TaskManagerData.h"

namespace Veltrin::TaskManaging {
// Every timer of the city. A task's time runs on the server's clock, the game closed or not; this manager looks at all
// tasks once a second, completes those whose time is up or lets them wait for the player, saves what begins or ends,
// and tells who listens.
//
// COMPLETED, QUICK_COMPLETED and CANCELLED are requests (Task::ChangeStatus) that the next pass carries out.
class TaskManager : public Component {
 public:
  using TaskRef = std::shared_ptr<Task>;
  using TaskList = std::vector<TaskRef>;
  using Entities = OrderedMap<std::string, Ref<AbstractEntity>>;
  static Ref<TaskManager> Instance;

  Event<Task&> OnTaskComplete;       // also after OnTaskQuickComplete
  Event<Task&> OnTaskQuickComplete;  // paid for or skipped
  Event<Task&> OnTaskCancel;
  Event<Task&> OnTaskAdded;
  Event<Task&> OnManualTask;  // its time is up; it waits for the player

  // Works on the given tasks from now on. Those whose target, source or properties do not exist are dropped.
  TaskManagerData& Load(std::shared_ptr<TaskManagerData> data, const Entities& gameEntities);
  bool HasRoomFor(const AbstractEntity& target) const;  // for one more running task
  // None when there is no room for it. With pauseOtherTasks the one added before it pauses, and
  // goes on when this one is done.
  TaskRef CreateTask(AbstractEntity& target, double seconds, TaskTypes type, bool autoComplete,
                     TaskProperties* taskProperties = nullptr, bool pauseOtherTasks = false,
                     AbstractEntity* source = nullptr);
  void EvaluateTasks();
  void PauseAllTasks();
  void UnpauseAllTasks();
  void ResetTaskManager();  // before and after another player's city is shown
  void ClearSubscriptions();

  TaskRef GetTask(const std::string& taskId) const;
  const TaskManagerData::Tasks& GetAllActiveTasks() const { return data_->activeTasks; }
  const TaskManagerData::Tasks& GetCompletedTasks() const { return data_->completedTasks; }
  // Active are the tasks that no request ends.
  TaskList GetActiveTasks(const AbstractEntity* target) const;
  TaskList GetActiveTasks(TaskTypes type) const;  // whatever their status
  TaskList GetActiveTasks(const AbstractEntity* target, Status status) const;
  TaskList GetActiveTasks(const AbstractEntity* target, TaskTypes type) const;
  TaskRef GetFirstActiveTask(const AbstractEntity* target, TaskTypes type) const;
  bool HasTaskType(const AbstractEntity* target, TaskTypes type) const;
  bool IsFirstActiveTaskProgressGreaterOrEqualThan(const AbstractEntity* target, TaskTypes type, float progress) const;
  TaskList GetActiveTasksFromSource(const AbstractEntity* source) const;
  TaskList GetActiveTasksFromSource(const AbstractEntity* source, TaskTypes type) const;
  int CountActiveTasksFromSource(const AbstractEntity* source, TaskTypes type) const;
  std::vector<AbstractEntity*> GetAllTargets() const;
  int SecondsToAppearFreeButton() const { return m_secondsToAppearFreeButton; }

  int m_secondsToAppearFreeButton = 600;  // a task this short may be finished for nothing
  bool cheatMode = false;                 // tasks take two seconds; development builds only
  std::string pathTaskProperties = "Tasks";
  float evaluateInterval = 1;
  DESCRIBED_CLASS(TaskManager)

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;
  virtual bool IsTaskIntegrityOK(AbstractEntity* source, AbstractEntity* target, const Task& task, std::string& error);

 private:
  void LoadTaskPropertiesCollection();
  bool Bind(Task& task, const Entities& gameEntities);
  void CarryOut(Task& task);
  void ActiveNextTask(const AbstractEntity* target);
  template <class Test>
  TaskList Filter(Test test) const;

  std::shared_ptr<TaskManagerData> data_ = std::make_shared<TaskManagerData>();
  std::map<std::string, TaskProperties*> taskPropertiesCollection_;
  float elapsedTime_ = 0;
};
}  // namespace Veltrin::TaskManaging
