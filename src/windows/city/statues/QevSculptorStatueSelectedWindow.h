/*
 * A window that only informs: OpenFor accepts any building and fills everything in one go, with no
 * updates by frame.
 */
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevWindow.h"

// What a statue or a decoration gives the city.
class QevSculptorStatueSelectedWindow : public QevWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(QevSculptorStatueSelectedWindow)
  using QevWindow::Open;
  void OpenFor(Building& building) override;
  void Close(bool withAnimation) override;

 private:
  Ref<Text> description, bonus, specialProperty, compatibleBuildings;
  Ref<Image> picture, specialPropertyIcon;
  // Hidden when there are no helped buildings to list.
  Ref<Object> compatibleBuildingsParent;
};
