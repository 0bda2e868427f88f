#pragma once
#include "core/trade/Refusal.h"

// Why the player can't use a building that he needs, by the key of its name: builders are at work on it, for so long
// yet. While none are, what else he would be told. Its first value is then the building.
Refusal StillBuilt(const std::string& nameKey, Refusal otherwise);
