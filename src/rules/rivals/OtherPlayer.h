#pragma once
#include "rules/rivals/GrownPlayer.h"
#include "services/Reply.h"

// Another player's game: as he has uploaded it, or, where the server plays him, as he would have it.
namespace OtherPlayer {
// None when nobody has that id, when he has uploaded nothing, and without a connection. The answer is the asker's own.
void Load(const std::string& playerId, Reply<std::shared_ptr<GrownPlayer>> answer);
}  // namespace OtherPlayer
