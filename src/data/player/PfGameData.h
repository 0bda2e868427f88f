#pragma once
#include "data/player/GameData.h"

// Saved games as older versions kept them on the server: the same records under names of their own.
namespace PfGameData {
inline constexpr const char* KEY = "GameData";  // whole
// In pieces, counted from 0: what had outgrown one text, and is newer than it.
inline constexpr const char* PIECE_PREFIX = "GameData_";
inline constexpr size_t MOST_EVENTS = 4;

// The text that the server's data of a player holds in that form; empty when there is none.
std::string Join(const std::map<std::string, std::string>& playerData);
std::shared_ptr<GameData> SetGameDataFromPlayFab(const std::string& json);  // none when it can't be read
std::string SetGameDataToPlayFab(const GameData& game);
}  // namespace PfGameData
