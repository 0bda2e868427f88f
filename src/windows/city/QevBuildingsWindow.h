#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingPictures.h"
#include "windows/city/ConstructionOffers.h"
#include "windows/common/QevGridWindow.h"
#include "windows/common/tooltips/QevTooltipButton.h"

// One kind of building, and the way to place it.
class QevConstructionInfo : public Component {
 public:
  DESCRIBED_CLASS(QevConstructionInfo)
  void Initialize(const ConstructionOffer& offer);
  const std::string& GetUnlocalizedBuildingName() const { return building->GetOriginalPrefabName(); }
  void Build();

 protected:
  void OnCreate() override;

 private:
  void OnClickHandler(Object&) { Build(); }
  void ShowPrice(const ConstructionOffer& offer);
  const Building* building = nullptr;  // a template, which is always there
  Ref<BuildingThumbnail> iconBuild;
  Ref<BuildingTooltipButton> tooltip;
  Ref<Sign> newSign;
  Ref<Text> buildName, infoHowManyHave, infoTime, labelHqRequired;
  Ref<Object> duration, disable;
  Ref<Image> clock, disableIcon;
  Ref<Button> buildButton;
};

// The catalogue of all that can be built, a tab for each category.
class QevBuildingsWindow : public QevGridWindow {
 public:
  DESCRIBED_CLASS(QevBuildingsWindow)
  using QevGridWindow::Open;
  void Open(int category) override;
  QevConstructionInfo* SearchBuildingInfo(const std::string& buildingName);  // on the open tab, in any case
  void RefreshTabsForBuildings();

 protected:
  void LoadGrid(int category) override;
  void CleanGrid() override { constructionsInfo.Clear(); }

 private:
  RowList<QevConstructionInfo> constructionsInfo;
  Ref<Object> bonus;
  Ref<Text> bonusText;
};
