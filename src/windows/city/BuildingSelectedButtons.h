#pragma once
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/common/prices/QevBuyHardButton.h"

// Over the chosen building: its name, its work, and what can be done with it.
class BuildingSelectedButtons : public Component {
 public:
  DESCRIBED_CLASS(BuildingSelectedButtons)
  void Open(Building& building);
  void Close();
  Building* GetBuilding() const { return myBuilding; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void Configure();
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
  void CancelTask(bool yes);
  void FinishNow(bool paid);
  void KeepApart();

  Ref<Building> myBuilding;
  Ref<QevUIFloat> top, bottom;
  Margins free_;  // of the screen, when neither needs room for the other
  Ref<Text> buildingName, buildingLevel, hqRequiredText;
  Ref<QevProgressBar> bar;
  Ref<Tile> infoButton, upgradeButton, specialButton, secondButton, cancelButton, rotateButton;
  Ref<QevBuyHardButton> hardCoinButton;
};
