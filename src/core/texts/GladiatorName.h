#pragma once
#include "engine/standard.h"

struct FighterData;

// As the player reads it: what heroes and enemies are called differs by language, what a player chose stays.
std::string ReadableName(const FighterData& fighter);
std::string ReadableHealth(float share);  // 99% as long as anything is missing
