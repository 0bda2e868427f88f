#pragma once
#include "rules/city/Building.h"

// The level table of the two buildings that keep items: each step also adds places.
class ArmoryTaskProperty : public BuildingTaskProperty {
 public:
  std::vector<int> maxItemsAllowed;  // added by each step
  bool isConsumableStorage = false;  // or equipment
  DESCRIBED_CLASS(ArmoryTaskProperty)
  int GetTotalSlotsForLevel(int level) const;
  int GetMaxSlots() const { return GetTotalSlotsForLevel(int(maxItemsAllowed.size())); }
  int GetPresentSlots() const;  // that the player has
  void AddSlots(int slots) const;
  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;

 protected:
  void OnLoaded() override;
};

// What the armory and the storehouse have in common.
class ItemStore : public Building {
 public:
  DESCRIBED_CLASS(ItemStore)
  int GetLevelTotalCapacity(int level) const { return Table().GetTotalSlotsForLevel(level); }
  int GetMaxLevelCapacity() const { return Table().GetMaxSlots(); }
  int GetItemCapacity() const { return Table().GetPresentSlots(); }

 protected:
  void OnStart() override;  // adds places that a saved game lacks

 private:
  const ArmoryTaskProperty& Table() const { return dynamic_cast<const ArmoryTaskProperty&>(*GetBuildTaskProperty()); }
};

class Armory : public ItemStore {
 public:
  int baseWeaponsAllowed = 5;
  DESCRIBED_CLASS(Armory)
};
class Storehouse : public ItemStore {
 public:
  DESCRIBED_CLASS(Storehouse)
};
