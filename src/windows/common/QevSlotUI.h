#pragma once
#include "engine/world/component.h"

// The views of items, consumables and gladiators in grids and lists: what sells, finds or moves one of them takes any.
class QevSlotUI : public Component {
 public:
  // For so long the buttons of a view rest that shows something else than before: the second of two quick taps is not
  // meant for what has moved under the finger.
  static constexpr float SECOND_TAP = 0.35f;
  DESCRIBED_CLASS(QevSlotUI)
};
