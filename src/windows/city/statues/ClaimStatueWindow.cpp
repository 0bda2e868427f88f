/*
 * Shows the orbs in question and asks for a yes or no before a statue goes. Callers of Open act on
 * the answer in their own callback, while OpenFor brings its own.
 */
#include "windows/city/statues/ClaimStatueWindow.h"

#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "windows/common/prices/QevOrbIconPair.h"

DESCRIBE(ClaimStatueWindow) {
  type.Base<YesNoWindow>();
  FIELDS(orbs);
}

void ClaimStatueWindow::Open(const OrbCollection& given, const std::string& titleKey, Callback callback) {
  orbs->Set(given);
  YesNoWindow::Open(std::move(callback), titleKey, "RECLAIM_SCULPTOR_STATUE_DESCRIPTION", true, Yes::Ends);
}

void ClaimStatueWindow::OpenFor(Building& building) {
  auto* statue = dynamic_cast<SculptorStatue*>(&building);
  if (!statue) return;
  Open(statue->GetClaimOrbs(), "RECLAIM_SCULPTOR_STATUE_TITLE",
       [chosen = Ref(*statue), isPlaced = statue->IsPlaced()](bool yes) {
         if (!yes || !chosen) return;
         QevWindow::CloseAll();
         isPlaced ? chosen->ClaimStatue() : StatueWorkshop::ClaimStatueWorkshop();
       });
}
