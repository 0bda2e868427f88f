#pragma once
#include "engine/standard.h"

struct GameData;

// Opens the statues that wait at home, as long as there are beds, and takes their gladiators in. True when somebody
// came.
bool WelcomeNewcomers(GameData& game);
