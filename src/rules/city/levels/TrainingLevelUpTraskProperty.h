#pragma once
#include "core/tasks/QevTaskProperty.h"
#include "data/resources/QevResourcesCollection.h"

struct FighterData;

// What the step to each level takes, and the step itself.
class TrainingLevelUpTraskProperty : public QevTaskProperty {
 public:
  struct TaskRequeriments {
    std::vector<QevResourcesCollection> cost;  // only the first is asked for
    float time = 0;                            // seconds
    DESCRIBED(TaskRequeriments)
  };
  std::vector<TaskRequeriments> requirements;  // by the level that is reached; none in the file: Balance/LevelUp.csv
  static Event<const std::shared_ptr<FighterData>&> OnLevelUpDone;
  DESCRIBED_CLASS(TrainingLevelUpTraskProperty)

  const TaskRequeriments& GetRequirements(int metaLevel) const;
  bool CanCreateTask(const AbstractEntity&, int, std::string& errorMsg) const override {
    return errorMsg.clear(), true;
  }
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;

 protected:
  void OnLoaded() override;
};
