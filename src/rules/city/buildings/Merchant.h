#pragma once
#include "rules/city/Building.h"

// The merchant's stall. Before he has come it looks different.
class Merchant : public Building {
 public:
  std::vector<std::string> objectsToEnableWhenLocked, objectsToDisableWhenLocked;  // parts of its model
  std::string keeperName, keeperAnimationName;
  DESCRIBED_CLASS(Merchant)
  void ToggleObjectsToEnableWhenLocked(bool toggle);
  void KeeperAnimation();

 private:
  Ref<Object> keeper_;
};
