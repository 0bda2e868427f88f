#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"

// What a statue or a decoration gives the city. A statue can be taken down here.
class QevSculptorStatueSelectedWindow : public QevWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(QevSculptorStatueSelectedWindow)
  using QevWindow::Open;
  void OpenFor(Building& building) override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void Claim(Object&);
  Ref<Building> building_;
  Ref<Text> description, bonus, specialProperty, compatibleBuildings;
  Ref<Image> picture, specialPropertyIcon;
  Ref<Object> compatibleBuildingsParent;
  Ref<VeltrinButton> claimButton;
};
