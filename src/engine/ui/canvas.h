#pragma once
#include "engine/ui/rect.h"

// The root of a tree of rectangles, as large as the screen. Below another canvas it is a layer of it; disabled, it
// hides all that it holds, while the objects go on.
class Canvas : public Rect {
 public:
  int order = 0;  // among the roots; the highest lies on top
  DESCRIBED_CLASS(Canvas)
  // A new root on the screen's clock.
  static Canvas& Make(std::string name, int order = 0);
  Canvas();

 protected:
  void OnCreate() override;
  void OnDestroy() override;
};

// Keeps what it holds clear of cut-outs and of the screen's edges.
class SafeArea : public Rect {
 public:
  DESCRIBED_CLASS(SafeArea)
  SafeArea();

 protected:
  bool HasChanged() override;
  Area Inside(vec2 size) const override;
  void PlaceChildren() override;

 private:
  Area known_;
};
