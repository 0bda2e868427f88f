/*
 * Collects the corners and triangles of a body, then reworks them as a whole. Triangle winds each
 * face by its corners' normals, so callers may pass corners in either order but must give normals
 * that point outwards. Facet gives each triangle its own corners, while Roughen moves the corners
 * in place and leaves the normals as they were.
 */
#include "engine/render/solid.h"

#include "engine/render/noise.h"

uint32_t Solid::Add(vec3 at, vec3 normal, float tone) {
  corners.push_back({at, normal, tone});
  return uint32_t(corners.size() - 1);
}

void Solid::Triangle(uint32_t a, uint32_t b, uint32_t c) {
  vec3 across = glm::cross(corners[b].at - corners[a].at, corners[c].at - corners[a].at);
  // This is four times the squared area, so faces drawn to a line or a point end here and callers
  // need not look for them.
  if (glm::dot(across, across) < 1e-13f) return;
  if (glm::dot(across, corners[a].normal + corners[b].normal + corners[c].normal) < 0) std::swap(b, c);
  triangles.insert(triangles.end(), {a, b, c});
}

void Solid::Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  Triangle(a, b, c);
  Triangle(a, c, d);
}

void Solid::Facet(float tones, Random& random) {
  Solid flat;
  for (size_t i = 0; i < triangles.size(); i += 3) {
    const Corner &a = corners[triangles[i]], &b = corners[triangles[i + 1]], &c = corners[triangles[i + 2]];
    vec3 across = glm::cross(b.at - a.at, c.at - a.at);
    float length = glm::length(across);
    if (length < 1e-9f) continue;
    float tone = a.tone + random.Range(-tones, tones);
    for (const Corner* corner : {&a, &b, &c}) flat.triangles.push_back(flat.Add(corner->at, across / length, tone));
  }
  *this = std::move(flat);
}

void Solid::Roughen(float by, uint32_t seed) {
  for (Corner& c : corners) {
    // Cells are 1/211 wide; corners of different faces that round to one cell get one key, so no
    // gap opens between them.
    glm::ivec3 cell = glm::round(c.at * 211.0f);
    uint32_t key = uint32_t(cell.x) * 73856093u ^ uint32_t(cell.y) * 19349663u ^ uint32_t(cell.z) * 83492791u ^ seed;
    for (int axis = 0; axis < 3; ++axis) {
      key = Scramble(key + 0x9e3779b9u);
      // The upper 24 bits give 0 to just under 2: a key of 0 moves by -by, the middle one by
      // nothing.
      c.at[axis] += (float(key >> 8) / 8388608.0f - 1) * by;
    }
  }
}
