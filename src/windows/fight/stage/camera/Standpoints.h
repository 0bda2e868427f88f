#pragma once
#include "engine/render/camera.h"

// The places from which a camera that keeps its heading has a number of things in the free part of its picture, which
// the HUD does not cover.
class Standpoints {
 public:
  // Heights of the HUD at the top and the bottom, in canvas units.
  Standpoints(const CameraView& view, quat heading, float above, float below);
  void MustSee(vec3 place);
  vec3 NearestTo(vec3 wish) const;
  // No nearer than the wish, what must be seen in the middle.
  vec3 InTheMiddle(vec3 wish) const;

 private:
  // Across the picture and up: the slopes of the sight's two edges, and how far the things reach against each.
  struct Side {
    float lowSlope, highSlope;
    float least = std::numeric_limits<float>::max(), most = std::numeric_limits<float>::lowest();
    float Farthest() const { return (least - most) / (highSlope - lowSlope); }
    float From(float ahead) const { return most + highSlope * ahead; }
    float To(float ahead) const { return least + lowSlope * ahead; }
  };
  quat heading_;
  Side across_, up_;
  bool isFree_ = true;  // nothing has to be seen
};
