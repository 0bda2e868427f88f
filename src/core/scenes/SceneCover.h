#pragma once
#include "engine/ui/rect.h"

ENUM(CoverLook, int, Plain, Clouds, Gate)

// What hides the screen while scenes change: a colour, clouds that gather from both sides, or a gate.
class SceneCover : public Rect {
 public:
  CoverLook look = CoverLook::Plain;
  float closed = 1;  // clouds: 0 they are away, 1 nothing can be seen behind them
  DESCRIBED_CLASS(SceneCover)
  SceneCover();

 protected:
  void Draw(DrawContext& on) override;

 private:
  void DrawClouds(Painter& painter, const Area& area) const;
  void DrawGate(Painter& painter, const Area& area) const;
};
