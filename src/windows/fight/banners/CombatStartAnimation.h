#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/rect.h"

// Shield, swords and ribbon fly together when a fight begins; it starts when they have gone.
class CombatStartAnimation : public Component {
 public:
  using Callback = std::function<void()>;
  AssetRef<SoundClip> swordSound, battleStart, crowCombatStart;
  DESCRIBED_CLASS(CombatStartAnimation)

  void DoAnimation(Callback callback);
  void PlayBattleStart() const;
  bool IsPlaying() const { return callback != nullptr; }

 protected:
  void OnCreate() override;

 private:
  void Finish();
  Ref<Rect> shield, leftSword, rightSword, ribbon, swordGlow;
  Callback callback;
};
