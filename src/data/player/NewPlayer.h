#pragma once
#include "engine/standard.h"

struct GameData;

// A game that nobody has played yet, with the resources and statues that it begins with. The city builds what it begins
// with itself.
std::shared_ptr<GameData> MakeNewGame();

// The same for a player who begins anew: what he has paid for by the day, his letters, and since when he plays stay.
std::shared_ptr<GameData> MakeNewGameInPlaceOf(const GameData& old);
