/*
 * Finds the running task that keeps a gladiator busy and shows its kind, its remaining time and a
 * button to finish it. Initialize starts listening to the TaskManager, and the end of the task is
 * passed on through OnTaskDone. For a fallen gladiator without a task, SetDeadType fills the same
 * display.
 */
#include "windows/fight/placing/FighterStatusUI.h"

#include "data/gladiators/FighterData.h"
#include "rules/gladiators/FighterSettings.h"
#include "windows/common/prices/QevBuyHardButton.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

DESCRIBE(FighterStatusUI) {
  type.Base<Component>();
  FIELDS(statusIcon, statusText, timeText, time);
}

void FighterStatusUI::OnDisable() {
  ListenToTasks(false);
  timer_.Stop();
}

bool FighterStatusUI::Initialize(const Fighter& fighter, QevBuyHardButton& hardButton) {
  fighter_ = fighter;
  hardButton_ = hardButton;
  task_ = nullptr;
  hardButton.object->SetActive(false);
  // Drops listeners from an earlier call, so a card refreshed twice doesn't hear each event twice.
  ListenToTasks(false);
  if (const TaskManager* tasks = TaskManager::Instance)
    for (auto& [id, task] : tasks->GetAllActiveTasks())
      if (!task_ && task->targetId == fighter->id && task->status == Status::PROGRESS) task_ = task;
  object->SetActive(task_ != nullptr);
  if (!task_) return false;
  ListenToTasks(true);
  SetTaskType(task_->type);
  timer_ = Every(1, [this] { ShowTime(); });
  return true;
}

void FighterStatusUI::ListenToTasks(bool on) {
  TaskManager* tasks = TaskManager::Instance;
  if (!tasks) return;
  for (Event<Task&>* event : {&tasks->OnTaskQuickComplete, &tasks->OnTaskComplete, &tasks->OnManualTask})
    if (on)
      event->Add(this, &FighterStatusUI::HandleOnTaskComplete);
    else
      event->Remove(this, &FighterStatusUI::HandleOnTaskComplete);
}

void FighterStatusUI::ShowStatus(TaskTypes type, const std::string& words) {
  auto* status = FighterStatus::GetStatusClass(FighterSettings::Get().fightersStatus, type);
  // A task type without an entry in the settings leaves icon and text unchanged.
  if (!status) return;
  statusIcon->icon = status->icon;
  statusText->text = Words::Key(words.empty() ? status->key : words);
}

void FighterStatusUI::SetTaskType(TaskTypes type) {
  ShowStatus(type, "");
  time->SetActive(true);
  // Other kinds of task get no button, since Initialize has hidden it.
  if (type == TaskTypes::HEALING) ConfigureHardCoinButton("Infirmary");
  if (type == TaskTypes::TRAINING) ConfigureHardCoinButton("Training");
  if (type == TaskTypes::LEVELING_UP) ConfigureHardCoinButton("Promote Window Quick Complete");
}

void FighterStatusUI::ConfigureHardCoinButton(const std::string& context) {
  hardButton_->object->SetActive(true);
  hardButton_->Initialize(task_, "", context);
}

void FighterStatusUI::SetDeadType(std::optional<float> healingSeconds) {
  ShowStatus(TaskTypes::HEALING, "GLADIATOR_INJURED");
  time->SetActive(healingSeconds.has_value());
  if (healingSeconds) timeText->text = Task::GetFormatedDate(*healingSeconds);
}

void FighterStatusUI::ShowTime() {
  if (!task_) return;
  timeText->text = Task::GetFormatedDate(float(task_->GetRemainingSeconds()));
}

void FighterStatusUI::HandleOnTaskComplete(Task& task) {
  if (task.targetId != fighter_->id) return;
  // Listening stops and the task is dropped before OnTaskDone is raised, because the card answers
  // by calling Initialize again. Done afterwards, this would undo the new registration.
  ListenToTasks(false);
  if (task.type == TaskTypes::HEALING) fighter_->normalizedHealth = 1;
  task_ = nullptr;
  OnTaskDone.Raise();
}
