#pragma once
#include "core/tasks/AbstractEntity.h"
#include "data/tasks/Task.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/floats/QevUIFloat.h"

// The timed work of a building, over it: how far the shortest task is, and how many wait behind it. With two kinds of
// work at once, a button goes from one to the other. It closes when all is done.
class QevProgressBar : public QevUIFloat {
 public:
  using TaskRef = std::shared_ptr<Veltrin::TaskManaging::Task>;
  using TaskList = std::vector<TaskRef>;
  Event<Veltrin::TaskManaging::Task&> OnTaskSwitch;
  DESCRIBED_CLASS(QevProgressBar)

  static QevProgressBar* EntityHasAProgressBar(const AbstractEntity& entity);
  void InitBar(AbstractEntity& source, TaskRef task) { InitBar(source, TaskList{std::move(task)}, {}); }
  void InitBar(AbstractEntity& source, TaskList tasks, TaskList secondaryTasks);
  void Reset();  // forgets its tasks and closes
  const TaskRef& GetSelectedTask() const { return selectedTask; }
  bool HasAnActiveTask() const;
  void Open(Object* over) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void SetActiveTask(bool second);
  void ManualUpdate();
  void OnTaskChange(Task&) { ManualUpdate(); }
  void SecondaryTaskIconClicked(Object&);
  void HandleOnTaskFinished(Task& task);

  Ref<VeltrinButton> taskSwitchButton;
  Ref<Image> icon1, icon2;
  Ref<Text> qty1, qty2;
  Ref<Bar> mySlider;
  TaskList primaryTasks, secondaryTasks;
  bool followsSecond = false;
  TaskRef selectedTask;
  Ref<AbstractEntity> source;
};
