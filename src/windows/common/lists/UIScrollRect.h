#pragma once
#include "engine/ui/scroll_view.h"
#include "windows/common/lists/UIScrollerItem.h"

ENUM(ShortAlignment, int, LeftOrTop, Middle, RightOrBottom)

// A list of any length at a constant cost: a handful of rows, copied from its first child, show in turn whatever entry
// lies in view. Rows may differ in size.
//   <UIScrollRect name="messages" m_spacing="8"><Row class="MessageRow">…</Row></UIScrollRect>
class UIScrollRect : public ScrollView {
 public:
  bool m_isLooped = false;  // the first follows the last
  int m_numberOfItems = 0;  // to begin with
  float m_spacing = 10, m_padding = 10;
  float m_scaleItemsToFit = 0;        // as long as it takes for so many to fill the view; 0: as they are
  int m_itemBuffer = 1;               // rows kept beyond each end of the view
  float m_startingFocus = 1;          // counted from 1
  bool m_resetFocusOnEnable = false;  // back there whenever the list is seen again
  ShortAlignment m_shortAlignment = ShortAlignment::LeftOrTop;  // of a list that fits
  bool m_allowMultipleExpaned = false;
  float m_itemExpansionTime = 0.5f;      // for which an opening row is kept in view
  int m_autoscrollTeleportThresh = 100;  // entries farther away are jumped to
  float m_driftSpeed = 0;                // by itself, units a second
  float m_driftDeadTime = 0.5f;          // after a drag
  float TopBound = 0;                    // it does not scroll above it
  DESCRIBED_CLASS(UIScrollRect)

  int ItemCount() const { return int(lengths_.size()); }
  void SetItemCount(int count);
  void RefreshContent();  // fills the rows again from their entries
  int MinIndexDrawn() const;
  int MaxIndexDrawn() const;
  int ItemObjCount() const { return int(views_.size()); }  // rows there are
  UIScrollerItem* FindItem(int index) const;               // that shows the entry now

  int SelectedIndex() const { return m_selectedIndex; }  // -1: none; the first one stands in the layout
  void SetSelectedIndex(int index);

  // Jumps or glides until the entry is in the middle; fractions lie between entries.
  void Snap(float focus);
  void SnapNormalized(float position) { Snap(float(ItemCount()) * position - 1); }
  void ResetPosition() { Snap(m_startingFocus - 1); }
  void AutoScroll(float focus);
  void AutoScrollNormalized(float position) { AutoScroll(float(ItemCount()) * position - 1); }

  float Earliest() override;
  float Longest() override;
  bool TakesDrag(const PointerEvent& e) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnLateFrame() override { Recycle(); }
  void PlaceChildren() override;
  Wish MeasureHeight(float width) override;

 private:
  // Entries in a row without end: in a looped list the place N is entry 0 again.
  struct View {
    std::optional<int> place;
    Ref<UIScrollerItem> item;
  };
  bool Setup();
  void Recycle();
  View& FreeView();
  void Bind(View& view, int place);
  void OnItemSelected(UIScrollerItem& item, bool isSelected);
  void OnItemExpaned(UIScrollerItem& item);
  int EntryAt(int place) const;
  float StartOf(int place);
  float WholeLength();  // of all entries, with the space after each
  int PlaceAt(float offset);
  float ViewLength() const { return sideways ? Size().x : Size().y; }
  float FocusOffset(float focus);
  float OffsetOf(float focus);
  void FollowTarget();
  float Measure(Rect& row) const;

  Ref<Object> m_itemTemplate;
  std::vector<View> views_;
  std::vector<float> lengths_;
  std::vector<float> starts_;  // up to date as far as it goes
  float itemLength_ = 0;       // of rows that were never shown
  int m_selectedIndex = -1;
  std::optional<float> m_autoScrollTarget;
  bool m_isFocusMovement = false;  // it jumps there
  int settledFrames_ = 0;
  Ref<UIScrollerItem> m_expandingItem;
  double m_expansionTimer = 0, m_nextDrift = 0;
};
