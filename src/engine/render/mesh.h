#pragma once
#include "engine/render/space.h"

// What models become: corners and triangles as the graphics card takes them.
struct Vertex {
  static constexpr int SWAYS = 128;
  vec3 at{0};
  uint32_t normal = 0;              // ten bits a direction
  std::array<uint8_t, 4> colour{};  // and how much it mirrors
  uint8_t glow = 0;
  uint8_t node = 0;    // the part of the model that carries it
  uint8_t bare = 0;    // 1: nothing lies on it, such as snow
  uint8_t lively = 0;  // 0: it stands still; below SWAYS: it hops for joy, in its own time; above: how far it sways
  static uint32_t Pack(vec3 normal);
  static vec3 Unpack(uint32_t packed);
};

// A part of a model with a name, which can be moved, turned and hidden.
struct MeshNode {
  std::string name;
  int parent = 0;
  mat4 place{1};  // of its origin, in the model
  vec3 spin{0};   // that it always turns by, in degrees a second
};

// Triangles that lie close together, so that what is out of sight is left out.
struct MeshPart {
  size_t matteFrom = 0, matteCount = 0, shinyFrom = 0, shinyCount = 0;  // among the mesh's indices
  Bounds bounds;
};

// A soft light in the air around a fire or a lamp.
struct MeshGlow {
  vec3 at{0};
  float radius = 1;
  vec4 colour{1};
  int node = 0;
};

// Where an effect goes on all the time: smoke over a chimney.
struct MeshEffect {
  std::string name;
  mat4 place{1};
  int node = 0;
};

struct Mesh {
  static constexpr int MOST_NODES = 16;

  std::vector<Vertex> vertices;
  std::vector<uint32_t> matte, shiny;  // triangles
  std::vector<MeshNode> nodes;         // the first is the model itself
  std::vector<MeshGlow> glows;
  std::vector<MeshEffect> effects;
  bool isLively = false;  // some of it hops or sways
  Bounds bounds;
  std::vector<Bounds> nodeBounds;  // of each node or bone
  std::vector<MeshPart> parts;     // none: it is drawn whole

  void Measure();  // finds the bounds
  // The space it takes up with its nodes moved, or as one where there are none.
  Bounds BoundsOf(const mat4& place, const std::vector<mat4>& moved) const;
  // Sorts the triangles into squares of that size, each a part.
  void Divide(float square);
  // For each corner the way to a shell half a unit outside all sides, packed. Corners at one place go one way, so that
  // the shell is whole where sides meet in a sharp edge.
  std::vector<uint32_t> WaysOut() const;
  int Triangles() const { return int(matte.size() + shiny.size()) / 3; }
  bool IsEmpty() const { return vertices.empty(); }
  int FindNode(std::string_view name) const;  // -1: none
};
