#pragma once
#include "windows/common/popups/YesNoWindow.h"

// Tells for which rewards there is no room, and asks whether to take the others
// now.
class ApplyRewardsErrorsWindow : public YesNoWindow {
 public:
  DESCRIBED_CLASS(ApplyRewardsErrorsWindow)
  void Open(const std::vector<std::string>& errors, Callback claimResultCallback);
};
