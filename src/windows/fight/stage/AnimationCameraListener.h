#pragma once
#include "engine/world/component.h"

// Beside an animated camera: its clips change the field of view of whoever listens, and the speed of the fight.
class AnimationCameraListener : public Component {
 public:
  float timeScaleChangeLength = 0.15f;  // seconds
  Event<float> OnChangeFovEvent;
  DESCRIBED_CLASS(AnimationCameraListener)

  // Called by clips, with a number.
  void ChangeFovEvent(float field) { OnChangeFovEvent.Raise(field); }
  void TimeScaleEvent(float speed);
};
