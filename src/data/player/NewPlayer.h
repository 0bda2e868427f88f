#pragma once
#include "engine/standard.h"

struct GameData;

// A game that nobody has played yet, with the resources and statues that it begins with. The city builds what it begins
// with itself.
std::shared_ptr<GameData> MakeNewGame();
