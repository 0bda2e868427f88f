#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/rect.h"

// A cover over the whole screen while scenes change: it closes, waits, and opens when it is told. A new kind says how
// long that takes and what it looks like at any moment.
class SceneTransition : public Component {
 public:
  using Callback = std::function<void()>;
  // Calls back once when the screen is covered, at once where it already is.
  void Enter(Callback covered, const std::vector<std::string>& levels);
  // Calls back once when the cover has gone. It goes now, or when the new scene is ready and says so.
  void Exit(Callback gone);
  void EndLoadingScreen();
  bool IsLeaving() const { return phase_ == Phase::Opening || phase_ == Phase::Gone; }
  void SetProgress(float progress) { progress_ = progress; }  // of the change, 0 to 1
  float GetProgress() const { return progress_; }

  bool exitOnLoaded = false;  // goes without waiting for the scene
  AssetRef<SoundClip> soundClipEnter, soundClipExit;
  float soundDelayOn = 0, soundDelayOff = 0;
  float longestWait = 30;  // seconds for the new scene to be ready; then the cover goes all the same
  DESCRIBED_CLASS(SceneTransition)

 protected:
  virtual float Length(bool entering) const = 0;        // seconds; 0 is at once
  virtual void Show(float seconds, bool entering) = 0;  // since it began to close or to open
  virtual bool IsCovered() const;                       // before it begins
  void OnCreate() override;
  void OnFrame() override;

  Ref<Rect> canvasGr;  // on its own object: all that it shows

 private:
  enum class Phase { Idle, Closing, Closed, Opening, Gone };
  void Begin(Phase phase, const AssetRef<SoundClip>& sound, float delay);
  void Finish();
  void Leave();

  Phase phase_ = Phase::Idle;
  float seconds_ = 0;
  float progress_ = 0;
  bool mayLeave_ = false;  // EndLoadingScreen was called
  bool isLoaded_ = false;  // Exit was called
  Callback covered_, gone_;
};
