/*
 * Places the areas in their order, lifting each one on top of any earlier one it overlaps.
 */
#include "windows/common/floats/Apart.h"

std::vector<float> LiftApart(const std::vector<Area>& wanted) {
  std::vector<float> lifts;
  for (size_t i = 0; i < wanted.size(); ++i) {
    Area place = wanted[i];
    // A lift can bring the area onto another one, so it looks again until nothing moves. Overlaps
    // below 1 don't count.
    for (bool moved = true; moved;) {
      moved = false;
      for (size_t k = 0; k < i; ++k) {
        Area other = wanted[k].Moved(0, -lifts[k]), common = place.Cut(other);
        if (common.w < 1 || common.h < 1) continue;
        place.y = other.y - place.h;
        moved = true;
      }
    }
    lifts.push_back(wanted[i].y - place.y);
  }
  return lifts;
}
