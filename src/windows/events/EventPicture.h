#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/token.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/events/SinglePlayerEventExperienceMultiplierModule.h"

// The event's own picture: an emblem before rays, the player's best gladiators before the crowd, or a landscape that
// fills its frame.
class EventPicture : public Component {
 public:
  bool tellsExperience = true;  // that its fights bring more of it
  bool isSmall = false;         // too small for a landscape
  bool hasChampions = false;    // unless the event brings a picture
  DESCRIBED_CLASS(EventPicture)
  void Show(const SerializableLiveEvent& event);

 private:
  Ref<Image> emblem, landscape;
  RowList<Thumbnail> champions;
  Ref<Bubble> medal;
  Ref<Object> rays;
  Ref<SinglePlayerEventExperienceMultiplierModule> experience;
};
