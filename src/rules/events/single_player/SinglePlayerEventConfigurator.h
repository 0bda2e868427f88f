#pragma once
#include "rules/events/single_player/SerializableSinglePlayerEvent.h"

// Makes the stages of a single-player event playable, as those of live events are.
class SinglePlayerEventConfigurator : public DataAsset {
 public:
  SerializableSinglePlayerEvent serializableEventTemplate;  // written in the asset
  DESCRIBED_CLASS(SinglePlayerEventConfigurator)
  static bool ConfigureEvent(SerializableSinglePlayerEvent& event, int hqLevel);
};
