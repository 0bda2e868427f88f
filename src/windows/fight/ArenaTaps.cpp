#include "windows/fight/ArenaTaps.h"

#include "engine/input/pointer.h"
#include "engine/ui/ui.h"
#include "windows/fight/playing/ArenaPointer.h"

DESCRIBE(ArenaTaps) { type.Base<Component>(); }

void ArenaTaps::OnFrame() {
  Input& input = Input::Get();
  if (input.WasPressed(GetClock())) {
    pressedAt_ = input.Position();
    isOnArena_ = !ArenaPointer::IsOverInterface();
  }
  float wandered = glm::distance(pressedAt_, input.Position()) / Ui::Get().Screen().scale;
  if (wandered > Pointers::Get().dragStart) isOnArena_ = false;
  tapped_ = isOnArena_ && input.WasReleased(GetClock());
}
