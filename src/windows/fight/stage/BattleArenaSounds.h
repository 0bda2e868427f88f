#pragma once
#include "engine/sound/source.h"

// What is heard of the arena itself: the crowd, and the fanfare at the start of a match.
class BattleArenaSounds : public Component {
 public:
  static inline Ref<BattleArenaSounds> Instance;
  Ref<AudioSource> crowd;
  AssetRef<SoundClip> enterJingle;
  DESCRIBED_CLASS(BattleArenaSounds)

  void StopCrowd();
  void PlayArenaJingle();

 protected:
  void OnCreate() override { Instance = *this; }
};
