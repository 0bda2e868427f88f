#pragma once
#include "windows/common/lists/UIScrollerItem.h"

// Hands what a control asks for on to the row that it stands on; without a row nothing happens.
class ItemEventCollector : public Component {
 public:
  DESCRIBED_CLASS(ItemEventCollector)
  int Index() const { return m_item ? m_item->Index() : 0; }
  bool IsSelected() const { return m_item && m_item->IsSelected(); }
  void ToggleExpanded() {
    if (m_item) m_item->ToggleExpanded();
  }
  void ToggleSelected() {
    if (m_item) m_item->ToggleSelected();
  }

 protected:
  void OnCreate() override { m_item = Get<UIScrollerItem>(); }

 private:
  Ref<UIScrollerItem> m_item;
};
