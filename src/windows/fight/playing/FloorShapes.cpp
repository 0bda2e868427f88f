/*
 * Builds flat shapes out of triangle-like strips between two circles, or crossed bars, and adds
 * them to the draw list's marks. Round shapes go through Band, which blends opacity from the inner
 * radius to the outer; the shared opacity scales them all.
 */
#include "windows/fight/playing/FloorShapes.h"

#include "engine/base/numbers.h"

namespace {
constexpr int CORNERS = 32, PEARL_CORNERS = 12;
const vec3 INK(0.17f, 0.09f, 0.06f);

// Around a unit circle; there and back again at the end.
const std::vector<vec3>& Circle(int corners) {
  static const auto make = [](int count) {
    std::vector<vec3> circle;
    // One point more than corners, 33 for 32, so that neighbouring pairs close the circle.
    for (int i = 0; i <= count; ++i) {
      float angle = 2 * PI * float(i) / float(count);
      circle.push_back({std::cos(angle), 0, std::sin(angle)});
    }
    return circle;
  };
  static const std::vector<vec3> large = make(CORNERS), small = make(PEARL_CORNERS);
  // Any count other than CORNERS gets the small circle.
  return corners == CORNERS ? large : small;
}
}  // namespace

void FloorShapes::Band(float from, float to, float inner, float outer, vec3 colour, vec3 offset, int corners) const {
  const auto& circle = Circle(corners);
  vec3 middle = middle_ + offset;
  vec4 a(colour, inner * opacity_), b(colour, outer * opacity_);
  for (size_t i = 0; i + 1 < circle.size(); ++i)
    list_.marks.Strip(middle + circle[i] * from, middle + circle[i + 1] * from, a, middle + circle[i] * to,
                      middle + circle[i + 1] * to, b);
}

void FloorShapes::Ring(float radius, float width, float strength) const {
  Band(radius - width, radius, strength, strength, colour_, {}, CORNERS);
  // A soft rim outside the solid band: radius 1.5 and width 0.13 give a solid part from 1.37 to
  // 1.5, fading out by 1.604.
  Band(radius, radius + width * 0.8f, strength * 0.45f, 0, colour_, {}, CORNERS);
}
void FloorShapes::Glow(float radius) const { Band(radius * 0.35f, radius, 0, 0.5f, colour_, {}, CORNERS); }
void FloorShapes::Disc(float radius) const {
  Band(0, radius, 0.14f, 0.34f, colour_, {}, CORNERS);
  Ring(radius, 0.16f);
}

void FloorShapes::Cross(float radius, float width) const {
  vec4 colour(colour_, opacity_ * 1.6f);
  for (float side : {-1.0f, 1.0f}) {
    // The two directions are at right angles for either side, so both bars keep their width.
    vec3 along = glm::normalize(vec3(1, 0, side)) * radius, across = glm::normalize(vec3(side, 0, -1)) * width * 0.5f;
    list_.marks.Strip(middle_ - along - across, middle_ - along + across, colour, middle_ + along - across,
                      middle_ + along + across, colour);
  }
}

void FloorShapes::Pearl(vec3 offset, float radius) const {
  Band(0, radius * 1.35f, 0.85f, 0.85f, INK, offset, PEARL_CORNERS);
  // Raised a little to lie above the dark disc.
  Band(0, radius, 1, 1, colour_, offset + vec3(0, 0.01f, 0), PEARL_CORNERS);
}
