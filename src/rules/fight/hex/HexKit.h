#pragma once
#include "rules/fight/hex/HexCoord.h"

namespace Tavmoor::Hexagons {

struct HexRayHit {
  HexCoord Location;
  float Angle = 0;  // from the cell back to the source, radians
  int Intensity = 0;
};

// Enumerations of cells: areas, rings, lines and rays.
class HexKit {
 public:
  static std::vector<HexCoord> WithinRange(HexCoord center, int radius, bool border);
  // Rows run from A towards B, and so do the cells of a row.
  static std::vector<HexCoord> WithinRect(HexCoord cornerA, HexCoord cornerB, bool border);
  // Counter-clockwise from the corner cell of that side.
  static std::vector<HexCoord> Ring(HexCoord center, int radius, int firstSide);
  // The cells strictly between two cells; the supercover adds those that the line only touches.
  static std::vector<HexCoord> Line(HexCoord from, HexCoord to, bool supercover);

  // Rays spread from a cell, ring by ring. Each cell takes what Attenuation says off the intensity that goes on behind
  // it; no value makes it opaque. Ends when nothing is left, so what is to be passed must cost at least 1.
  using Attenuation = std::function<std::optional<int>(const HexRayHit&)>;
  static std::vector<HexRayHit> Radiate(HexCoord origin, int intensity, const Attenuation& attenuation);
};

}  // namespace Tavmoor::Hexagons

using Tavmoor::Hexagons::HexKit;
