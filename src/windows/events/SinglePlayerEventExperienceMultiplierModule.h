#pragma once
#include "engine/world/component.h"

struct SerializableLiveEvent;

// On a sign: how much more experience an event's fights bring. There only while they do.
class SinglePlayerEventExperienceMultiplierModule : public Component {
 public:
  DESCRIBED_CLASS(SinglePlayerEventExperienceMultiplierModule)
  void Initialize(const SerializableLiveEvent* event);  // none: nothing is shown
};
