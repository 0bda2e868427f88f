#pragma once
#include "devtools/staff/PlayerRecords.h"
#include "services/backend/StaffRequests.h"

// One player as the staff works on him: what the server knows, and a copy of his game that is changed at leisure and
// sent once. Everything that is sent names him.
struct PlayerFile : std::enable_shared_from_this<PlayerFile> {
  std::string id;
  GetPlayerAccount::Answer account;
  PlayerRecords before, now;  // as the server has them, and as they are to be

  static void Load(const std::string& playerId, std::function<void(std::shared_ptr<PlayerFile>)> then);
  void Read(std::function<void()> then);  // his game, as the server has it now
  void ReadAccount();
  void MustBeChanged() const;
  std::vector<std::string> Changes() const;  // from all that he may have
  void Send(std::function<void()> then);
  // Somebody moves to this account: he takes his city along, and the one that he leaves is played by nobody any more.
  void MoveFrom(const std::string& playerId, std::function<void()> then);
  static void BeginAnew(PlayerRecords& records);  // as the same player, on the same device
};
