/*
 * Makes a plate from an outline: two flat faces, a bevel round each, and a rim between them. The
 * outline is first turned counterclockwise, since the edges' outward normals and the search for
 * triangles both rely on it, and then rounded if asked. Each outline point has one inner point
 * with the same index, so triangles found on the outline also fill the smaller faces. The same
 * loop builds both sides, each with its half of the rim.
 */
#include "engine/render/solid.h"

namespace {
constexpr float SMOOTH_OUTLINE = 0.76f;  // cosine up to which light runs round a corner of the outline

float Cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }

void TurnCounterclockwise(std::vector<vec2>& outline) {
  // Twice the area, with a sign: negative if the points run clockwise.
  float area = 0;
  for (size_t k = 0; k < outline.size(); ++k) area += Cross(outline[k], outline[(k + 1) % outline.size()]);
  if (area < 0) std::reverse(outline.begin(), outline.end());
}

std::vector<vec2> Rounded(const std::vector<vec2>& outline, float by) {
  std::vector<vec2> round;
  size_t n = outline.size();
  for (size_t k = 0; k < n; ++k) {
    vec2 before = outline[(k + n - 1) % n], corner = outline[k], after = outline[(k + 1) % n];
    float back = glm::distance(before, corner), on = glm::distance(after, corner);
    // Two cuts on one edge never meet: rounding a unit square by 0.5 cuts 0.45 and leaves 0.1 of
    // each edge. Neighbouring points must differ, as their distance divides below.
    float cut = std::min(by, 0.45f * std::min(back, on));
    vec2 start = corner + (before - corner) / back * cut, end = corner + (after - corner) / on * cut;
    // A quadratic curve pulled towards the old corner. Each corner becomes four points, so a
    // square ends up with 16.
    for (float u : {0.0f, 1 / 3.0f, 2 / 3.0f, 1.0f})
      round.push_back((1 - u) * (1 - u) * start + 2 * u * (1 - u) * corner + u * u * end);
  }
  return round;
}

// Triangles that fill the outline: the corner that cuts off nothing but itself goes first.
std::vector<glm::ivec3> TrianglesOf(const std::vector<vec2>& outline) {
  std::vector<glm::ivec3> triangles;
  std::vector<int> left(outline.size());
  for (size_t k = 0; k < left.size(); ++k) left[k] = int(k);
  auto isEar = [&](int a, int b, int c) {
    vec2 p = outline[a], q = outline[b], r = outline[c];
    // In a counterclockwise outline only a left turn can be cut off; hollow and straight corners
    // have to wait.
    if (Cross(q - p, r - q) <= 1e-9f) return false;
    // Points on the border count as inside, so a cut never runs through another corner.
    return std::none_of(left.begin(), left.end(), [&](int other) {
      vec2 x = outline[other];
      return other != a && other != b && other != c && Cross(q - p, x - p) >= 0 && Cross(r - q, x - q) >= 0 &&
             Cross(p - r, x - r) >= 0;
    });
  };
  // Counts corners tried since the last cut. A full round without an ear ends the search, so an
  // outline that crosses itself cannot hang it; the triangles found so far are returned. A simple
  // one of n points gives n - 2.
  for (size_t k = 0, tried = 0; left.size() > 2 && tried <= left.size(); ++tried) {
    size_t n = left.size();
    int a = left[(k + n - 1) % n], b = left[k % n], c = left[(k + 1) % n];
    if (!isEar(a, b, c)) {
      k = (k + 1) % n;
      continue;
    }
    triangles.push_back({a, b, c});
    left.erase(left.begin() + std::ptrdiff_t(k % n));
    // The next corner has moved into the place of the removed one; after the last it goes back to
    // the first.
    k %= left.size();
    tried = 0;
  }
  return triangles;
}
}  // namespace

Solid Make(const SlabShape& slab) {
  Solid solid;
  std::vector<vec2> outline = slab.outline;
  TurnCounterclockwise(outline);
  if (slab.round > 0) outline = Rounded(outline, slab.round);
  size_t n = outline.size();

  std::vector<vec2> out(n), inner(n);  // each edge's way out; the corners moved in by the bevel
  for (size_t k = 0; k < n; ++k) {
    vec2 along = glm::normalize(outline[(k + 1) % n] - outline[k]);
    out[k] = {along.y, -along.x};
  }
  for (size_t k = 0; k < n; ++k) {
    vec2 both = out[(k + n - 1) % n] + out[k];
    float square = glm::dot(both, both);
    // This moves both edges in by exactly the bevel: at a right angle the square is 2, and a bevel
    // of 0.1 shifts the corner by 0.1 along each normal. In very sharp points the division would
    // throw it far, so there the plain sum is used.
    inner[k] = outline[k] - both * (square > 0.15f ? 2 * slab.bevel.x / square : slab.bevel.x);
  }
  std::vector<glm::ivec3> face = TrianglesOf(outline);
  auto rimNormal = [&](size_t edge, size_t neighbour) {
    bool smooth = glm::dot(out[edge], out[neighbour]) > SMOOTH_OUTLINE;
    return vec3(glm::normalize(smooth ? out[edge] + out[neighbour] : out[edge]), 0);
  };

  // A bevel at least half as deep as the plate leaves no rim, and both sides meet in one edge: 0.1
  // thick with a depth of 0.05 gives 0.
  float half = slab.thick / 2, rim = std::max(0.0f, half - slab.bevel.y);
  for (float side : {-1.0f, 1.0f}) {
    uint32_t first = uint32_t(solid.corners.size());
    for (vec2 p : inner) solid.Add({p, side * half}, {0, 0, side});
    for (glm::ivec3 t : face) solid.Triangle(first + uint32_t(t.x), first + uint32_t(t.y), first + uint32_t(t.z));
    for (size_t k = 0; k < n; ++k) {  // the bevel and this side's half of the rim
      size_t next = (k + 1) % n;
      vec3 start = rimNormal(k, (k + n - 1) % n), end = rimNormal(k, next);
      // These corners belong to this edge alone, so a sharp corner keeps two normals. The inner
      // ones are shared with the face, and light rounds the bevel between them.
      uint32_t a = solid.Add({outline[k], side * rim}, start), b = solid.Add({outline[next], side * rim}, end);
      solid.Quad(a, b, first + uint32_t(next), first + uint32_t(k));
      if (rim > 0) solid.Quad(a, b, solid.Add({outline[next], 0}, end), solid.Add({outline[k], 0}, start));
    }
  }
  return solid;
}
