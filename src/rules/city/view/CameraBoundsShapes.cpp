/*
 * Builds the sides of four kinds of camera bounds: a fixed rectangle, one that blends between two
 * rectangles, a circle of straight sides and a free shape through scene objects. Each ends in
 * LinkSegments, which joins the sides and finds the centre. The blended one keeps its four sides
 * and moves them, while the others make new ones at each call.
 */
#include "rules/city/view/CameraBoundsShapes.h"

#include "engine/base/log.h"

DESCRIBE(RectCameraBounds) {
  type.Base<AbstractCameraBounds>();
  FIELDS(referencePosition, width, height);
}
DESCRIBE(DynamicRectCameraBounds) {
  type.Base<AbstractCameraBounds>();
  FIELDS(minReferencePosition, maxReferencePosition, minWidth, minHeight, maxWidth, maxHeight, currentProgress);
}
DESCRIBE(CircleCameraBounds) {
  type.Base<AbstractCameraBounds>();
  FIELDS(center, radius, sides);
}
DESCRIBE(FreeFormCameraBounds) {
  type.Base<AbstractCameraBounds>();
  FIELDS(boundTransforms);
}

namespace {
using Segment = AbstractCameraBounds::BoundsSegment;

AbstractCameraBounds::Segments MakeSegments(size_t count) {
  AbstractCameraBounds::Segments made(count);
  for (auto& s : made) s = std::make_shared<Segment>();
  return made;
}

void Enclose(const AbstractCameraBounds::Segments& sides, vec3 middle, float width, float height) {
  vec3 right(width / 2, 0, 0), up(0, 0, height / 2);
  // Starts at low x and high z and goes clockwise. Around 0 with width 10 and height 6 the corners
  // are (-5,3), (5,3), (5,-3) and (-5,-3) in x and z.
  std::array corners{middle - right + up, middle + right + up, middle + right - up, middle - right - up};
  for (size_t i = 0; i < corners.size(); ++i) sides[i]->ChangePoints(corners[i], corners[(i + 1) % corners.size()]);
}
}  // namespace

AbstractCameraBounds::Segments RectCameraBounds::GetBoundsSegments() {
  Segments sides = MakeSegments(4);
  Enclose(sides, referencePosition, width, height);
  return LinkSegments(std::move(sides));
}

void DynamicRectCameraBounds::OnCreate() { segments_ = MakeSegments(4); }
AbstractCameraBounds::Segments DynamicRectCameraBounds::GetBoundsSegments() {
  // Before OnCreate there are no sides to move, and Enclose would reach past the end.
  if (segments_.empty()) return {};
  // Progress outside 0 to 1 stays at the nearer rectangle. At 0.25, widths of 10 and 30 give 15.
  float t = std::clamp(currentProgress, 0.0f, 1.0f);
  Enclose(segments_, glm::mix(minReferencePosition, maxReferencePosition, t), glm::mix(minWidth, maxWidth, t),
          glm::mix(minHeight, maxHeight, t));
  return LinkSegments(segments_);
}

AbstractCameraBounds::Segments CircleCameraBounds::GetBoundsSegments() {
  constexpr float AROUND = 6.2831855f;
  Segments made;
  auto at = [&](float angle) { return center + radius * vec3(std::cos(angle), 0, std::sin(angle)); };
  // Fewer than three sides cannot enclose anything, so three is the least.
  float step = AROUND / float(std::max(sides, 3));
  for (float angle = 0; angle < AROUND; angle += step)
    made.push_back(std::make_shared<Segment>(at(angle + step), at(angle)));
  return LinkSegments(std::move(made));
}

AbstractCameraBounds::Segments FreeFormCameraBounds::GetBoundsSegments() {
  Segments made;
  std::vector<vec3> points;
  // Empty places are skipped, and the positions are read afresh at each call.
  for (auto& place : boundTransforms)
    if (place) points.push_back(place->Position());
  for (size_t i = 0; i < points.size(); ++i)
    made.push_back(std::make_shared<Segment>(points[i], points[(i + 1) % points.size()]));
  // Too few points are only reported; the sides that exist are still linked and returned.
  if (made.size() < 3) Log::Error("[ERROR] You need at least 3 points to get a working bounds.");
  return LinkSegments(std::move(made));
}
