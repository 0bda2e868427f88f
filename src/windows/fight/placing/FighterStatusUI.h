#pragma once
#include "core/tasks/TaskManager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

class QevBuyHardButton;
struct FighterData;

// Why a gladiator can't fight now, for how long, and what it costs to end that at once.
class FighterStatusUI : public Component {
 public:
  using Task = Veltrin::TaskManaging::Task;
  using Fighter = std::shared_ptr<FighterData>;
  Event<> OnTaskDone;  // the gladiator is free
  DESCRIBED_CLASS(FighterStatusUI)

  bool Initialize(const Fighter& fighter, QevBuyHardButton& hardButton);  // whether it is busy
  void SetDeadType(std::optional<float> healingSeconds);                  // none where nobody can heal him

 protected:
  void OnCreate() override { object->SetActive(false); }
  void OnDisable() override;

 private:
  void SetTaskType(TaskTypes type);
  void ShowStatus(TaskTypes type, const std::string& words);
  void ConfigureHardCoinButton(const std::string& context);
  void HandleOnTaskComplete(Task& task);
  void ListenToTasks(bool on);
  void ShowTime();

  Ref<Image> statusIcon;
  Ref<Text> statusText, timeText;
  Ref<Object> time;
  Ref<QevBuyHardButton> hardButton_;
  Fighter fighter_;
  std::shared_ptr<Task> task_;
  RoutineHandle timer_;
};
