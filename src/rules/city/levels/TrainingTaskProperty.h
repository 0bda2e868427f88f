#pragma once
#include "core/tasks/QevTaskProperty.h"
#include "data/resources/QevResourcesCollection.h"

// What a gladiator's training takes at each level, and what it gives: one point more.
class TrainingTaskProperty : public QevTaskProperty {
 public:
  // From the first point to the last.
  struct TaskBaseRequirements {
    QevResourcesCollection minCost, maxCost;
    float minTime = 0, maxTime = 0;  // seconds
    float GetTaskTime(int trainingLevel, float buildingTimeFactor) const;
    QevResourcesCollection GetTaskCost(int trainingLevel, float costReduction) const;
    DESCRIBED(TaskBaseRequirements)
  };
  std::vector<TaskBaseRequirements> requirements;  // by level; none in the file: those of Balance/Training.csv
  static Event<> OnTrained;                        // somebody learned something
  DESCRIBED_CLASS(TrainingTaskProperty)

  const TaskBaseRequirements& GetRequirements(int metaLevel) const;
  bool CanCreateTask(const AbstractEntity&, int, std::string& errorMsg) const override {
    return errorMsg.clear(), true;
  }
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;

 protected:
  void OnLoaded() override;
};
