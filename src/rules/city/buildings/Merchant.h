#pragma once
#include "rules/city/Building.h"

// The merchant's stall. Until the headquarters is worth his journey it is boarded up, and somebody keeps it.
class Merchant : public Building {
 public:
  std::vector<std::string> objectsToEnableWhenLocked, objectsToDisableWhenLocked;  // parts of its model
  std::string keeperName, keeperAnimationName;  // one of those parts, and how it leaves
  DESCRIBED_CLASS(Merchant)
  void InstantiateModel(int level) override;
  void ToggleObjectsToEnableWhenLocked(bool toggle);
  void KeeperAnimation();
  // He stays until somebody shows the player what is sold here.
  static inline std::function<bool()> keeperWaits;
  void RemoveKeeper(float delay);

 protected:
  void OnStart() override;

 private:
  void HandleOnBuildingLevelUp(Building&);
  bool isLocked_ = false, isKept_ = false;
};
