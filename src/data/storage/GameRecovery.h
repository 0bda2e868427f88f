#pragma once
#include "engine/base/event.h"

struct GameData;
struct UserInfo;

// Puts a game that travelled as a short text in the place of the current one.
namespace GameRecovery {
// Whoever works on the current record goes over to this one, or lets go of it.
extern Event<std::shared_ptr<GameData>> OnReplaced;

// Another game for the same player, saved at once. Whoever led through the old one has to start anew.
void Replace(std::shared_ptr<GameData> game, const std::string& reason);

// What a game that travelled as a short text tells of its player.
void CopyToProfile(const GameData& game, UserInfo& user);

// Reads the text over the game that the player has. Changes nothing and answers no when it can't be read.
bool ReadOver(GameData& game, const std::string& base64, std::string* error = nullptr);

// Changes nothing and answers no when the text can't be read. The restart finds the game that is being saved.
bool DeserializeAndReload(const std::string& base64, const std::function<void(const std::string& scene)>& restartGame,
                          std::string* error = nullptr);
}  // namespace GameRecovery
