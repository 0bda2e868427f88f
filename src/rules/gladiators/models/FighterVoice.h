#pragma once
#include "core/sound/SoundManager.h"

// Beside an animator: a gladiator outside of fights shouts where his clips say so.
class FighterVoice : public Component {
 public:
  AssetRef<SoundClip> shout;
  DESCRIBED_CLASS(FighterVoice)
  void Shout();
};
