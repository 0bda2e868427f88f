#pragma once
#include "engine/render/view.h"

// A heap of cloud over the land, with its shadow. Fades with its opacity.
class CloudView : public View {
 public:
  DESCRIBED_CLASS(CloudView)

 protected:
  void Draw(DrawList& list) override;
};

// A line through points of the object's space, always turned to the eye.
class LineView : public View {
 public:
  std::vector<vec3> points;
  float width = 0.1f;
  Colour from, to;  // at its ends
  bool glows = false;
  DESCRIBED_CLASS(LineView)

 protected:
  void Draw(DrawList& list) override;
};
