#pragma once
#include "rules/city/Building.h"

// Fills a store with one resource until the player collects it. The store is a timed task: its progress is how full it
// is. Rows count from 0, which is the first level.
class ProductionBuilding : public Building {
 public:
  ResourceTypes resource = ResourceTypes::GOLD;
  float minimumProgress = 0.05f;  // from which it is worth a visit
  DESCRIBED_CLASS(ProductionBuilding)

  Event<ProductionBuilding&> OnMaxCapacity, OnMinResourcesReached, OnResourcesCollected;

  int GetCapacity(int row) const;
  int GetCapacity() const { return GetLevel() > 0 ? GetCapacity(GetLevel() - 1) : 0; }
  float GetProductionRatioInSeconds(int row) const;
  int GetProductionRatioInHours(int row) const;
  double TimeToFillCapacity() const;  // 0 without capacity or production
  int GetStoredResources() const;
  bool IsFilled() const { return GetCapacity() > 0 && GetStoredResources() == GetCapacity(); }
  float GetNormalizedStorageCapacity() const;
  bool IsMinimumCapacityReached() const;
  bool AreWarehousesFilled() const;  // to the last unit; more than that is no full one
  std::string TellFilled() const;    // and what would help, in his language
  bool StartToProduce(float initialProgress);
  void CollectResources(const std::string& context);

  void RefreshActions() override;
  bool GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const override;

 protected:
  void OnStart() override;
  void OnFrame() override { CacheAndNotifyCapacities(); }
  void HandleTask(Task& task) override;

 private:
  void CacheAndNotifyCapacities();
  void StopProducing();
  std::shared_ptr<Task> currentproductionTask;
  bool minimumReached = false, maximumReached = false;
};
