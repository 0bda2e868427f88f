#pragma once
#include "engine/render/draw_list.h"

// All that the surfaces of what stands still depend on. Where two pictures have the same, they look the same.
struct StillScene {
  struct Body {
    std::shared_ptr<const Mesh> mesh;
    mat4 place{1};
    bool operator==(const Body&) const = default;
  };
  mat4 toClip{0};
  std::vector<Body> bodies;  // in sight
  std::shared_ptr<const Mesh> land;
  std::shared_ptr<const LandPaint> paint;
  int coarsePaint = 0;
  vec4 cover{0};
  uint64_t heights = 0;  // around them, where snow stays
  bool operator==(const StillScene&) const = default;
};
