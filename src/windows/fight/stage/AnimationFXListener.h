#pragma once
#include "engine/world/component.h"

// Beside an animated fighter: plays the effects that its clips name, and tells the moment of a death.
class AnimationFXListener : public Component {
 public:
  Event<> OnDieEvent;
  DESCRIBED_CLASS(AnimationFXListener)

  // Called by clips.
  void FXEvent(const std::string& path);  // a template with an AnimationEventFXContainer
  void DieEvent() { OnDieEvent.Raise(); }
};
