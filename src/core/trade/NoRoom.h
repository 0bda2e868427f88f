#pragma once
#include "core/trade/Refusal.h"
#include "data/enums/ResourceTypes.h"
#include "data/resources/QevResourcesCollection.h"

// Whether builders could still make more room in buildings with that name key, now or later. The city's rules tell.
inline std::function<bool(const std::string& nameKey)> canStoresGrow;

// More of it than the player can hold; tells which of his stores would help, if any still can.
Refusal NoRoomFor(ResourceTypes type);
std::string StoreOf(ResourceTypes type);  // its name, with the time that builders still take to enlarge it
// Of which of it more is asked for than the player could ever save up; none when his stores are large enough.
std::optional<ResourceTypes> BeyondRoom(const std::vector<QevResourcesCollection>& costs);
