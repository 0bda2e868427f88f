/*
 * Builds the question that is asked when rewards don't all fit, and passes the callback on to
 * YesNoWindow, which the answer goes through. For a registry it joins the reasons with the stores
 * that could be built or enlarged; for a refusal it shows that refusal's own text.
 */
#include "windows/rewards/ApplyRewardsErrorsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/CityTotals.h"

DESCRIBE(ApplyRewardsErrorsWindow) { type.Base<YesNoWindow>(); }

namespace {
// Nobody looks in vain for what can't be built yet.
std::string NameWithWayThere(const Building& building) {
  std::string name = VeltrinLocalization::Get(building.nameKey);
  const BuildingTaskProperty* table = building.GetBuildTaskProperty();
  // Without a table the level is 0 and the plain name is returned. A building that needs level 5
  // while the headquarters has 3 gets the 5 added in brackets.
  int hq = table ? table->GetMinHQLevel() : 0;
  if (name.empty() || hq <= CityTotals::GetHqLevel()) return name;
  return name + " (" + VeltrinLocalization::Get("HQ_LEVEL_REQUIRED", {std::to_string(hq)}) + ")";
}
}  // namespace

void ApplyRewardsErrorsWindow::Open(const RewardsRegistry& rewards, Callback claimResultCallback) {
  std::string reasons, stores;
  for (const std::string& error : rewards.CheckApplyRewardErrors()) reasons += "\n- " + error;
  for (const std::string& store : rewards.StoresInNeed()) {
    const Building* building = CityConstruction::FindTemplate(store);
    // A store without a template, or one that can't grow any more, gets an empty name and is
    // skipped below: naming it would not help the player.
    std::string name = building && CityConstruction::CanStillGrow(building->nameKey) ? NameWithWayThere(*building) : "";
    if (name.empty() || reasons.find(name) != std::string::npos) continue;  // the reason names it already
    stores += (stores.empty() ? "" : ", ") + name;
  }
  // What matters stands first, however many reasons follow.
  std::string lines = VeltrinLocalization::Get("REWARDS_WAIT_BEHIND") + "\n";
  if (!stores.empty()) lines += VeltrinLocalization::Get("MAKE_ROOM", {stores}) + "\n";
  lines += reasons;
  YesNoWindow::Open(std::move(claimResultCallback), std::nullopt, lines, false);
}

void ApplyRewardsErrorsWindow::Open(const Refusal& noRoom, Callback callback) {
  YesNoWindow::Open(std::move(callback), std::nullopt, noRoom.Text(), false);
}
