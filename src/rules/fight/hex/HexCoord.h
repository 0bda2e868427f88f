#pragma once
#include "engine/base/type.h"

// The arena is tiled with hexagons whose corners point up and down. The plane's x is the world's x, its y the world's
// z.
namespace Tavmoor::Hexagons {

// A cell by its axial coordinates. Directions count counter-clockwise from +x: (1,0) is 0, (0,1) is 1, and so on to 5.
struct HexCoord {
  int q = 0;
  int r = 0;
  DESCRIBED(HexCoord)

  constexpr HexCoord() = default;
  constexpr HexCoord(int q, int r) : q(q), r(r) {}
  constexpr HexCoord operator+(HexCoord o) const { return {q + o.q, r + o.r}; }
  constexpr HexCoord operator-(HexCoord o) const { return {q - o.q, r - o.r}; }
  constexpr bool operator==(const HexCoord&) const = default;
  constexpr auto operator<=>(const HexCoord&) const = default;  // for maps; has no meaning in the plane
  int GetHashCode() const { return int(unsigned(q & 0xFFFF) | unsigned(r) << 16); }
  std::string ToString() const;  // (3,-2)

  constexpr int Z() const { return -(q + r); }
  constexpr int O() const { return q + (r >> 1); }  // column in the layout that shifts odd rows by half a cell
  // Both change this coordinate and return it; the float is truncated towards zero.
  HexCoord Scale(int factor);
  HexCoord Scale(float factor);

  static HexCoord NeighborVector(int direction);
  HexCoord Neighbor(int direction) const { return *this + NeighborVector(direction); }
  static std::array<HexCoord, 6> NeighborVectors(int first = 0);
  std::array<HexCoord, 6> Neighbors(int first = 0) const;
  void Neighbors(std::span<HexCoord> into) const;
  HexCoord SextantRotation(int sextants) const;  // counter-clockwise about the origin

  int AxialLength() const { return std::max({std::abs(q), std::abs(r), std::abs(q + r)}); }
  static int Distance(HexCoord a, HexCoord b) { return (a - b).AxialLength(); }
  int AxialSkew() const;    // how far off the nearest of the six axes
  int HalfSextant() const;  // the 30-degree sector, 0 to 11

  static HexCoord AtPolar(int radius, int index);
  static int FindPolarIndex(int radius, float angle);
  float PolarAngle() const;
  HexCoord PolarNeighbor(bool CCW) const;
  static vec2 CornerVector(int index);
  vec2 Corner(int index) const { return Position() + CornerVector(index); }
  float PolarBoundingAngle(bool CCW) const;

  vec2 Position() const;  // the centre in the plane
  static vec2 VectorQRtoXY(vec2 QRvector);
  static vec2 VectorXYtoQR(vec2 XYvector);
  static HexCoord FromQRVector(vec2 QRvector);
  static HexCoord AtPosition(vec2 position) { return FromQRVector(VectorXYtoQR(position)); }
  static HexCoord AtPosition(vec3 position) { return AtPosition(vec2(position.x, position.z)); }
  static constexpr HexCoord AtOffset(int x, int y) { return {x - (y >> 1), y}; }
  bool IsWithinRectangle(HexCoord cornerA, HexCoord cornerB) const;

  static int AngleToHalfSextant(float angle);
  static float HalfSextantToAngle(int index);

  static constexpr float SEXTANT = 1.0471976f;
  static constexpr float SQRT3 = 1.7320508f;
  static constexpr float CELL_SCALE = 2.23f;
  static constexpr float INVERSE_CELL_SCALE = 1 / CELL_SCALE;
};

inline HexCoord HexCoord::NeighborVector(int direction) {
  constexpr HexCoord VECTORS[6] = {{1, 0}, {0, 1}, {-1, 1}, {-1, 0}, {0, -1}, {1, -1}};
  int d = direction % 6;
  return VECTORS[d < 0 ? d + 6 : d];
}

// All cells whose three cube coordinates (q, r and -(q + r)) lie within inclusive bounds.
class Cuboid {
 public:
  int xMin = 0, yMin = 0, zMin = 0, xMax = 0, yMax = 0, zMax = 0;
  static Cuboid HexRange(HexCoord origin, int radius);
  std::vector<HexCoord> GetHexes(bool border) const;  // column by column
};

}  // namespace Tavmoor::Hexagons

using Tavmoor::Hexagons::HexCoord;

template <>
struct std::hash<HexCoord> {
  size_t operator()(const HexCoord& c) const { return size_t(c.GetHashCode()) * 0x9E3779B97F4A7C15ull >> 16; }
};
