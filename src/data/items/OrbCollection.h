#pragma once
#include "data/enums/OrbColor.h"
#include "data/enums/OrbSize.h"

// A stack of orbs of one colour and size.
struct OrbCollection {
  OrbColor orbColor = OrbColor::NONE;
  OrbSize orbSize = OrbSize::NONE;
  int quantity = 0;

  // What they count for where orbs are asked for and given.
  int Weight() const { return orbSize == OrbSize::NONE ? 0 : quantity * (2 * int(orbSize) + 1); }
  // Under which saved games count them: "BLUE_MEDIUM".
  std::string GetKey() const { return EnumName(orbColor) + "_" + EnumName(orbSize); }
  bool operator==(const OrbCollection&) const = default;
  DESCRIBED(OrbCollection)
};
