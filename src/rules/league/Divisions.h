#pragma once
#include "engine/base/event.h"

// The player's own division. It follows his fame when the city looks after it.
namespace Divisions {
extern Event<int, int> OnDivisionChange;  // from, to
// The division before the check. A new one asks for a new defence, since its arenas are others.
int CheckDivisionChange();
}  // namespace Divisions
