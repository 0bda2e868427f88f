#pragma once
#include <cfloat>

#include "engine/paint/batch.h"

// From the canvas to pixels.
struct CanvasPose {
  vec2 across{1, 0}, down{0, 1}, shift{0, 0};
  vec2 operator()(vec2 p) const { return across * p.x + down * p.y + shift; }
  bool IsUpright() const { return across.y == 0 && down.x == 0 && across.x > 0 && down.y > 0; }
  float Scale() const { return std::sqrt(std::abs(across.x * down.y - across.y * down.x)); }
  CanvasPose Then(const CanvasPose& inner) const;
};

// What of everything drawn shows, in pixels.
class CanvasClip {
 public:
  using Corner = Batches::Corner;
  using Shape = std::vector<Corner>;

  vec2 low{-FLT_MAX}, high{FLT_MAX};
  void Narrow(vec2 from, vec2 to, float radius);
  void Narrow(const std::array<vec2, 4>& corners);  // of a turned area
  void NarrowToSector(vec2 middle, const CanvasPose& pose, float from, float to);

  bool Hides(vec2 from, vec2 to) const {
    return from.x >= high.x || from.y >= high.y || to.x <= low.x || to.y <= low.y;
  }
  bool ShowsWhole(vec2 from, vec2 to) const {
    return from.x >= low.x && from.y >= low.y && to.x <= high.x && to.y <= high.y && planes_.empty() &&
           sectors_.empty();
  }
  // The parts of a shape that show.
  std::vector<Shape> Cut(Shape shape) const;
  // The round corners that reach into an area, if any.
  const Batches::RoundClip* RoundOver(vec2 from, vec2 to) const;

 private:
  // The side of a line on which things show.
  struct Plane {
    vec2 normal;
    float distance;
    float Of(vec2 p) const { return glm::dot(normal, p) - distance; }
  };
  using Wedge = std::array<Plane, 2>;
  static void Cut(Shape& shape, const Plane& plane);

  std::vector<Plane> planes_;
  std::vector<std::vector<Wedge>> sectors_;  // a sector shows what lies in one of its wedges
  std::optional<Batches::RoundClip> round_;
};
