#pragma once
#include "engine/standard.h"

struct GameData;

// Whoever has no lessons gets his first gladiator without them. True when somebody came.
bool WelcomeNewcomers(GameData& game);
