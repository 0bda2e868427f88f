#pragma once
#include "engine/standard.h"

struct GameData;

// The first gladiators of an empty school come out of its statues by themselves, as long as there are beds. True when
// somebody came.
bool WelcomeNewcomers(GameData& game);
