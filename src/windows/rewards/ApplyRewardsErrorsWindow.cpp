#include "windows/rewards/ApplyRewardsErrorsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/city/CityConstruction.h"

DESCRIBE(ApplyRewardsErrorsWindow) { type.Base<YesNoWindow>(); }

void ApplyRewardsErrorsWindow::Open(const RewardsRegistry& rewards, Callback claimResultCallback) {
  std::string reasons, stores;
  for (const std::string& error : rewards.CheckApplyRewardErrors()) reasons += "\n" + error;
  for (const std::string& store : rewards.StoresInNeed()) {
    const Building* building = CityConstruction::FindTemplate(store);
    std::string name = building ? VeltrinLocalization::Get(building->nameKey) : "";
    if (name.empty() || reasons.find(name) != std::string::npos) continue;  // the reason names it already
    stores += (stores.empty() ? "" : ", ") + name;
  }
  // What matters stands first, however many reasons follow.
  std::string lines = VeltrinLocalization::Get("REWARDS_WAIT") + "\n";
  if (!stores.empty()) lines += VeltrinLocalization::Get("MAKE_ROOM", {stores}) + "\n";
  lines += reasons;
  yesButton->object->SetActive(rewards.HasRoomForSome());
  YesNoWindow::Open(std::move(claimResultCallback), "", lines, false);
}
