#pragma once
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/HarvestIcon.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/common/prices/QevBuyHardButton.h"

class SculptorStatue;

// Over the chosen building: its name, its work, and what can be done with it.
class BuildingSelectedButtons : public Component {
 public:
  DESCRIBED_CLASS(BuildingSelectedButtons)
  void Open(Building& building);
  void Close();
  Building* GetBuilding() const { return myBuilding; }

  // Leads the player from one of these statues to the next, to take one down or to put the new one in its place. Ends
  // when anything else is chosen; the new one waits in the workshop.
  using Statues = std::vector<SculptorStatue*>;
  void UpdateButtonForRemoveStatue(const Statues& statues);
  void UpdateButtonForReplaceStatue(const Statues& statues, SculptorStatue& newStatue);
  void ChangeStatueFocus(int direction);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void Configure();
  void ShowActions(const BuildingActions& actions);
  static void ShowDoor(Tile& button, const BuildingDoor& door);
  void ShowHardButton(bool grows);
  std::shared_ptr<Task> SelectedTask() const;
  void HandleOnTask(Task&) { Configure(); }
  void OnTaskSwitch(Task&) { ShowHardButton(true); }
  void OnClickEventedInfo(Object&);
  void OnClickEventedSpecial(Object&);
  void OnClickEventedSecond(Object&);
  void OnClickEventCancel(Object&);
  void OnRotateButton(Object&);
  void ClaimStatueButton_OnClickEvent(Object&);
  void OnReplaceButton(Object&);
  void OnLeftButtonClicked(Object&) { ChangeStatueFocus(-1); }
  void OnRightButtonClicked(Object&) { ChangeStatueFocus(1); }
  void ShowStatueFocus();
  void CancelTask(bool yes);
  void KeepApart();

  struct StatueFocus {
    std::vector<Ref<SculptorStatue>> statuesInCity;
    int statueIndex = 0;
    Ref<SculptorStatue> newStatue;  // a template; none when one is only taken down
  };
  std::optional<StatueFocus> focus_;

  Ref<Building> myBuilding;
  bool hasReturned_ = false;  // the player, from a window
  Ref<QevUIFloat> top, bottom;
  Margins free_;  // of the screen, when neither needs room for the other
  Ref<Text> buildingName, buildingLevel, buildingGift, hqRequiredText, newBonusStatue;
  Ref<QevProgressBar> bar;
  Ref<HarvestIcon> harvestIcon;
  Ref<Tile> infoButton, upgradeButton, specialButton, secondButton, cancelButton, rotateButton, claimStatueButton,
      replaceButton;
  Ref<VeltrinButton> leftButton, rightButton;  // from statue to statue
  Ref<QevBuyHardButton> hardCoinButton;
};
