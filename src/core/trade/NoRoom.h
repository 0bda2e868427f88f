#pragma once
#include "core/trade/Refusal.h"
#include "data/enums/ResourceTypes.h"
#include "data/resources/QevResourcesCollection.h"

// More of it than the player can hold.
Refusal NoRoomFor(ResourceTypes type);
// Of which of it more is asked for than the player could ever save up; none when his stores are large enough.
std::optional<ResourceTypes> BeyondRoom(const std::vector<QevResourcesCollection>& costs);
