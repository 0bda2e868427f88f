#pragma once
#include "engine/world/component.h"
#include "windows/common/lists/IItemEventListener.h"

// Hands what a control asks for on to the entry that it stands on; without one nothing happens.
class ItemEventCollector : public Component {
 public:
  DESCRIBED_CLASS(ItemEventCollector)
  int Index() const { return Item() ? Item()->Index() : 0; }
  bool IsSelected() const { return Item() && Item()->IsSelected(); }
  void ToggleExpanded() {
    if (Item()) Item()->ToggleExpanded();
  }
  void ToggleSelected() {
    if (Item()) Item()->ToggleSelected();
  }

 private:
  IItemEventListener* Item() const { return Get<IItemEventListener>(); }
};
