#pragma once
#include "engine/world/component.h"

// The views of items, consumables and gladiators in grids and lists: what sells, finds or moves one of them takes any.
class QevSlotUI : public Component {
 public:
  DESCRIBED_CLASS(QevSlotUI)
};
