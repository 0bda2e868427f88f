#pragma once
#include "core/trade/Refusal.h"
#include "data/enums/ResourceTypes.h"

// More of it than the player can hold; tells which of his stores would help.
Refusal NoRoomFor(ResourceTypes type);
