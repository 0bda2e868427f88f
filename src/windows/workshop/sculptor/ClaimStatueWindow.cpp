/*
 * Shows the orbs given for a statue in a yes-or-no question; they are set before the question
 * opens.
 */
#include "windows/workshop/sculptor/ClaimStatueWindow.h"

#include "windows/common/prices/QevOrbIconPair.h"

DESCRIBE(ClaimStatueWindow) {
  type.Base<YesNoWindow>();
  FIELDS(orbs);
}

void ClaimStatueWindow::Open(const OrbCollection& given, const std::string& titleKey, Callback callback) {
  orbs->Set(given);
  YesNoWindow::Open(std::move(callback), titleKey, "RECLAIM_SCULPTOR_STATUE_DESCRIPTION", true);
}
