/*
 * Does the arithmetic of cells: neighbours, rotation, cells of a ring by index, rounding of plane
 * points and listing of ranges. Questions of direction are turned into the first sextant by
 * InSextant, answered there and carried back by adding the sextant's number. Cells and plane
 * points are converted by two pairs of basis vectors, which have to stay inverse to each other.
 */
#include "rules/fight/hex/HexCoord.h"

#include "engine/base/numbers.h"

namespace Tavmoor::Hexagons {

DESCRIBE(HexCoord) { FIELDS(q, r); }

namespace {
// Corner i points to 30 + 60 * i degrees, so direction i + 1 passes between corners i and i + 1.
const vec2 corners[6] = {{0.8660254f, 0.5f},   {0, 1},  {-0.8660254f, 0.5f},
                         {-0.8660254f, -0.5f}, {0, -1}, {0.8660254f, -0.5f}};
const vec2 Q_XY(HexCoord::SQRT3* HexCoord::CELL_SCALE, 0);
const vec2 R_XY(HexCoord::SQRT3 * 0.5f * HexCoord::CELL_SCALE, 1.5f * HexCoord::CELL_SCALE);
const vec2 X_QR(HexCoord::SQRT3 / 3 * HexCoord::INVERSE_CELL_SCALE, 0);
const vec2 Y_QR(-1.0f / 3 * HexCoord::INVERSE_CELL_SCALE, 2.0f / 3 * HexCoord::INVERSE_CELL_SCALE);

int Cycle(int index, int length) {
  // The remainder takes the sign of the index: -1 % 6 is -1, which becomes 5.
  int n = index % length;
  return n < 0 ? n + length : n;
}

// Which sixth of the plane a cell lies in, and where it would lie in the first one; each begins with its axis. The
// origin lies in none.
struct InSextant {
  int sextant;
  HexCoord turned;
  explicit InSextant(HexCoord c) {
    // (-1,3) has q + r > 0 but no positive q, so its sextant is 1 and it turns back to (2,1). A
    // turned cell has q > 0 and r >= 0, on which the callers' comparisons rely; they handle the
    // origin beforehand.
    if (c.r > 0 || (c.r == 0 && c.q > 0))
      sextant = c.q > 0 ? 0 : c.q + c.r > 0 ? 1 : 2;
    else
      sextant = c.q < 0 ? 3 : c.q + c.r < 0 ? 4 : 5;
    turned = c.SextantRotation(-sextant);
  }
};
}  // namespace

std::string HexCoord::ToString() const { return "(" + std::to_string(q) + "," + std::to_string(r) + ")"; }

HexCoord HexCoord::Scale(int factor) { return *this = {q * factor, r * factor}; }
HexCoord HexCoord::Scale(float factor) { return *this = {int(q * factor), int(r * factor)}; }

std::array<HexCoord, 6> HexCoord::NeighborVectors(int first) { return HexCoord().Neighbors(first); }

std::array<HexCoord, 6> HexCoord::Neighbors(int first) const {
  std::array<HexCoord, 6> all;
  for (int i = 0; i < 6; ++i) all[i] = Neighbor(first + i);
  return all;
}

void HexCoord::Neighbors(std::span<HexCoord> into) const {
  for (size_t i = 0; i < std::min<size_t>(6, into.size()); ++i) into[i] = Neighbor(int(i));
}

HexCoord HexCoord::SextantRotation(int sextants) const {
  // One step maps (q,r) to (-r,q+r), all in integers, so turning back restores the cell exactly.
  switch (Cycle(sextants, 6)) {
    case 1:
      return {-r, q + r};
    case 2:
      return {-(q + r), q};
    case 3:
      return {-q, -r};
    case 4:
      return {r, -(q + r)};
    case 5:
      return {q + r, -q};
    default:
      return *this;
  }
}

int HexCoord::AxialSkew() const {
  // Of the three cube coordinates the smallest in size is the step off the axis.
  return std::min({std::abs(q), std::abs(r), std::abs(q + r)});
}

int HexCoord::HalfSextant() const {
  if (*this == HexCoord()) return 1;
  auto [sextant, turned] = InSextant(*this);
  // The diagonal belongs to the second half: (2,1) gives 0, (1,1) gives 1.
  return 2 * sextant + (turned.q <= turned.r);
}

HexCoord HexCoord::AtPolar(int radius, int index) {
  int R = std::abs(radius);
  if (R == 0) return {};
  // For radius 2 and index 3, k is 1 and (1,1) turns by one sextant to (-1,2). Index -1 wraps to
  // 11.
  int n = Cycle(index, 6 * R), k = n % R;
  return HexCoord(R - k, k).SextantRotation(n / R);
}

// A full turn has 6 * radius cells, so radius 2 and a right angle give 3. Both -PI and PI lead to
// the same cell, as -3 * radius and 3 * radius.
int HexCoord::FindPolarIndex(int radius, float angle) { return int(std::nearbyint(radius * angle * 3 / PI)); }

float HexCoord::PolarAngle() const {
  vec2 p = Position();
  return float(std::atan2(double(p.y), double(p.x)));
}

HexCoord HexCoord::PolarNeighbor(bool CCW) const {
  if (*this == HexCoord()) return *this;
  auto [sextant, turned] = InSextant(*this);
  bool isOnAxis = turned.r == 0;  // where the ring turns
  // Counter-clockwise a side runs in direction sextant + 2, and back in the opposite one, + 5.
  // From an axis cell the way back follows the side before: (2,0) goes to (2,-1).
  return Neighbor(sextant + (CCW ? 2 : isOnAxis ? 4 : 5));
}

vec2 HexCoord::CornerVector(int index) { return corners[Cycle(index, 6)]; }

float HexCoord::PolarBoundingAngle(bool CCW) const {
  int corner = 0;
  if (*this != HexCoord()) {
    auto [sextant, turned] = InSextant(*this);
    // On the diagonal one side of the hexagon is parallel to the line of sight, and its nearer
    // corner spans the wider angle; hence <= here and < there.
    corner = sextant + (CCW ? 1 + (turned.q <= turned.r) : 4 + (turned.q < turned.r));
  }
  vec2 c = Corner(corner);
  return float(std::atan2(double(c.y), double(c.x)));
}

vec2 HexCoord::Position() const { return float(q) * Q_XY + float(r) * R_XY; }
vec2 HexCoord::VectorQRtoXY(vec2 v) { return v.x * Q_XY + v.y * R_XY; }
vec2 HexCoord::VectorXYtoQR(vec2 v) { return v.x * X_QR + v.y * Y_QR; }

HexCoord HexCoord::FromQRVector(vec2 v) {
  float qf = v.x, rf = v.y, zf = -qf - rf;
  int rq = int(std::nearbyint(double(qf))), rr = int(std::nearbyint(double(rf))), rz = int(std::nearbyint(double(zf)));
  if (rq + rr + rz != 0) {
    float dq = std::abs(rq - qf), dr = std::abs(rr - rf), dz = std::abs(rz - zf);
    // The three must sum to zero, so the one rounded farthest is derived from the others:
    // (0.4,0.4) rounds to 0, 0 and -1, and q becomes 1. If the third is the worst, q and r stand.
    if (dq >= dr && dq >= dz)
      rq = -(rr + rz);
    else if (dr >= dz)
      rr = -(rq + rz);
  }
  return {rq, rr};
}

bool HexCoord::IsWithinRectangle(HexCoord a, HexCoord b) const {
  int x = 2 * q + r, xA = 2 * a.q + a.r, xB = 2 * b.q + b.r;  // in half cells
  return r >= std::min(a.r, b.r) && r <= std::max(a.r, b.r) && x >= std::min(xA, xB) && x <= std::max(xA, xB);
}

int HexCoord::AngleToHalfSextant(float angle) { return int(std::nearbyint(2 * angle / SEXTANT)); }
float HexCoord::HalfSextantToAngle(int index) { return SEXTANT * index * 0.5f; }

Cuboid Cuboid::HexRange(HexCoord o, int radius) {
  int R = std::abs(radius);
  return {o.q - R, o.r - R, o.Z() - R, o.q + R, o.r + R, o.Z() + R};
}

std::vector<HexCoord> Cuboid::GetHexes(bool border) const {
  std::vector<HexCoord> cells;
  for (int q = xMin; q <= xMax; ++q) {
    // The bounds of the third coordinate limit r too: for radius 1 about the origin, column -1
    // runs from 0 to 1.
    int first = std::max(yMin, -q - zMax), last = std::min(yMax, -q - zMin);
    // An inner column of a border gives its two ends; the 1 keeps the loop moving when they
    // coincide.
    int step = border && q != xMin && q != xMax ? std::max(1, last - first) : 1;
    for (int r = first; r <= last; r += step) cells.push_back({q, r});
  }
  return cells;
}

}  // namespace Tavmoor::Hexagons
