#pragma once
#include "data/player/UserLocalData.h"
#include "devtools/Panel.h"

// Who may not play, and until when: one player, or many at once.
namespace Bans {
bool IsProtected(const std::string& playerId);  // "Staff/Protected.json": never banned, and never changed
// Of the protected ones nobody is. It is told how many are.
void Ban(const std::vector<std::string>& players, BanInfo ban, std::function<void()> then = nullptr);
void Lift(const std::vector<std::string>& players, std::function<void()> then = nullptr);
std::string Describe(const std::string& ban);  // as the server keeps it
std::vector<Panel::Row> ChoiceRows(std::shared_ptr<BanInfo> ban);
void OpenMany();
}  // namespace Bans
