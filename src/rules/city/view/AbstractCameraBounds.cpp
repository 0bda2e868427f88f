/*
 * Works out where a camera may stand inside a closed line of sides on the ground. A derived shape
 * makes its sides and passes them through LinkSegments, which joins them in a ring and sets
 * BoundsCenter. PlaceCameraInsideShape then walks from the camera to that centre and stops at the
 * first side it crosses.
 */
#include "rules/city/view/AbstractCameraBounds.h"

DESCRIBE(AbstractCameraBounds) { type.Base<Component>(); }

std::optional<vec3> AbstractCameraBounds::BoundsSegment::LineLineIntersection(vec3 linePoint, vec3 lineVec) const {
  constexpr float COPLANAR = 0.00001f;
  vec3 between = vec3(linePoint.x, 0, linePoint.z) - pointA;
  vec3 across = glm::cross(Direction, lineVec);
  // A line that passes above or below the side has no common plane with it and does not meet it.
  if (std::abs(glm::dot(between, across)) >= COPLANAR) return std::nullopt;
  // A side from (0,0,0) to (10,0,0) and a line through (4,0,5) along z give 40 / 100, a share of
  // 0.4, so they meet at (4,0,0).
  float share = glm::dot(glm::cross(between, lineVec), across) / glm::dot(across, across);
  // Parallel lines give 0 / 0, which is NaN and fails every comparison; hence the test is negated.
  if (!(share >= 0 && share <= 1)) return std::nullopt;  // nor where both are parallel
  return pointA + Direction * share;
}

std::optional<vec2> AbstractCameraBounds::SegmentIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4) {
  vec2 a = p2 - p1, b = p3 - p4, c = p1 - p3;
  // Boxes that do not touch cannot hold a crossing, so these pairs are dropped before any
  // division.
  if (glm::any(glm::lessThan(glm::max(p1, p2), glm::min(p3, p4))) ||
      glm::any(glm::lessThan(glm::max(p3, p4), glm::min(p1, p2))))
    return std::nullopt;
  float denominator = a.y * b.x - a.x * b.y;
  // Parallel lines have no single crossing, even where they lie on each other.
  if (denominator == 0) return std::nullopt;
  float alpha = (b.y * c.x - b.x * c.y) / denominator, beta = (a.x * c.y - a.y * c.x) / denominator;
  if (alpha < 0 || alpha > 1 || beta < 0 || beta > 1) return std::nullopt;
  return p1 + a * alpha;
}

AbstractCameraBounds::Segments AbstractCameraBounds::LinkSegments(Segments segments) {
  BoundsCenter = vec3(0);
  for (size_t i = 0, n = segments.size(); i < n; ++i) {
    // Adding n before the subtraction keeps the unsigned index from wrapping at the first side.
    segments[i]->Previous = segments[(i + n - 1) % n].get();
    segments[i]->Next = segments[(i + 1) % n].get();
    BoundsCenter += segments[i]->Middle() / float(n);
  }
  return segments;
}

void AbstractCameraBounds::PlaceCameraInsideShape() {
  // This comes first because linking the sides also renews BoundsCenter, which is read below.
  Segments segments = GetBoundsSegments();
  vec3 place = object->Position();
  vec2 from(place.x, place.z), to(BoundsCenter.x, BoundsCenter.z);
  std::optional<vec2> nearest;
  for (auto& s : segments)
    if (auto met = SegmentIntersection(from, to, {s->pointA.x, s->pointA.z}, {s->pointB.x, s->pointB.z});
        met && (!nearest || glm::distance(from, *met) < glm::distance(from, *nearest)))
      nearest = met;
  // No crossing leaves the camera alone; otherwise only x and z change and its height stays.
  if (nearest) object->SetPosition({nearest->x, place.y, nearest->y});
}
