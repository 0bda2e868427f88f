#pragma once
#include "rules/rewards/RewardsRegistry.h"
#include "windows/common/popups/YesNoWindow.h"

// Tells for which rewards there is no room and what would make some, and asks whether to take the others now, when
// there are any.
class ApplyRewardsErrorsWindow : public YesNoWindow {
 public:
  DESCRIBED_CLASS(ApplyRewardsErrorsWindow)
  void Open(const RewardsRegistry& rewards, Callback claimResultCallback);
};
