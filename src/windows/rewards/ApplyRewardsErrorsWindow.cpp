#include "windows/rewards/ApplyRewardsErrorsWindow.h"

DESCRIBE(ApplyRewardsErrorsWindow) { type.Base<YesNoWindow>(); }

void ApplyRewardsErrorsWindow::Open(const std::vector<std::string>& errors, Callback claimResultCallback) {
  std::string lines;
  for (const std::string& error : errors) lines += (lines.empty() ? "- " : "\n- ") + error;
  YesNoWindow::Open(std::move(claimResultCallback), "", lines, false);
}
