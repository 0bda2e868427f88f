#pragma once
#include "engine/ui/canvas.h"

// A colour over the whole screen, which fades and flashes. Belongs to the main camera.
class CameraFade : public Component {
 public:
  bool compensateTimeScale = false;  // fades in real time while the stage runs slower or faster
  DESCRIBED_CLASS(CameraFade)

  void SetScreenOverlayColor(Colour newScreenOverlayColor);
  void StartFade(Colour newScreenOverlayColor, float fadeDuration);
  void ScreenFlash(Colour colour, float fadeInTime, float timeOnColor, float fadeOutTime, bool compensate);
  Colour GetScreenOverlayColor() const { return current_; }

 protected:
  void OnFrame() override;
  void OnDestroy() override;

 private:
  float TimeFactor() const;
  void FadeTo(Colour target, float seconds);
  Routine Flash(Colour colour, float fadeInTime, float timeOnColor, float fadeOutTime);

  Colour current_{0, 0, 0, 0}, target_{0, 0, 0, 0};
  vec4 perSecond_{0};
  Ref<class ColourOverlay> overlay_;
};

// What lies over everything else on the screen.
class ColourOverlay : public Canvas {
 public:
  Colour colour{0, 0, 0, 0};
  DESCRIBED_CLASS(ColourOverlay)

 protected:
  void Draw(DrawContext& on) override;
};
