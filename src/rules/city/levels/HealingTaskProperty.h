#pragma once
#include "core/tasks/QevTaskProperty.h"

// What happens when a gladiator has healed. What it takes is in Balance/Healing.
class HealingTaskProperty : public QevTaskProperty {
 public:
  static Event<> OnHealed;
  DESCRIBED_CLASS(HealingTaskProperty)
  bool CanCreateTask(const AbstractEntity&, int, std::string& errorMsg) const override {
    return errorMsg.clear(), true;
  }
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;
};
