#pragma once
#include "core/utils/CurveUtils.h"
#include "engine/ui/rect.h"
#include "windows/common/lists/IItemEventListener.h"

class Text;

// One row of a UIScrollRect. Windows derive their rows from it and fill them in OnIndexChanged; a row shows another
// entry whenever the list needs it to. It may open and close, and be chosen.
class UIScrollerItem : public Component, public IItemEventListener {
 public:
  Event<UIScrollerItem&> onExpanded;        // begins to open
  Event<UIScrollerItem&, bool> onSelected;  // by the player

  std::string m_itemTextFormat = "Item {0}";  // for the label "itemText", if the row has one
  vec2 m_expansionDelta{0, 100};              // how much larger it is when open
  float m_expansionTime = 0.2f;
  CurveUtils::CurveType m_expansionCurve = CurveUtils::CurveType::kExpoInOut;
  bool m_allowDeselection = false;
  DESCRIBED_CLASS(UIScrollerItem)

  int Index() const override { return m_index; }
  void SetIndex(int index);
  // Fill the row with that entry, then call the base. Index still tells the entry before.
  virtual void OnIndexChanged(int index);

  virtual void Expand(bool isExpanded);
  virtual void Select(bool isSelected, bool fromScrollRect);
  void ToggleExpanded() override { Expand(!m_isExpanded); }
  void ToggleSelected() override {
    if (!m_isSelected || m_allowDeselection) Select(!m_isSelected, false);
  }
  bool IsSelected() const override { return m_isSelected; }
  bool IsExpanded() const { return m_isExpanded; }

 protected:
  void OnFrame() override;

 private:
  void CloseAtOnce();
  int m_index = -1;
  bool m_isExpanded = false, m_isSelected = false;
  float m_currentExpansion = 0;
  vec2 m_closedSize{0}, m_sizeDelta{0};  // closed: as the layout asks for it, and as it is placed
};
