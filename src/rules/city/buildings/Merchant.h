#pragma once
#include "rules/city/Building.h"

// The merchant's stall. Until the headquarters is worth his journey and somebody shows the player what is sold here, it
// is boarded up, and a raven keeps it.
class Merchant : public Building {
 public:
  std::vector<std::string> objectsToEnableWhenLocked, objectsToDisableWhenLocked;  // parts of its model
  std::string keeperName, keeperAnimationName;  // one of those parts, and how it leaves
  DESCRIBED_CLASS(Merchant)
  void InstantiateModel(int level) override;
  void ToggleObjectsToEnableWhenLocked(bool toggle);
  void KeeperAnimation();
  static inline std::function<bool()> keeperWaits;  // for whoever shows it; nobody can choose the stall until then
  void RemoveKeeper(float delay);

 protected:
  void OnStart() override;

 private:
  static bool IsKept();
  bool IsShut() const;
  void Open();
  bool isLocked_ = true;
};
