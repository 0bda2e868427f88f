/*
 * Carries a cover through its phases: Enter starts Closing, OnFrame counts time and calls Show,
 * and Finish sets Closed and calls back; Exit leads through Opening to Gone in the same way.
 * Leaving needs both Exit and, unless exitOnLoaded is set, EndLoadingScreen or the end of
 * longestWait.
 */
#include "core/scenes/SceneTransition.h"

#include "core/sound/SoundManager.h"
#include "engine/base/log.h"

DESCRIBE(SceneTransition) {
  type.Base<Component>();
  FIELDS(exitOnLoaded, soundClipEnter, soundClipExit, soundDelayOn, soundDelayOff, longestWait);
}

void SceneTransition::OnCreate() { canvasGr = Get<Rect>(); }
bool SceneTransition::IsCovered() const { return canvasGr && canvasGr->alpha == 1; }

void SceneTransition::Begin(Phase phase, const AssetRef<SoundClip>& sound, float delay) {
  phase_ = phase;
  seconds_ = 0;
  if (sound)
    After(delay,
          [sound] { SoundManager::Instance()->Play2DSound(sound, false, 1, 1, SoundMangerAudiomixers::UI, true); });
}

void SceneTransition::Enter(Callback covered, const std::vector<std::string>&) {
  covered_ = std::move(covered);
  Begin(Phase::Closing, soundClipEnter, soundDelayOn);
  // An already covered screen calls back from within Enter.
  if (IsCovered() || Length(true) <= 0) return Finish();
  Show(0, true);
}

void SceneTransition::Exit(Callback gone) {
  gone_ = std::move(gone);
  isLoaded_ = true;
  if (exitOnLoaded || mayLeave_) return Leave();
  After(longestWait, [this] {
    if (IsLeaving()) return;
    Log::Error("[ERROR] The scene is loaded and never said that it is ready");
    EndLoadingScreen();
  });
}

// The new scene may be ready before the loader says that it is loaded.
void SceneTransition::EndLoadingScreen() {
  mayLeave_ = true;
  if (isLoaded_) Leave();
}

void SceneTransition::Leave() {
  if (phase_ == Phase::Opening) return;
  // An Exit that comes after the cover has gone still gets its callback.
  if (phase_ == Phase::Gone) return Finish();
  Begin(Phase::Opening, soundClipExit, soundDelayOff);
  if (Length(false) <= 0) Finish();
}

void SceneTransition::OnFrame() {
  if (phase_ != Phase::Closing && phase_ != Phase::Opening) return;
  bool entering = phase_ == Phase::Closing;
  seconds_ += Step();
  // Held to Length so that the last picture is the exact end, which IsCovered needs for alpha ==
  // 1.
  Show(std::min(seconds_, Length(entering)), entering);
  if (seconds_ >= Length(entering)) Finish();
}

void SceneTransition::Finish() {
  bool entering = phase_ == Phase::Closing;
  phase_ = entering ? Phase::Closed : Phase::Gone;
  // The callback is taken out of its member first, so it runs once and may destroy this
  // transition.
  if (Callback call = std::exchange(entering ? covered_ : gone_, nullptr)) call();
}
