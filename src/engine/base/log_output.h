#pragma once

namespace Log {
// Players who start the game from a terminal read there what goes wrong; the rest is for whoever works on it.
void ShowOnlyFaults();
}  // namespace Log
