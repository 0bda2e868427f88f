#pragma once
#include "engine/world/component.h"

// A closed line on the ground that a camera does not cross; beside the camera. Only x and z count.
class AbstractCameraBounds : public Component {
 public:
  // One side. Seen from above, x to the right and z up, the sides run clockwise around the inside.
  struct BoundsSegment {
    vec3 pointA{0}, pointB{0}, Direction{0};
    BoundsSegment* Next = nullptr;
    BoundsSegment* Previous = nullptr;
    BoundsSegment() = default;
    BoundsSegment(vec3 a, vec3 b) { ChangePoints(a, b); }
    void ChangePoints(vec3 a, vec3 b) { pointA = a, pointB = b, Direction = b - a; }
    vec3 Middle() const { return (pointA + pointB) * 0.5f; }
    // Where a line without ends meets it.
    std::optional<vec3> LineLineIntersection(vec3 linePoint, vec3 lineVec) const;
  };
  using Segments = std::vector<std::shared_ptr<BoundsSegment>>;

  vec3 BoundsCenter{0};
  virtual Segments GetBoundsSegments() = 0;
  // Moves its object to the nearest place on the line, if it stands outside.
  void PlaceCameraInsideShape();
  // Where two lines with ends meet; ends count.
  static std::optional<vec2> SegmentIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4);
  DESCRIBED_CLASS(AbstractCameraBounds)

 protected:
  Segments LinkSegments(Segments segments);
};
