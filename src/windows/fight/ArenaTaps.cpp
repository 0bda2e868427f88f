/*
 * Judges in each frame whether a press that began on the arena has just ended as a tap.
 */
#include "windows/fight/ArenaTaps.h"

#include "engine/input/drag.h"
#include "windows/fight/playing/ArenaPointer.h"

DESCRIBE(ArenaTaps) { type.Base<Component>(); }

void ArenaTaps::OnFrame() {
  Input& input = Input::Get();
  if (input.WasPressed(GetClock())) {
    pressedAt_ = input.Position();
    isOnArena_ = !ArenaPointer::IsOverInterface();
  }
  // A press that has wandered stays out until the next one begins, even if it comes back.
  if (IsDrag(pressedAt_, input.Position())) isOnArena_ = false;
  tapped_ = isOnArena_ && input.WasReleased(GetClock());
}
