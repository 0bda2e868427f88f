#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

// Effects and sounds that a clip plays at one place of the model that it moves. Stands on a template, which the clip's
// event names.
class AnimationEventFXContainer : public Component {
 public:
  std::vector<std::string> particles;  // names of effects
  std::vector<AssetRef<SoundClip>> sounds;
  std::string anchorName;  // of the object below the model at which they play
  DESCRIBED_CLASS(AnimationEventFXContainer)

  void Play(Object& target) const;
  // The first of that name that is active, the target before what is below it; none without one.
  static Object* Find(Object& target, const std::string& name);
};
