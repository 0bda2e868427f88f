#pragma once
#include "core/trade/Refusal.h"
#include "rules/rewards/RewardsRegistry.h"
#include "windows/common/popups/YesNoWindow.h"

// Tells what has no room and what would make some, and asks whether to take what fits.
class ApplyRewardsErrorsWindow : public YesNoWindow {
 public:
  DESCRIBED_CLASS(ApplyRewardsErrorsWindow)
  void Open(const RewardsRegistry& rewards, Callback claimResultCallback);  // the others wait
  void Open(const Refusal& noRoom, Callback callback);                      // the rest is lost
};
