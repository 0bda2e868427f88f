/*
 * Works on a finished mesh: packs its normals, finds the ways to its shell, divides its triangles
 * into squares and measures its bounds. Divide and WaysOut take corners and indices as they stand,
 * so they belong after the last change to them. BoundsOf rests on what Measure found and is out of
 * date once corners change.
 */
#include "engine/render/mesh.h"

// Each axis becomes a signed number of ten bits: -1 gives -511, kept as 513, which Unpack reads as
// 513 - 1024 and turns back into -1.
uint32_t Vertex::Pack(vec3 normal) {
  uint32_t packed = 0;
  for (int axis = 0; axis < 3; ++axis)
    packed |= (uint32_t(int(std::round(glm::clamp(normal[axis], -1.0f, 1.0f) * 511))) & 1023) << axis * 10;
  return packed;
}

vec3 Vertex::Unpack(uint32_t packed) {
  vec3 normal;
  for (int axis = 0; axis < 3; ++axis) {
    int bits = int(packed >> axis * 10 & 1023);
    normal[axis] = float(bits > 511 ? bits - 1024 : bits) / 511;
  }
  return normal;
}

std::vector<uint32_t> Mesh::WaysOut() const {
  constexpr float SAME_PLACE = 0.002f;
  // Sharper than the corner of a box, the shell comes nearer: blades would drown in it.
  constexpr float SHARP = 0.55f, AROUND_BLADES = 0.45f;
  struct Place {
    std::vector<uint32_t> sides;  // that meet here, by their normals
    uint32_t way = 0;
  };
  std::map<std::array<int, 4>, Place> places;
  std::vector<Place*> placeOf;
  for (const Vertex& v : vertices) {
    glm::ivec3 at = glm::round(v.at / SAME_PLACE);
    // Pointers to a map's values stay good while it grows. The node is part of the key, so that
    // parts which move apart get ways of their own.
    Place& place = *placeOf.emplace_back(&places[{at.x, at.y, at.z, v.node}]);
    if (std::ranges::find(place.sides, v.normal) == place.sides.end()) place.sides.push_back(v.normal);
  }
  for (auto& [at, place] : places) {
    vec3 sum(0);
    for (uint32_t side : place.sides) sum += Vertex::Unpack(side);
    if (glm::length(sum) < 0.1f) sum = Vertex::Unpack(place.sides.front());  // a sheet without thickness
    vec3 way = glm::normalize(sum);
    float thin = 1;
    for (uint32_t side : place.sides) thin = std::min(thin, glm::dot(way, Vertex::Unpack(side)));
    float blunt = std::clamp(thin / SHARP, 0.0f, 1.0f);
    // At the corner of a box thin is 0.577, so the way grows by 1.73 and ends half a unit outside
    // its three sides. The longest, 0.5 / 0.55, is still below 1 and passes Pack's clamp.
    float length = glm::mix(AROUND_BLADES, 1 / std::max(thin, SHARP), blunt * blunt * blunt);
    place.way = Vertex::Pack(way * 0.5f * length);
  }
  std::vector<uint32_t> ways;
  for (const Place* place : placeOf) ways.push_back(place->way);
  return ways;
}

int Mesh::FindNode(std::string_view name) const {
  for (size_t i = 0; i < nodes.size(); ++i)
    if (nodes[i].name == name) return int(i);
  return -1;
}

void Mesh::Divide(float square) {
  struct Triangles {
    std::vector<uint32_t> matte, shiny;
    Bounds bounds;
  };
  std::map<std::pair<int, int>, Triangles> squares;
  auto sort = [&](const std::vector<uint32_t>& from, std::vector<uint32_t> Triangles::*to) {
    for (size_t i = 0; i < from.size(); i += 3) {
      vec3 at = vertices[from[i]].at;
      // The first corner chooses the square. With squares of 10, floor puts -0.5 into -1 and 0.5
      // into 0, where a cast alone would join them. The bounds take in all three corners, as a
      // triangle may reach over the edge.
      Triangles& here = squares[{int(std::floor(at.x / square)), int(std::floor(at.z / square))}];
      (here.*to).insert((here.*to).end(), from.begin() + std::ptrdiff_t(i), from.begin() + std::ptrdiff_t(i + 3));
      for (size_t k = 0; k < 3; ++k) here.bounds.Add(vertices[from[i + k]].at);
    }
  };
  sort(matte, &Triangles::matte);
  sort(shiny, &Triangles::shiny);
  matte.clear(), shiny.clear(), parts.clear();
  for (auto& [place, here] : squares) {
    parts.push_back({matte.size(), here.matte.size(), shiny.size(), here.shiny.size(), here.bounds});
    matte.insert(matte.end(), here.matte.begin(), here.matte.end());
    shiny.insert(shiny.end(), here.shiny.begin(), here.shiny.end());
  }
}

void Mesh::Measure() {
  // It is whole now.
  vertices.shrink_to_fit();
  matte.shrink_to_fit();
  shiny.shrink_to_fit();
  bounds = Bounds();
  nodeBounds.clear();
  for (const Vertex& v : vertices) {
    // A node without corners that comes before a used one gets empty bounds here, which BoundsOf
    // passes over.
    if (v.node >= nodeBounds.size()) nodeBounds.resize(size_t(v.node) + 1);
    nodeBounds[v.node].Add(v.at);
  }
  for (const Bounds& b : nodeBounds) bounds.Add(b);
}

Bounds Mesh::BoundsOf(const mat4& place, const std::vector<mat4>& moved) const {
  if (moved.empty()) return bounds.Moved(place);
  Bounds all;
  for (size_t i = 0; i < nodeBounds.size() && i < moved.size(); ++i)
    if (!nodeBounds[i].IsEmpty()) all.Add(nodeBounds[i].Moved(place * moved[i]));
  return all;
}
