#pragma once
#include "data/player/PlayersOwn.h"
#include "data/resources/QevResourceOptions.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/world/component.h"

// Amounts, capacities, payments and hard-coin prices of the resources. Every cost and reward goes through here.
class ResourcesManager : public Component {
 public:
  using Amounts = OrderedMap<std::string, int>;  // by the resource's name
  using AmountsPtr = std::shared_ptr<Amounts>;
  using Entry = QevResourcesCollection;
  using Entries = std::vector<Entry>;

  // Resource, old amount, new amount, and the object at which it happened, if any. Capacities raise it too.
  Event<ResourceTypes, int, int, Object*> OnResourcesModified;
  // Resource, and what is missing as a number below 0.
  Event<ResourceTypes, int> NoResourcesEvent;
  // Hard coins that were earned in play (true) or spent (false): what the piggy bank counts.
  Event<int, bool> OnHardCoinsMoved;

  ResourcesHCStepEquation skipTimeCost;
  ResourcesHCStepEquation skipTimeCostForChests;
  PlayersOwn<bool> Initialized;
  Entries LastPayment;

  // Adopts the tables themselves; missing resources are added with 0. Later calls do nothing until ResetAll.
  void Initialize(AmountsPtr resources, AmountsPtr capacities);
  void OverwriteResources(AmountsPtr resources) { quantities_ = std::move(resources); }
  void OverwriteCapacities(AmountsPtr capacities) { capacities_ = std::move(capacities); }
  // Lets go of the tables, which belong to their records.
  void ResetAll();
  void Reset(ResourceTypes resource) { SetResource(resource, 0); }

  int GetResource(ResourceTypes resource) const;
  const AmountsPtr& GetAllResources() const { return quantities_; }
  int GetMaxCapacity(ResourceTypes resource) const;                        // 2147483647 when unlimited
  float GetCapacityDiff(ResourceTypes resource, int quantityToAdd) const;  // below 0: too much by that
  int GetResourceDiff(ResourceTypes resource, int quantity) const;
  Entries GetResourcesDiff(const Entries& resources) const;
  bool HasEnoughResource(ResourceTypes resource, int quantity) const {
    return GetResourceDiff(resource, quantity) >= 0;
  }
  bool HasEnoughResources(const Entries& cost) const;  // together, also where one resource stands twice
  virtual const std::vector<QevResourceOptions>& GetResourceOptions() const = 0;
  const QevResourceOptions* GetResourceOption(ResourceTypes type) const;

  void SetResource(ResourceTypes resource, int quantity, Object* source = nullptr);
  void AddSkippingCapacity(ResourceTypes resource, int total, Object* source = nullptr) {
    SetResource(resource, total, source);
  }
  // The amount really added. Safe mode stops at the capacity.
  int TryAdd(ResourceTypes resource, int quantityToAdd, Object* source, bool isPayment, bool safeMode);
  // The new amount, or what is missing as a number below 0: then nothing was taken.
  int TrySubstract(ResourceTypes resource, int quantity, Object* source = nullptr);
  // Each entry is paid or refused by itself, and comes back with its difference. Ask HasEnoughResources before.
  Entries TrySubstract(const Entries& cost, Object* source = nullptr);
  // From one storage level to the next.
  void ModifyMaxCapacities(const Entries& newCapacities, const Entries& previousCapacities = {});

  // Prices in hard coins. Amounts count whatever their sign.
  int ConvertToHardCoin(ResourceTypes type, int quantity) const;
  int ConvertToHardCoin(const Entries& costs) const;
  int ConvertToHardCoin(float timeInSeconds) const { return skipTimeCost.GetValue(timeInSeconds); }
  int ConvertToHardCoinForChests(float timeInSeconds) const { return skipTimeCostForChests.GetValue(timeInSeconds); }

 private:
  static const int* Find(const AmountsPtr& table, ResourceTypes resource);
  AmountsPtr quantities_ = std::make_shared<Amounts>();
  AmountsPtr capacities_;
  bool registerPaymentFlag_ = true;
};
