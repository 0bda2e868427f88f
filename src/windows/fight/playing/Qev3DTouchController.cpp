/*
 * Turns holding the second mouse button into a pressure that climbs evenly to 1 within 0.2 seconds
 * and drops to 0 on release.
 */
#include "windows/fight/playing/Qev3DTouchController.h"

#include "engine/input/input.h"
#include "engine/world/world.h"

DESCRIBE(Qev3DTouchController) { type.Base<Component>(); }

bool Qev3DTouchController::IsSupported() { return Input::Get().HasMouse(); }

void Qev3DTouchController::OnFrame() {
  constexpr float SECONDS_TO_FULL = 0.2f;
  bool isHeld = Input::Get().IsHeld(GetClock(), Input::SecondButton);
  pressure = isHeld ? std::min(1.0f, pressure + World::Get().screen.step / SECONDS_TO_FULL) : 0;
}
