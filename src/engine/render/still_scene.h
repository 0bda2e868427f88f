#pragma once
#include "engine/render/draw_list.h"

// The block that all programs share, in the layout of its source.
struct FrameBlock {
  mat4 toClip{0}, toShadow{0};
  vec4 eye{0}, sunFrom{0}, sun{0}, sky{0}, bounce{0}, haze{0}, fog{0}, dark{0}, focus{0}, land{0}, screen{0}, cover{0};
  bool operator==(const FrameBlock&) const = default;
};

// All that the surfaces of what stands still and the light on them depend on. Where two pictures have the same, they
// look the same.
struct StillScene {
  struct Body {
    std::shared_ptr<const Mesh> mesh;
    mat4 place{1};
    bool operator==(const Body&) const = default;
  };
  FrameBlock frame;          // without the time
  std::vector<Body> bodies;  // in sight
  std::shared_ptr<const Mesh> land;
  std::shared_ptr<const LandPaint> paint;
  int coarsePaint = 0;
  bool mirrors = true;
  uint64_t heights = 0;  // around them, where snow stays and the sky is hidden
  uint64_t shadows = 0;  // that stand, too
  bool operator==(const StillScene&) const = default;
};
