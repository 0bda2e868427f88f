#include "rules/fight/hex/HexCoord.h"

#include "engine/base/numbers.h"

namespace Tavmoor::Hexagons {

DESCRIBE(HexCoord) { FIELDS(q, r); }

namespace {
const vec2 corners[6] = {{0.8660254f, 0.5f},   {0, 1},  {-0.8660254f, 0.5f},
                         {-0.8660254f, -0.5f}, {0, -1}, {0.8660254f, -0.5f}};
const vec2 Q_XY(HexCoord::SQRT3* HexCoord::CELL_SCALE, 0);
const vec2 R_XY(HexCoord::SQRT3 * 0.5f * HexCoord::CELL_SCALE, 1.5f * HexCoord::CELL_SCALE);
const vec2 X_QR(HexCoord::SQRT3 / 3 * HexCoord::INVERSE_CELL_SCALE, 0);
const vec2 Y_QR(-1.0f / 3 * HexCoord::INVERSE_CELL_SCALE, 2.0f / 3 * HexCoord::INVERSE_CELL_SCALE);

int Cycle(int index, int length) {
  int n = index % length;
  return n < 0 ? n + length : n;
}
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
  if (q == 0 && r == 0) return 1;
  if (q >= 1 && r >= 0) return q <= r ? 1 : 0;
  if (q <= 0 && r >= 1 && r > -q) return r <= -2 * q ? 3 : 2;
  if (q < 0 && r >= 1) return q <= -2 * r ? 5 : 4;
  if (q < 0 && r <= 0) return q >= r ? 7 : 6;
  if (q < -r) return r >= -2 * q ? 9 : 8;
  return q >= -2 * r ? 11 : 10;
}

HexCoord HexCoord::AtPolar(int radius, int index) {
  int R = std::abs(radius);
  if (R == 0) return {};
  int n = Cycle(index, 6 * R), k = n % R;
  switch (n / R) {
    case 0:
      return {R - k, k};
    case 1:
      return {-k, R};
    case 2:
      return {-R, R - k};
    case 3:
      return {k - R, -k};
    case 4:
      return {k, -R};
    default:
      return {R, k - R};
  }
}

int HexCoord::FindPolarIndex(int radius, float angle) { return int(std::nearbyint(radius * angle * 3 / PI)); }

float HexCoord::PolarAngle() const {
  vec2 p = Position();
  return float(std::atan2(double(p.y), double(p.x)));
}

HexCoord HexCoord::PolarNeighbor(bool CCW) const {
  auto step = [&](int ccw, int clockwise) { return Neighbor(CCW ? ccw : clockwise); };
  if (q == 0 && r == 0) return *this;
  if (q >= 1 && r == 0) return step(2, 4);
  if (q >= 1 && r > 0) return step(2, 5);
  if (q == 0 && r >= 1) return step(3, 5);
  if (q < 0 && r > 0) return r > -q ? step(3, 0) : r == -q ? step(4, 0) : step(4, 1);
  if (q < 0 && r == 0) return step(5, 1);
  if (q < 0) return step(5, 2);
  if (q == 0) return step(0, 2);
  return q < -r ? step(0, 3) : q == -r ? step(1, 3) : step(1, 4);
}

vec2 HexCoord::CornerVector(int index) { return corners[Cycle(index, 6)]; }

float HexCoord::PolarBoundingAngle(bool CCW) const {
  int b;
  if (q == 0 && r == 0) {
    b = 0;
  } else if (q >= 1 && r >= 0) {
    b = CCW ? (q <= r ? 2 : 1) : (q < r ? 5 : 4);
  } else if (q <= 0 && r >= 1 && r > -q) {
    b = CCW ? (r <= -2 * q ? 3 : 2) : (r < -2 * q ? 0 : 5);
  } else if (q < 0 && r >= 1) {
    b = CCW ? (q <= -2 * r ? 4 : 3) : (q < -2 * r ? 1 : 0);
  } else if (q < 0 && r <= 0) {
    b = CCW ? (q >= r ? 5 : 4) : (q > r ? 2 : 1);
  } else if (q >= -r) {
    b = CCW ? (q >= -2 * r ? 1 : 0) : (q > -2 * r ? 4 : 3);
  } else {
    b = CCW ? (r < -2 * q ? 5 : 0) : (r > -2 * q ? 3 : 2);
  }
  vec2 c = Corner(b);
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
    int first = std::max(yMin, -q - zMax), last = std::min(yMax, -q - zMin);
    int step = border && q != xMin && q != xMax ? std::max(1, last - first) : 1;
    for (int r = first; r <= last; r += step) cells.push_back({q, r});
  }
  return cells;
}

}  // namespace Tavmoor::Hexagons
