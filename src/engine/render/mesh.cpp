#include "engine/render/mesh.h"

uint32_t Vertex::Pack(vec3 normal) {
  uint32_t packed = 0;
  for (int axis = 0; axis < 3; ++axis)
    packed |= (uint32_t(int(std::round(glm::clamp(normal[axis], -1.0f, 1.0f) * 511))) & 1023) << axis * 10;
  return packed;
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
