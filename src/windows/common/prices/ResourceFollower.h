#pragma once
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/button.h"

// Follows what the player holds for as long as it is seen.
class ResourceFollower : public Component {
 public:
  using Cost = QevResourcesCollection;
  using CostList = std::vector<QevResourcesCollection>;
  DESCRIBED_CLASS(ResourceFollower)

  // As buttons show it; lacking when the player holds less.
  static PriceLabel PriceOf(const Cost& cost);
  static std::string IconOf(ResourceTypes type);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  virtual void OnResources(ResourceTypes changed) = 0;

 private:
  void OnModified(ResourceTypes type, int, int, Object*) { OnResources(type); }
};
