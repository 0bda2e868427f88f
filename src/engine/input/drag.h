#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/ui.h"

// For those who poll: whether a press that came from there, in pixels, has wandered farther than a tap does.
inline bool IsDrag(vec2 from, vec2 to) {
  return glm::distance(from, to) / Ui::Get().Screen().scale > Pointers::Get().dragStart;
}
