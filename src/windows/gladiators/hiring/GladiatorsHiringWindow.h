#pragma once
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/common/lists/UIScrollRectSnap.h"
#include "windows/gladiators/hiring/GladiatorUnlockedUI.h"
#include "windows/gladiators/hiring/StatueOffer.h"

class QevBuyHardButton;
class RarityStars;
class Sign;
class Thumbnail;

// A kind of statue in the row to choose from.
class StatueItem : public Component {
 public:
  DESCRIBED_CLASS(StatueItem)
  void Show(const StatueOffer& offer);

 private:
  Ref<Thumbnail> statueImage;
  Ref<Text> count;
};

// Statues, and the gladiators that wait in them.
class GladiatorsHiringWindow : public QevWindow, public IScrollIndex {
 public:
  Event<> OnInitialize;
  bool openAlwaysinTheSameStatue = false;
  int statueIndexToStart = 0;
  DESCRIBED_CLASS(GladiatorsHiringWindow)
  void Open() override;
  void OnScrollChangeIndex(int index) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  const StatueSO& CurrentStatue() const { return *kinds_[size_t(statueIndex)]; }
  void ShowStatue();
  void ShowPrice(const StatueSO& statue);
  void ShowLimit(const StatueOffer& offer);
  void Step(int by);
  void OpenStatue(Object&);
  Ref<ScrollWithSnap> scroll;
  RowList<StatueItem> statues;
  std::vector<const StatueSO*> kinds_;  // in those rows; a present may come while the window is open
  RowList<GladiatorUnlockedUI> gladiatorsType;
  Ref<Text> stauteTypeText, rarityRange, statsText, priceText, maxGladiators;
  Ref<RarityStars> minStars, maxStars;
  Ref<VeltrinButton> openButton, previousBtn, nextBtn;
  Ref<QevBuyHardButton> hardButton;
  int statueIndex = 0;
};
