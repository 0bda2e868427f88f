/*
 * Writes the league's minimum score into the help text on each opening; without a manager the text
 * stays as it was.
 */
#include "windows/league/MultiplayerInfoWindow.h"

#include "engine/base/figures.h"
#include "rules/league/MultiplayerManager.h"

DESCRIBE(MultiplayerInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(points);
}

void MultiplayerInfoWindow::Open() {
  QevWindow::Open();
  if (const MultiplayerManager* league = MultiplayerManager::Instance)
    points->text = Words::Key("LEAGUE_HELP_POINTS", {Grouped(league->MinScore())});
}
