#pragma once
#include "engine/ui/image.h"
#include "windows/events/SinglePlayerEventExperienceMultiplierModule.h"

// The event's own picture: an emblem before rays, or a landscape that fills its frame.
class EventPicture : public Component {
 public:
  bool tellsExperience = true;  // that its fights bring more of it
  bool isSmall = false;         // too small for a landscape
  DESCRIBED_CLASS(EventPicture)
  void Show(const SerializableLiveEvent& event);

 private:
  Ref<Image> emblem, landscape;
  Ref<Object> rays;
  Ref<SinglePlayerEventExperienceMultiplierModule> experience;
};
