#pragma once
#include "engine/base/random.h"
#include "engine/base/type.h"

struct GameData;

// Gives every field of a described value something other than its default, with that many entries in its
// lists and maps, and two in whatever those hold.
void FillEverything(const Type& type, void* value, Random& random, int entries = 2);

// Someone who has played for ten months: 60 gladiators, 400 items, and something in every other field.
std::shared_ptr<GameData> MakeOldPlayer(uint32_t seed = 1);
