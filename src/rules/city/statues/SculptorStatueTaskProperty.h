#pragma once
#include "core/tasks/QevTaskProperty.h"
#include "data/items/OrbCollection.h"

class SculptorStatue;

// What a kind of statue asks for and how long it takes, and what is drawn for it when it is done.
class SculptorStatueTaskProperty : public QevTaskProperty {
 public:
  int maxOfSameType = -1;  // of this colour and size in the city; below 0 any number
  OrbCollection orbCost;
  float timeInSeconds = 0;
  DESCRIBED_CLASS(SculptorStatueTaskProperty)

  // The message is the key of a text.
  bool CanCreateTask(const AbstractEntity& target, int level, std::string& errorMsg) const override;
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;
  // PRECONFIGURE_STATUE draws the bonus, UPGRADE gives it to a statue that has been placed.
  virtual void DoAction(TaskTypes type, SculptorStatue& statue);
};

// One of several stats of all gladiators is drawn too.
class SculptorStatueFighterStatsTaskProperty : public SculptorStatueTaskProperty {
 public:
  std::vector<std::string> possibleCombatStats;  // of assets/Fighter Stats
  DESCRIBED_CLASS(SculptorStatueFighterStatsTaskProperty)
  void DoAction(TaskTypes type, SculptorStatue& statue) override;
};
