#pragma once
#include "ui/floats/FloatingText.h"
#include "ui/prices/QevResourcesBar.h"

// Keeps the counters below it at what the player holds. Gains rise from where they come from.
class ResourceHud : public Component {
 public:
  DESCRIBED_CLASS(ResourceHud)

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void HandleOnResourcesModified(ResourceTypes type, int last, int now, Object* source);
  static void ToggleResourcesBarIfNeeded(QevResourcesBar& bar);
  std::vector<Ref<QevResourcesBar>> commonResources;
};
