/*
 * Lists cells by integer arithmetic for areas, rings and lines, and by angles for rays. Radiate
 * carries a set of arcs outwards ring by ring: Pass lays each arc over the cells of the ring and
 * collects hits and new arcs, then Merge puts these in order for the next ring. It ends when a
 * single dark arc is left.
 */
#include "rules/fight/hex/HexKit.h"

#include <limits>
#include <stdexcept>

#include "engine/base/numbers.h"

namespace Tavmoor::Hexagons {

std::vector<HexCoord> HexKit::WithinRange(HexCoord center, int radius, bool border) {
  return Cuboid::HexRange(center, radius).GetHexes(border);
}

std::vector<HexCoord> HexKit::WithinRect(HexCoord A, HexCoord B, bool border) {
  std::vector<HexCoord> cells;
  int xA = 2 * A.q + A.r, xB = 2 * B.q + B.r;  // centres in half cells
  int height = std::abs(A.r - B.r), dy = B.r < A.r ? -1 : 1;
  for (int row = 0; row <= height; ++row) {
    int y = A.r + row * dy, odd = y & 1;  // odd rows are shifted by half a cell
    // Column i of a row has its centre at 2 * i + odd, so the first is rounded up and the last
    // down. From (0,0) to (1,2) the span is 0 to 4: rows 0 and 2 get columns 0 to 2, row 1 gets 0
    // and 1. A narrow span can leave a row empty.
    int first = (std::min(xA, xB) - odd + 1) >> 1, last = (std::max(xA, xB) - odd) >> 1;
    int count = last - first + 1;
    // For a border, an inner row gives its two ends. A single cell keeps step 1, since count - 1
    // would be 0 and the loop would not end.
    int step = border && row != 0 && row != height && count > 2 ? count - 1 : 1;
    for (int i = 0; i < count; i += step) cells.push_back(HexCoord::AtOffset(xB < xA ? last - i : first + i, y));
  }
  return cells;
}

std::vector<HexCoord> HexKit::Ring(HexCoord center, int radius, int firstSide) {
  if (radius == 0) return {center};
  int R = std::abs(radius);
  std::vector<HexCoord> cells;
  // Six sides of R cells, each cell stored before the step, lead back to the start without storing
  // it twice.
  HexCoord current = center + HexCoord::AtPolar(R, R * firstSide);
  for (HexCoord direction : HexCoord::NeighborVectors(firstSide + 2))
    for (int i = 0; i < R; ++i) {
      cells.push_back(current);
      current = current + direction;
    }
  return cells;
}

std::vector<HexCoord> HexKit::Line(HexCoord from, HexCoord to, bool supercover) {
  std::vector<HexCoord> cells;
  HexCoord v = to - from;
  int L = v.AxialLength(), h = v.HalfSextant(), s = v.AxialSkew();
  if (L < 2) return cells;
  // d1 is the axis nearest to the target, d2 the next one on the target's side, d3 the one on the
  // other side. The way is L - s steps of d1 and s of d2: (3,1) is three times (1,0) and once
  // (0,1).
  HexCoord d1 = HexCoord::NeighborVector((h + 1) / 2);
  if (s == 0) {
    for (int i = 1; i < L; ++i) cells.push_back(from = from + d1);
    return cells;
  }
  int towards = h % 2 ? -1 : 1;
  HexCoord d2 = d1.SextantRotation(towards), d3 = d1.SextantRotation(-towards);
  // e measures the drift from the line, with 6 * L for one whole d2 step, so d2 is due beyond half
  // of that. For (3,1) the shift is 6 and the threshold 12: e goes 6, 12, 18, and the cells are
  // (1,0), (2,0), (2,1). The tie at 12 stays with d1; the supercover adds (1,1) there.
  int threshold = 3 * L, shift = 6 * s, subshift = 2 * s, subthreshold = 2 * L, e = 0;
  for (int step = 1; step < L; ++step) {
    if (supercover && -subthreshold >= e + subshift) cells.push_back(from + d3);
    e += shift;
    if (e > threshold) {
      cells.push_back(from = from + d2);
      e -= 2 * threshold;
    } else {
      if (supercover && e - subshift >= subthreshold) cells.push_back(from + d2);
      cells.push_back(from = from + d1);
    }
  }
  return cells;
}

namespace {
struct RadiantArc {
  float min, max;
  int intensity;
};

bool Near(float a, float b) {
  return std::abs(a - b) <
         std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// Joins arcs of equal intensity; where two overlap, the dimmer one keeps the disputed part.
std::vector<RadiantArc> Merge(const std::vector<RadiantArc>& found) {
  std::vector<RadiantArc> arcs;
  // Arcs must come in order of angle. The first one is stretched back to -PI and the last one on
  // to PI, so the result has no holes.
  float start = -PI, end = -PI;
  int current = std::numeric_limits<int>::max();
  for (auto [a, b, k] : found) {
    if (a > b || Near(a, b)) continue;
    k = std::max(k, 0);
    if (k == current) {
      start = std::min(a, start);
      end = std::max(b, end);
      continue;
    }
    // A brighter arc has to wait for the end of the current one, a dimmer one cuts it short: 0 to
    // 2 at 5, then 1 to 3 at 2, change over at 1. A gap goes to the dimmer as well.
    float cut = current < k ? std::max(a, end) : std::min(a, end);
    end = cut;
    if (cut > b || Near(cut, b)) continue;
    if (start < cut && !Near(start, cut)) arcs.push_back({start, cut, current});
    start = cut;
    current = k;
    end = b;
  }
  if (start < PI && !Near(start, PI)) arcs.push_back({start, PI, current});
  return arcs;
}

class Radiation {
 public:
  Radiation(HexCoord origin, const HexKit::Attenuation& attenuation) : origin(origin), attenuation(attenuation) {}

  std::vector<HexRayHit> Run(int intensity) {
    std::vector<RadiantArc> arcs{{-PI, PI, intensity}};
    for (ring = 1; !(arcs.size() == 1 && arcs[0].intensity == 0); ++ring) {
      next.clear();
      carryTransmit = carryIntensity = 0;
      for (const RadiantArc& arc : arcs) Pass(arc);
      arcs = Merge(next);
    }
    return std::move(hits);
  }

 private:
  HexRayHit HitAt(HexCoord local, int intensity) const {
    return {origin + local, (HexCoord() - local).PolarAngle(), intensity};
  }
  int Transmit(HexCoord local, int I) const {
    std::optional<int> a = attenuation(HitAt(local, I));
    // A negative result bars the cell from being hit: it is opaque or costs more than is left.
    // Zero still allows the hit, but nothing goes on behind it.
    return !a ? -1 : *a < 0 ? 0 : I - *a;
  }

  void Pass(const RadiantArc& arc) {
    auto [min, max, I] = arc;
    // Indices run from -PI upwards; 3 * ring would be the cell of -3 * ring again, so it gives no
    // second hit. In ring 1 a full arc hits -3 to 2.
    int ringMin = -3 * ring, ringMax = 3 * ring - 1;
    if (I == 0) {
      next.push_back({min, max, 0});
      // Keeps the next arc from hitting a cell on the border with this dark one.
      carryTransmit = -1;
      return;
    }
    int first = HexCoord::FindPolarIndex(ring, min);
    HexCoord cell = HexCoord::AtPolar(ring, first);
    float angle = cell.PolarAngle();
    if (first != ringMin && !Near(angle, min)) {
      // The cell before has its centre outside the arc but may reach into it, so it shades that
      // part without being hit.
      HexCoord p = cell.PolarNeighbor(false);
      float b = p.PolarBoundingAngle(true);
      if (b > min && !Near(b, min)) next.push_back({min, b, Transmit(p, I)});
    }
    int t = Transmit(cell, I);
    if (t >= 0 && first <= ringMax) {
      if (!Near(angle, min) || first <= ringMin) {
        // The cell at -3 * ring has the angle PI, not -PI, and would fail the test for lying
        // inside; the first arc takes it in any case.
        if (min == -PI || (min < angle && angle < max && !Near(angle, min) && !Near(angle, max)))
          hits.push_back(HitAt(cell, I));
      } else if (carryTransmit >= 0) {  // on the border with the arc before
        // A cell centred on a border needs both arcs to get through and takes the weaker
        // intensity. The arc before left it to this one.
        hits.push_back(HitAt(cell, std::min(carryIntensity, I)));
      }
    }
    next.push_back({min, first > ringMax ? std::min(max, PI) : std::min(max, cell.PolarBoundingAngle(true)), t});

    int last = HexCoord::FindPolarIndex(ring, max);
    for (int n = last - first; n > 1; --n) {
      cell = cell.PolarNeighbor(true);
      t = Transmit(cell, I);
      if (t >= 0) hits.push_back(HitAt(cell, I));
      next.push_back({cell.PolarBoundingAngle(false), cell.PolarBoundingAngle(true), t});
    }
    if (first < last) {
      cell = cell.PolarNeighbor(true);
      angle = cell.PolarAngle();
      t = Transmit(cell, I);
      if (t >= 0 && last <= ringMax && angle < max && !Near(angle, max)) hits.push_back(HitAt(cell, I));
      // The bound of the cell astride PI has wrapped to a negative angle, so the arc's own end is
      // used.
      next.push_back({std::max(min, cell.PolarBoundingAngle(false)),
                      last > ringMax ? max : std::min(max, cell.PolarBoundingAngle(true)), t});
    }
    if (last > ringMax) return;
    if (Near(angle, max)) {
      carryTransmit = t;
      carryIntensity = I;
    } else {
      HexCoord p = cell.PolarNeighbor(true);
      float b = p.PolarBoundingAngle(false);
      if (b < max && !Near(b, max)) next.push_back({b, max, Transmit(p, I)});
    }
  }

  HexCoord origin;
  const HexKit::Attenuation& attenuation;
  std::vector<HexRayHit> hits;
  std::vector<RadiantArc> next;
  int ring = 0, carryTransmit = 0, carryIntensity = 0;
};
}  // namespace

std::vector<HexRayHit> HexKit::Radiate(HexCoord origin, int intensity, const Attenuation& attenuation) {
  if (!attenuation) throw std::invalid_argument("Attenuation");
  // Merge takes arcs below zero as dark, so a start without intensity has nothing to report.
  if (intensity < 1) return {};
  return Radiation(origin, attenuation).Run(intensity);
}

}  // namespace Tavmoor::Hexagons
