#pragma once
#include "engine/base/curve.h"
#include "engine/ui/scroll_view.h"

// For windows that follow what lies in the middle of a row to choose from.
struct IScrollIndex {
  virtual ~IScrollIndex() = default;
  virtual void OnScrollChangeIndex(int _index) = 0;
};

// Beside a scroll view: comes to rest at one of its points soon after it was let go, and tells the window which.
class UIScrollRectSnap : public Component {
 public:
  static constexpr float SNAP_TIMER = 0.25f;
  std::vector<float> snappingPoints;  // offsets of the view
  DESCRIBED_CLASS(UIScrollRectSnap)
  void SnapToIndex(int index);  // at once

 protected:
  void OnFrame() override;
  virtual std::vector<float> Points() const { return snappingPoints; }
  virtual void Report(int index);
  virtual bool MayRestAt(int index) const { return true; }
  void GoTo(int index, float seconds);
  ScrollView& View() const { return *Get<ScrollView>(); }
  int PreviousIndex() const { return previousIndex; }

 private:
  int lastIndex = -1;
  int previousIndex = -1;  // where it last came to rest
  double lastScreenTouch = 0;
  bool isSettled_ = false;
  float restsAt_ = 0, lastOffset_ = 0;  // of the view
  float turned_ = 0;                    // by the wheel, which way
};

// The same with the middles of the content's items as points. The farther from the middle, the smaller and paler.
class ScrollWithSnap : public UIScrollRectSnap {
 public:
  Event<int> OnScrollIndexChange;
  int startingIndexAtCenter = -1;  // none
  bool avoidPreviousItem = false;  // a drag, however short, goes on to another item
  float centralScale = 1, borderScale = 0.7f;
  float centerAlpha = 1, borderAlpha = 0.5f;
  DESCRIBED_CLASS(ScrollWithSnap)

 protected:
  void OnStart() override;
  void OnLateFrame() override;
  std::vector<float> Points() const override;
  void Report(int index) override;
  bool MayRestAt(int index) const override { return !avoidPreviousItem || index != PreviousIndex(); }

 private:
  std::vector<Rect*> Items() const;
};

// An item of a long list that works only while it can be seen, with a margin.
class ScrollAutoHideElement : public Component {
 public:
  Event<bool> OnShown;
  float distanceMargin = 0;
  DESCRIBED_CLASS(ScrollAutoHideElement)
  void ForceRefresh() { Refresh(true); }

 protected:
  void OnEnable() override { shown.reset(); }  // it may hold something else by now
  void OnLateFrame() override { Refresh(false); }

 private:
  void Refresh(bool forced);
  std::optional<bool> shown;
};
