#pragma once
#include "core/tasks/AbstractEntity.h"
#include "data/gladiators/FighterData.h"
#include "data/tasks/Task.h"

class FighterStats;

// A gladiator at home: what the city's timed work is done on, and where training is forgotten with time.
class CityFighter : public AbstractEntity {
 public:
  using Task = Veltrin::TaskManaging::Task;
  static constexpr float MIN_HOURS_TO_NEAR_TRAINING_LOST = 4;
  static constexpr double SECONDS_IN_A_YEAR = 31536000;
  DESCRIBED_CLASS(CityFighter)

  std::shared_ptr<FighterData> Data;
  void Initialize(std::shared_ptr<FighterData> fighter);

  int GetMaxActivesTasks() const override { return std::numeric_limits<int>::max(); }
  std::string GetId() const override { return Data ? Data->id : ""; }
  std::string GetGladiatorName() const;  // a hero's in the player's language

  FighterStats* GladiatorStats() const;
  void RefreshStats();              // and the power that is written down
  float GetHealthProgress() const;  // 0 to 1
  int GetMaxHealth() const;
  int GetCurrentHealth() const;
  void InstantHeal();
  bool IsHealed() const { return Data->IsHealed(); }

  std::shared_ptr<Task> GetCurrentTask() const;
  TaskTypes GetCurrentAction() const;  // NONE without a task
  bool IsIdle() const { return GetCurrentAction() == TaskTypes::NONE; }
  int GetRank(bool human) const { return Data->GetCurrentRank(human); }
  int GetLevel(bool human) const { return Data->GetRelativeLevel(human); }
  bool CanAscension() const;

  double GetTrainingLostReaiminngSeconds() const;  // below 0 once a point is due
  bool IsTrainingLossNear() const;
  void ResetTrainingLossTask();
  void RemoveTrainingLostDate() { Data->RemoveTrainingLostDate(); }
  // What fell due so many seconds ago, and whatever has followed since.
  void DecreaseTraining(double secondsOverflow);

 protected:
  void OnFrame() override;

 private:
  void HandleOnTaskAdded(Task& task);
  void HandleOnTaskComplete(Task& task);
  void CheckTrainingLost();
  float checkTrainingCounter = 0;
};
