#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/rect.h"
#include "engine/world/tween.h"
#include "windows/common/displays/Lights.h"

// A key that opens one of several chests.
class ChestKey : public Component {
 public:
  AssetRef<SoundClip> appearClip, consumeKey;
  DESCRIBED_CLASS(ChestKey)

  void Appear(int index, bool isOfVIP, std::function<void()> callback);  // one after the other
  void ConsumeKey();

 private:
  Ref<SparkBurst> appearParticles;
  Ref<Object> vipMark;
  Tween appearSequence;
};
