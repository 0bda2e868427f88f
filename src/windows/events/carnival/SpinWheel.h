#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/rect.h"

// The carnival's wheel with its pointer above. It shows what it is told, and turns by its angle.
class SpinWheel : public Rect {
 public:
  struct Slice {
    float from = 0, to = 0;  // degrees, clockwise from where the wheel begins
    Colour colour;
    std::string icon, amount;
    Colour tint{1, 1, 1, 1};  // of the icon
    bool isEmpty = false;     // its prize is taken
  };
  std::vector<Slice> slices;
  float angle = 0;        // that it has turned, clockwise
  float awning = 0;       // how far the awning hangs over it, 0 to 1
  int glowing = -1;       // a slice
  float glow = 0;         // 0 to 1
  float glowSize = 1;     // of the wheel's
  bool flickers = false;  // its lamps, as on a feast; else they shine calmly
  AssetRef<SoundClip> arrowSound{std::string("sounds/wheel-tick")};
  DESCRIBED_CLASS(SpinWheel)

  // By so much; every border that passes the pointer is heard and strikes it.
  void TurnTo(float newAngle);
  vec2 GetPointerOnCanvas() const { return ToCanvas({Size().x / 2, Size().y * 0.2f}); }

 protected:
  void OnFrame() override;
  void Draw(DrawContext& on) override;

 private:
  void DrawSlices(Painter& painter, const Area& disc) const;
  void DrawPrize(Painter& painter, const Area& disc, const Slice& slice) const;
  void DrawLamps(Painter& painter, vec2 middle, float radius) const;
  void DrawAwning(Painter& painter, const Area& disc) const;
  float struck_ = 0;  // degrees that the pointer is off
  float time_ = 0;
};
