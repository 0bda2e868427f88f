/*
 * Plays the flourish before a fight as one timeline: the shield lands, the swords strike in, a
 * glow turns, the ribbon drops, then all of it leaves and the caller's callback runs. Small
 * helpers build each tween, taking the layout's present values as the goal and then moving the
 * part to its starting point. The stored callback also marks that the animation is playing.
 */
#include "windows/fight/banners/CombatStartAnimation.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"

DESCRIBE(CombatStartAnimation) {
  type.Base<Component>();
  FIELDS(swordSound, battleStart, crowCombatStart, shield, leftSword, rightSword, ribbon, swordGlow);
}

namespace {
constexpr float STROKE = 260;  // that a sword comes from, on the canvas

void Play(const AssetRef<SoundClip>& clip, SoundMangerAudiomixers mixer = SoundMangerAudiomixers::UI) {
  SoundManager::Instance()->Play2DSound(clip, mixer);
}

// Hidden until its time has come, then from nothing to what it is now.
Tween Appear(Rect& part, float seconds) {
  part.object->SetActive(false);
  // The target alpha must be read before the next line clears it, or the part would fade to
  // nothing.
  Tween tween = Motion::Fade(part, part.alpha, seconds);
  part.alpha = 0;
  return tween.OnStart([o = Ref(part.object)] { o->SetActive(true); });
}
Tween GrowSmall(Rect& part, float seconds) {
  vec3 scale = part.object->LocalScale();
  Tween tween = Tweens::Scale(*part.object, scale, seconds);
  part.object->SetLocalScale(scale * 2.0f);
  return tween;
}
// A side of 1 starts the sword 260 to the right of its place, -1 as far to the left.
Tween Stroke(Rect& sword, float side, float seconds) {
  vec3 at = sword.object->LocalPosition();
  Tween tween = Tweens::MoveLocal(*sword.object, at, seconds);
  sword.object->SetLocalPosition(at + vec3(side * STROKE, STROKE, 0));
  return tween.Easing(Ease::OutCubic);
}
Tween Turn(Rect& part, float degrees, float seconds) {
  return Tweens::RotateLocal(*part.object, part.object->LocalEuler() + vec3(0, 0, degrees), seconds);
}
}  // namespace

void CombatStartAnimation::OnCreate() { object->SetActive(false); }

void CombatStartAnimation::PlayBattleStart() const { Play(battleStart); }

void CombatStartAnimation::DoAnimation(Callback whenDone) {
  // IsPlaying goes by this callback, so a run started without one does not count as playing.
  callback = std::move(whenDone);
  object->SetActive(true);
  Play(crowCombatStart, SoundMangerAudiomixers::JINGLE);
  Timeline t(*this);
  t.Insert(0, GrowSmall(*shield, 0.3f).Easing(Ease::OutQuart));
  t.Insert(0, Appear(*shield, 0.3f).Easing(Ease::OutQuart));
  t.Insert(0.3f, Stroke(*rightSword, 1, 0.3f));
  t.Insert(0.3f, Appear(*rightSword, 0.3f).Easing(Ease::OutCubic));
  t.Insert(0.375f, Stroke(*leftSword, -1, 0.3f).OnComplete([this] { Play(swordSound); }));
  // The stroke began at 0.375, so its first 0.075 s pass unseen.
  t.Insert(0.45f, Appear(*leftSword, 0.3f).Easing(Ease::OutCubic));
  // Two loops of 0.225 s last as long as the 0.45 s turn, and both end at 1.2, when the ribbon
  // comes.
  t.Insert(0.75f, Appear(*swordGlow, 0.225f).Loops(2, true));
  t.Insert(0.75f, Turn(*swordGlow, 35, 0.45f));
  t.Insert(1.2f, GrowSmall(*ribbon, 0.3f).OnComplete([this] { PlayBattleStart(); }));
  t.Insert(1.2f, Appear(*ribbon, 0.3f));
  t.Insert(1.5f, Turn(*rightSword, 75, 0.3f).Easing(Ease::InBack));
  t.Insert(1.5f, Turn(*leftSword, -75, 0.3f).Easing(Ease::InBack));
  for (Rect* sword : {rightSword.Get(), leftSword.Get()})
    t.Insert(1.5f, Motion::Fade(*sword, 0, 0.3f).Easing(Ease::Linear));
  // The last fade ends at 2.2 s, and with it the timeline; Finish runs then.
  t.Insert(1.9f, Motion::Fade(*Get<Rect>(), 0, 0.3f));
  t.OnComplete([this] { Finish(); });
}

void CombatStartAnimation::Finish() {
  object->SetActive(false);
  // The callback is taken out before it is called, so IsPlaying is already false for whatever it
  // does.
  if (Callback done = std::exchange(callback, nullptr)) done();
}
