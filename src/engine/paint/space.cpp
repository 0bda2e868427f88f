/*
 * Joins poses and cuts convex shapes down to what shows, in pixels. A clip gathers three kinds of
 * limits: an upright box, the edge planes of turned areas, and sectors made of wedges. Cut runs a
 * shape through them in that order, one half plane at a time. Round corners are not cut; RoundOver
 * hands them out separately.
 */
#include "engine/paint/space.h"

// The inner pose applies first: a.Then(b)(p) equals a(b(p)). The inner axes are only turned and
// stretched, while the inner shift is a point and so takes the outer shift as well.
CanvasPose CanvasPose::Then(const CanvasPose& inner) const {
  return {across * inner.across.x + down * inner.across.y, across * inner.down.x + down * inner.down.y,
          (*this)(inner.shift)};
}

void CanvasClip::Narrow(vec2 from, vec2 to, float radius) {
  low = glm::max(low, from);
  high = glm::min(high, to);
  if (radius > 0) round_ = {(from + to) / 2.0f, (to - from) / 2.0f, radius};
}

// The corners must follow each other around the area, in either direction: the sign of the cross
// product turns each edge's normal inwards.
void CanvasClip::Narrow(const std::array<vec2, 4>& corners) {
  vec2 a = corners[1] - corners[0], b = corners[3] - corners[0];
  float turn = a.x * b.y > a.y * b.x ? 1 : -1;
  for (size_t i = 0; i < 4; ++i) {
    vec2 edge = corners[(i + 1) % 4] - corners[i], inwards = vec2(-edge.y, edge.x) * turn;
    planes_.push_back({inwards, glm::dot(inwards, corners[i])});
  }
}

// Degrees count clockwise from straight up. A wedge is the overlap of two half planes and so
// cannot exceed 180 degrees; a sweep of 270 from 0 becomes the wedges 0 to 180 and 180 to 270.
void CanvasClip::NarrowToSector(vec2 middle, const CanvasPose& pose, float from, float to) {
  vec2 centre = pose(middle);
  auto side = [&](float degrees, float sign) -> Plane {
    float angle = glm::radians(degrees);
    vec2 along = pose(middle + vec2(std::sin(angle), -std::cos(angle))) - centre;
    vec2 normal = vec2(-along.y, along.x) * sign;
    return {normal, glm::dot(normal, centre)};
  };
  float sweep = std::clamp(to - from, 0.0f, 360.0f);
  // An empty sector collapses the box, so cutting leaves nothing with an area.
  if (sweep <= 0) high = low;
  auto& wedges = sectors_.emplace_back();
  wedges.push_back({side(from, 1), side(from + std::min(sweep, 180.0f), -1)});
  if (sweep > 180) wedges.push_back({side(from + 180, 1), side(from + sweep, -1)});
}

// Walks around a convex shape, keeping corners on the plane's side and adding one wherever an edge
// crosses it. Distances of 3 and -1 put the new corner at 3 / 4 of the edge, with its inside value
// mixed alike. The divisor cannot be 0, as the two signs differ.
void CanvasClip::Cut(Shape& shape, const Plane& plane) {
  Shape kept;
  for (size_t i = 0; i < shape.size(); ++i) {
    const Corner &a = shape[i], &b = shape[(i + 1) % shape.size()];
    float da = plane.Of(a.at), db = plane.Of(b.at);
    if (da >= 0) kept.push_back(a);
    if ((da >= 0) != (db >= 0)) {
      float share = da / (da - db);
      kept.push_back({glm::mix(a.at, b.at, share), glm::mix(a.inside, b.inside, share)});
    }
  }
  shape = std::move(kept);
}

std::vector<CanvasClip::Shape> CanvasClip::Cut(Shape shape) const {
  for (const Plane& side :
       {Plane{{1, 0}, low.x}, Plane{{-1, 0}, -high.x}, Plane{{0, 1}, low.y}, Plane{{0, -1}, -high.y}})
    Cut(shape, side);
  for (const Plane& p : planes_) Cut(shape, p);
  std::vector<Shape> parts{std::move(shape)};
  // Sectors must all hold, but the wedges of one are alternatives, so each part is copied for each
  // wedge. Two sectors of two wedges make up to four parts.
  for (auto& wedges : sectors_) {
    std::vector<Shape> kept;
    for (const Shape& part : parts)
      for (const Wedge& wedge : wedges) {
        Shape& inside = kept.emplace_back(part);
        for (const Plane& p : wedge) Cut(inside, p);
      }
    parts = std::move(kept);
  }
  std::erase_if(parts, [](const Shape& part) { return part.size() < 3; });
  return parts;
}

const Batches::RoundClip* CanvasClip::RoundOver(vec2 from, vec2 to) const {
  if (!round_) return nullptr;
  // Round corners matter only beyond the straight stretch on both axes: a half size of 50 x 30
  // with radius 10 leaves areas within 40 across or 20 down untouched.
  vec2 straight = round_->half - round_->radius;
  vec2 farthest = glm::max(glm::abs(from - round_->middle), glm::abs(to - round_->middle));
  return farthest.x > straight.x && farthest.y > straight.y ? &*round_ : nullptr;
}
