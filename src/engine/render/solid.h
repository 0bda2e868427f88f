#pragma once
#include "engine/base/random.h"

// One body of a model. Its triangles wind so that cross(b - a, c - a) points outwards; corners are shared by the faces
// that light should run over smoothly.
struct Solid {
  struct Corner {
    vec3 at{0}, normal{0, 1, 0};
    float tone = 0;  // lighter or darker than the body's colour
  };
  std::vector<Corner> corners;
  std::vector<uint32_t> triangles;

  uint32_t Add(vec3 at, vec3 normal, float tone = 0);
  void Triangle(uint32_t a, uint32_t b, uint32_t c);  // turned to the side of its normals; none without an area
  void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d);
  // Each triangle flat, and by up to that much lighter or darker.
  void Facet(float tones, Random& random);
  // Moves corners by up to that much; those at the same place together.
  void Roughen(float by, uint32_t seed);
};

// Origins: the middle of the underside, unless said otherwise. Edges are bevelled: faces keep their flat normals on
// inset corners, and strips join these corners, so that light rounds the edge.

struct BoxShape {
  vec3 size{1};
  vec2 top{1};   // scales the upper face
  vec2 lean{0};  // and shifts it
  float bevel = 0;
};
struct LatheShape {
  std::vector<vec2> profile;  // radius and height, upwards
  int sides = 12;
  float bevel = 0;
  float squash = 1;  // along z
  bool flatSides = false;
  bool open = false;  // without lids
};
struct BallShape {  // around its middle
  vec3 size{1};
  int sides = 10;
  vec2 cut{0, 1};  // of its height that is there
};
struct SlabShape {  // an outline in the x-y plane, in the middle of its thickness
  std::vector<vec2> outline;
  float thick = 0.1f;
  vec2 bevel{0};  // inwards and in depth; a wide one is a cutting edge
  float round = 0;
};
struct RoofShape {  // courses of tiles; the ridge runs along x
  vec2 size{4, 3};
  float height = 1.2f;
  float ridge = 1;  // its share of the length: 1 gables, 0 a pyramid
  int rows = 4;
  float tile = 0.45f;
  float lip = 0.07f;
};

Solid Make(const BoxShape& box);
Solid Make(const LatheShape& lathe);
Solid Make(const BallShape& ball);
Solid Make(const SlabShape& slab);
Solid Make(const RoofShape& roof, Random& random);
