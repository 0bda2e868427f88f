#pragma once
#include "engine/standard.h"

struct GameData;

// What a city does for its gladiators without a house for it: the first come from their statues by themselves, and
// wounds heal with time, if slower than in an infirmary.
namespace HomeLife {
// Fills the beds of an empty school from its statues. True when somebody came.
bool WelcomeNewcomers(GameData& game);
void HealWounds(const GameData& game, double seconds);
}  // namespace HomeLife
