#pragma once
#include "core/tasks/QevTaskProperty.h"
#include "data/resources/QevResourcesCollection.h"

class Building;

// The level table of a kind of building, and what happens when one of its buildings has grown. Row i is the step from
// level i to the next; row 0 is the first construction.
class BuildingTaskProperty : public QevTaskProperty {
 public:
  struct BuildingTaskPropertyLevels {
    std::vector<QevResourcesCollection> resources;  // what it costs: WOOD, STONE, IRON, GOLD
    int hqLevel = 0;                                // that the headquarters must have
    int xpGain = 0;
    float time = 0;  // seconds, before bonuses
    int GetLevelExp() const { return xpGain; }
    DESCRIBED(BuildingTaskPropertyLevels)
  };
  std::string sheet;  // of assets/Buildings/Levels, and a column of Buildings/Allowances
  std::vector<BuildingTaskPropertyLevels> levels;
  std::vector<int> maxAllowedForHQLevel;  // buildings of the kind
  DESCRIBED_CLASS(BuildingTaskProperty)

  int GetMaxAllowed(int hqLevel) const;
  int GetNeededHqLevel(int level) const { return levels.at(size_t(level)).hqLevel; }
  bool HasHqLevel(int level, int hqLvl) const { return hqLvl >= GetNeededHqLevel(level); }
  float GetTaskTime(int level) const;
  float GetTaskTime(int level, const Building& building) const;  // with the city's bonuses
  int GetNextBuildingHQLevel(int currentHqLevel) const;          // that allows one more; 0: none does
  int GetMinHQLevel() const;                                     // that allows the first
  int GetMaxDifferenceByHqUpgrade(int hqLvl) const { return GetMaxAllowed(hqLvl) - GetMaxAllowed(hqLvl - 1); }

  bool CanCreateTask(const AbstractEntity& target, int level, std::string& errorMsg) const override;
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;

 protected:
  void OnLoaded() override;
  static std::vector<int> LoadAllowances(const std::string& sheet);

 private:
  void ApplyStep(Building& building, int level);
};

// The headquarters also needs a city of some experience.
class HeadquaterTaskProperty : public BuildingTaskProperty {
 public:
  std::vector<int> neededCityLevels;
  DESCRIBED_CLASS(HeadquaterTaskProperty)
  int GetNeededCityLevel(int level) const;  // for the step from that level to the next
  bool CanCreateTask(const AbstractEntity& target, int level, std::string& errorMsg) const override;

 protected:
  void OnLoaded() override;
};
