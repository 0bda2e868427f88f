/*
 * Declares the window for one chosen building and the two kinds of row it lists. The rows hold no
 * rules: Initialize copies a prepared fact or unlocked kind into their widgets. The window keeps
 * the building between clicks and works out new offers from it.
 */
#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingFacts.h"
#include "windows/city/BuildingPictures.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"

// Initialize also sets the inherited tooltipKey from the fact.
class BuildingPropertyRow : public Component, public HasTooltipKey {
 public:
  DESCRIBED_CLASS(BuildingPropertyRow)
  void Initialize(const BuildingFact& fact, const UpgradeOffer& offer);

 private:
  Ref<Text> message, value, nextValue, bonus;
  Ref<Image> icon, hammerImg;
  Ref<Bar> bar;
};

// A kind of building that the next headquarters opens.
class QevUnlockHqBuilding : public Component {
 public:
  DESCRIBED_CLASS(QevUnlockHqBuilding)
  void Initialize(const UnlockedKind& unlocked);

 private:
  Ref<BuildingThumbnail> icon;
  Ref<Text> infoLabel;
};

// What a building gives, now and after its next level, and the two ways to that level.
class QevBuildingSelectedWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(QevBuildingSelectedWindow)
  using QevWindow::Open;
  // The using line above keeps the base overloads callable, which this one would otherwise hide.
  void Open(Building& building);
  void OpenFromStack() override;
  void Close(bool withAnimation) override;
  // Close does not reset it, so it does not tell whether the window is open.
  Building* GetBuilding() const { return myBuilding; }

 protected:
  void OnEnable() override;

 private:
  void ShowOffer(const UpgradeOffer& offer);
  void ShowNotes();
  Offer OfferNow() const;
  void ShowUnlocked(const Building& building, bool isAllowed);
  void TryToUpgrade();
  void UpgradeBuilding(bool paid);
  void UpgradeBuildingInmediately();

  // Callbacks and the timer run later than Open, so they test this before use.
  Ref<Building> myBuilding;
  Ref<Image> buildingImg;
  Ref<BuildingTooltipButton> tooltip;
  Ref<Text> level, nextLevel, canUpgradeError, notes;
  Ref<Image> arrow;
  // Open fills both lists and Close clears them.
  RowList<BuildingPropertyRow> rowsList;
  RowList<QevUnlockHqBuilding> unlocksHqBuildings;
  Ref<Object> unlockGrp, errorGrp;
  Ref<QevBuyHardButton> hardButton;
  Ref<QevMultiResourceButton> upgradeButton;
};
