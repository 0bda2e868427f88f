#pragma once
#include "engine/standard.h"

// What lessons may ask of the game, in words: "built Infirmary", "not wounded".
namespace TutorialConditions {
bool Knows(std::string_view condition);
bool Holds(std::string_view condition);  // false for what nobody knows
bool AllHold(const std::vector<std::string>& conditions);
}  // namespace TutorialConditions
