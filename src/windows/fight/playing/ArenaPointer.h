#pragma once
#include "engine/input/input.h"
#include "rules/fight/AbstractFighter.h"

// The player's finger over the arena, as steering sees it: whom it means, which cell, and whether a control is in
// front.
namespace ArenaPointer {
bool IsOverInterface();
std::optional<vec3> Ground();  // also beside the grid
std::optional<vec3> Floor();   // inside the grid
// The body under the finger, or whoever stands on the cell there.
AbstractFighter* FighterUnder(bool isPlayer);
}  // namespace ArenaPointer
