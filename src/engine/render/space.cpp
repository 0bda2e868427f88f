/*
 * Tests a box in clip space, where it is out of sight if all eight corners lie beyond one same
 * side, so some boxes near the view's corners pass though nothing of them shows.
 */
#include "engine/render/space.h"

bool Bounds::IsSeenBy(const mat4& toClip) const {
  if (IsEmpty()) return false;
  int beyond[6] = {};  // corners outside each side of the view
  for (int i = 0; i < 8; ++i) {
    vec4 p = toClip * vec4(Corner(i), 1);
    for (int axis = 0; axis < 3; ++axis) {
      beyond[axis * 2] += p[axis] < -p.w;
      beyond[axis * 2 + 1] += p[axis] > p.w;
    }
  }
  return std::none_of(std::begin(beyond), std::end(beyond), [](int n) { return n == 8; });
}
