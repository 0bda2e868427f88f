#pragma once
#include "engine/files/database.h"

namespace ClanChests {
// Whom the server plays has his points computed while he is in the clan. Before he leaves they are written down, so
// that its chests keep them.
void KeepPointsOf(Database& data, const std::string& player, DateTime now);
}  // namespace ClanChests
