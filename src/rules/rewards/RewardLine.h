#pragma once
#include "rules/rewards/RewardSO.h"

// A line of a live bundle. It is given once: what had no room is left in it, all else is gone from it for good.
struct RewardLine : RewardCollection {
  RewardSO* kind;
  int registrations = 0;  // how many lines went into it

  RewardLine(const RewardCollection& reward, RewardSO& kind);
  void ApplyReward(const std::string& context, bool isPayment, Object* source = nullptr);
  std::string CanApplyReward(bool force) const;  // empty, or what the player is told
  void ReserveSpace() {
    if (!alreadyClaimed) kind->ReserveSpace(*this);
  }
  bool StoreRewardIfErrorExist() const { return !alreadyClaimed && kind->StoreAsPendingIfErrorExist(); }
  void MergeReward(const RewardCollection& other);
  std::string ToString() const;

  // A line as it is stored, with its kind made anew; without one, and with an error, when that no longer exists.
  static RewardCollection LoadAndIni(const std::string& type, const std::string& path, const RewardCollection& stored);
};
