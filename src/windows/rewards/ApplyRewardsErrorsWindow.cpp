#include "windows/rewards/ApplyRewardsErrorsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/city/CityConstruction.h"

DESCRIBE(ApplyRewardsErrorsWindow) { type.Base<YesNoWindow>(); }

void ApplyRewardsErrorsWindow::Open(const RewardsRegistry& rewards, Callback claimResultCallback) {
  std::string lines, stores;
  for (const std::string& error : rewards.CheckApplyRewardErrors()) lines += error + "\n";
  for (const std::string& store : rewards.StoresInNeed()) {
    const Building* building = CityConstruction::FindTemplate(store);
    std::string name = building ? VeltrinLocalization::Get(building->nameKey) : "";
    if (name.empty() || lines.find(name) != std::string::npos) continue;  // the reason names it already
    stores += (stores.empty() ? "" : ", ") + name;
  }
  if (!stores.empty()) lines += "\n" + VeltrinLocalization::Get("MAKE_ROOM", {stores});
  lines += "\n" + VeltrinLocalization::Get("REWARDS_WAIT");
  yesButton->object->SetActive(rewards.HasRoomForSome());
  YesNoWindow::Open(std::move(claimResultCallback), "", lines, false);
}
