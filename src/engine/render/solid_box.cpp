/*
 * Makes a box, possibly tapered or leaning, from eight corners and a table of its six faces. Each
 * face first gets four corners of its own, moved inwards by the bevel and carrying its flat
 * normal. Their indices stay in a table by face and corner, through which strips then close the
 * edges and triangles the corners of the box. No winding is worked out here, as Solid turns each
 * triangle to its normals.
 */
#include "engine/render/solid.h"

namespace {
// Corner i has x, y and z on their upper side where bits 1, 2 and 4 are set.
constexpr int FACES[6][4] = {{0, 1, 3, 2}, {5, 4, 6, 7}, {1, 5, 7, 3}, {4, 0, 2, 6}, {2, 3, 7, 6}, {4, 5, 1, 0}};
constexpr int TOP = 4;

vec3 Direction(vec3 v) {
  float length = glm::length(v);
  return length > 1e-6f ? v / length : vec3(0);
}

std::array<vec3, 8> CornersOf(const BoxShape& box) {
  std::array<vec3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    vec2 side(i & 1 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    bool up = i & 2;
    vec2 at = side * vec2(box.size.x, box.size.z) * (up ? box.top : vec2(1)) + (up ? box.lean : vec2(0));
    corners[i] = {at.x, up ? box.size.y : 0, at.y};
  }
  return corners;
}

// Keeps the bevel within the smallest face; slivers have none.
float FittingBevel(const BoxShape& box) {
  // A top wider than the underside does not count, since the underside is then the smaller face. A
  // box of 1 by 1 by 1 with a bevel of 0.5 gets 0.35.
  float smallest =
      std::min({box.size.x * std::min(box.top.x, 1.0f), box.size.z * std::min(box.top.y, 1.0f), box.size.y});
  return smallest < 0.02f ? 0 : std::min(box.bevel, smallest * 0.35f);
}

bool Has(const int (&face)[4], int corner) { return std::find(face, face + 4, corner) != face + 4; }
}  // namespace

Solid Make(const BoxShape& box) {
  Solid solid;
  std::array<vec3, 8> corners = CornersOf(box);
  vec3 middle(0);
  for (vec3 c : corners) middle += c / 8.0f;
  float bevel = FittingBevel(box);

  uint32_t placed[6][8];  // of each face's corners
  for (int f = 0; f < 6; ++f) {
    vec3 q[4];
    for (int k = 0; k < 4; ++k) q[k] = corners[FACES[f][k]];
    // The diagonals still give a normal where one edge of the face has shrunk to a point, which
    // two neighbouring edges might not.
    vec3 normal = Direction(glm::cross(q[2] - q[0], q[3] - q[1]));
    if (normal == vec3(0)) normal = {0, f == TOP ? 1 : -1, 0};  // a top drawn to a line or a point
    if (glm::dot(normal, (q[0] + q[1] + q[2] + q[3]) / 4.0f - middle) < 0) normal = -normal;
    for (int k = 0; k < 4; ++k) {
      vec3 along = Direction(q[(k + 1) % 4] - q[k]), back = Direction(q[(k + 3) % 4] - q[k]);
      // Dividing by the sine puts the corner at the bevel's distance from both edges; at a right
      // angle it is 1. The floor of 0.3 keeps sharp corners from shooting across the face.
      float sine = std::max(0.3f, glm::length(glm::cross(along, back)));
      placed[f][FACES[f][k]] = solid.Add(q[k] + (along + back) * (bevel / sine), normal);
    }
    solid.Quad(placed[f][FACES[f][0]], placed[f][FACES[f][1]], placed[f][FACES[f][2]], placed[f][FACES[f][3]]);
  }
  // Without a bevel the faces already meet, and strips would have no area.
  if (bevel <= 0) return solid;

  for (int f = 0; f < 6; ++f)  // a strip for each edge that two faces share
    for (int k = 0; k < 4; ++k) {
      int a = FACES[f][k], b = FACES[f][(k + 1) % 4];
      // Looking only at later faces makes each edge once: corners 2 and 3 join faces 0 and 4 when
      // f is 0.
      for (int g = f + 1; g < 6; ++g)
        if (Has(FACES[g], a) && Has(FACES[g], b)) solid.Quad(placed[f][a], placed[f][b], placed[g][b], placed[g][a]);
    }
  for (int corner = 0; corner < 8; ++corner) {
    // Each corner belongs to three faces, as corner 0 does to 0, 3 and 5, so there are three
    // indices to join.
    std::vector<uint32_t> meeting;
    for (int f = 0; f < 6; ++f)
      if (Has(FACES[f], corner)) meeting.push_back(placed[f][corner]);
    solid.Triangle(meeting[0], meeting[1], meeting[2]);
  }
  return solid;
}
