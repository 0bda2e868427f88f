#pragma once
#include "engine/standard.h"

struct FighterData;

// As the player reads it: what heroes and enemies are called differs by language, what a player chose stays.
std::string ReadableName(const FighterData& fighter);

// Where there is no room for the family. Who is called "The Rock" isn't "The" for short.
std::string WithoutFamily(const std::string& name);
