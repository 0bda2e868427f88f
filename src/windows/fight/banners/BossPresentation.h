#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"

// The name of a boss, while the camera shows it.
class BossPresentation : public Component {
 public:
  float animationTime = 0.3f;
  Ease easeType = Ease::OutCubic;
  AssetRef<SoundClip> soundClip;
  DESCRIBED_CLASS(BossPresentation)

  void Open(const std::string& name);
  void Close() { object->SetActive(false); }

 protected:
  void OnCreate() override { Close(); }

 private:
  Ref<Text> bossName;
};
