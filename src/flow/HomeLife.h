#pragma once
#include "engine/standard.h"

struct GameData;

// What a city does for its gladiators without a house for it: as long as there is no other way, statues open by
// themselves and wounds heal with time.
namespace HomeLife {
// Takes in those who wait in statues, as long as there are beds. True when somebody came.
bool WelcomeNewcomers(GameData& game);
void HealWounds(const GameData& game, double seconds);
}  // namespace HomeLife
