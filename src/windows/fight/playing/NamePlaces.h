#pragma once
#include "engine/paint/painter.h"

// A name tag and where it hangs: on that side of its owner where it covers nobody's head, and else the least.
struct NamePlace {
  enum Side { Above, Below, Left, Right };
  Area body;          // its owner's, on the canvas
  vec2 size{0};       // of the tag
  float above = 0;    // how high its middle is over its owner, where nothing is in the way
  Side side = Above;  // where it hung before, and where it hangs now
  vec2 middle{0};     // what comes out
};

// `covered` is what the HUD takes of the screen.
void PlaceNames(std::vector<NamePlace>& names, vec2 screen, const std::vector<Area>& covered);

// A life bar over its fighter's head, which gives way to the heads of others and to their bars.
struct BarPlace {
  Area wish;
  Area head;         // its owner's, which nobody covers
  vec2 shift{0};     // how far it stood off its wish before, and stands off now
  float waited = 0;  // seconds for which there has been a better place
};
void PlaceBars(std::vector<BarPlace>& bars, const std::vector<Area>& covered, float seconds);
