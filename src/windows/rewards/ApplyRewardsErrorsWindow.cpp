#include "windows/rewards/ApplyRewardsErrorsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/city/CityConstruction.h"

DESCRIBE(ApplyRewardsErrorsWindow) { type.Base<YesNoWindow>(); }

void ApplyRewardsErrorsWindow::Open(const RewardsRegistry& rewards, Callback claimResultCallback) {
  std::string lines, stores;
  for (const std::string& error : rewards.CheckApplyRewardErrors()) lines += error + "\n";
  for (const std::string& store : rewards.StoresInNeed())
    if (const Building* building = CityConstruction::FindTemplate(store))
      stores += (stores.empty() ? "" : ", ") + VeltrinLocalization::Get(building->nameKey);
  if (!stores.empty()) lines += "\n" + VeltrinLocalization::Get("MAKE_ROOM", {stores});
  lines += "\n" + VeltrinLocalization::Get("REWARDS_WAIT");
  yesButton->object->SetActive(rewards.HasRoomForSome());
  YesNoWindow::Open(std::move(claimResultCallback), "", lines, false);
}
