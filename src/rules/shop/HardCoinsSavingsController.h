#pragma once
#include "engine/world/component.h"
#include "rules/rewards/RewardsRegistry.h"

// The piggy bank: a share of the hard coins that the player earns is put aside, and can be had for a small price once
// it is full. The amount is saved in GameData::hardCoinsSavings.
class HardCoinsSavingsController : public Component {
 public:
  static inline Ref<HardCoinsSavingsController> Instance;
  static Event<int> OnSavingsChangeValue;
  static Event<bool> onDataRecivedFromDelta;  // whether it is active
  static inline bool _activatedFromDelta = false;
  static void SetSavingsState(bool activate);

  bool addSavingsWhenEarn = true;
  bool addSavingsWhenSpend = false;
  float percentajeToAddToTheSavingsNormalized = 0.5f;
  int fullSavings = 600;  // from which on they can be had; they grow on
  DESCRIBED_CLASS(HardCoinsSavingsController)

  int GetSavings() const;
  bool IsFull() const { return GetSavings() >= fullSavings; }
  void AddHardCoins(int quantity);  // of which the share is put aside
  std::shared_ptr<RewardsRegistry> GetSavingsRegistry(bool isPayment) const;
  void ConsumeTheHardCoinsSavings();

 protected:
  void OnCreate() override;

 private:
  void HandleHardCoinsMoved(int quantity, bool earned);
};
