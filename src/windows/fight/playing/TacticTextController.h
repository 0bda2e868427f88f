#pragma once
#include "engine/ui/rect.h"

// Says that the player looks at the fight in the tactic view.
class TacticTextController : public Component {
 public:
  DESCRIBED_CLASS(TacticTextController)
  void Toggle(bool enable);
};
