#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/alchemist/AlchemistTrade.h"
#include "windows/common/QevWindow.h"

// One resource: how much of it goes, and what that gives.
class AlchemistResourceBar : public Component {
 public:
  Event<AlchemistResourceBar&, int> OnCalculateGold;  // the player wants so many packs
  DESCRIBED_CLASS(AlchemistResourceBar)
  void Initialize(const AlchemistTrade::Pile& pile);
  void Show(const AlchemistTrade::Pile& pile);

 protected:
  void OnCreate() override;

 private:
  void OnSliderChange(float packs);
  Ref<Slider> m_resourceSlider;
  Ref<Text> m_goldFromResource, m_resourceRatio, m_resourceName, m_currentResourceQuantity;
  Ref<Image> resourceIcon;
};

// Where more is held than the city needs, it becomes gold.
class AlchemistWindow : public QevWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(AlchemistWindow)
  using QevWindow::Open;
  void OpenFor(Building& building) override;

 protected:
  void OnCreate() override;

 private:
  void Begin();
  void Choose(AlchemistResourceBar& bar, int packs);
  void ShowTotals();
  void OnClickConverButton(Object&);
  Ref<Alchemist> m_building;
  AlchemistTrade trade_;
  RowList<AlchemistResourceBar> resources;
  Ref<Text> m_goldTotal, m_goldTotalToSum;
  Ref<VeltrinButton> m_convertButton;
};
