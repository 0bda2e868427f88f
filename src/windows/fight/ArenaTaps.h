#pragma once
#include "engine/world/component.h"

// Tells taps on the arena from presses that begin on a control, and from those that wander. What they mean tells
// ArenaPointer.
class ArenaTaps : public Component {
 public:
  DESCRIBED_CLASS(ArenaTaps)
  bool WasTapped() const { return tapped_; }  // in this frame

 protected:
  void OnFrame() override;

 private:
  bool isOnArena_ = false;  // the press that goes on
  bool tapped_ = false;
  vec2 pressedAt_{0};
};
