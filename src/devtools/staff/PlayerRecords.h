#pragma once
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "devtools/staff/OnServer.h"
#include "services/backend/PlayerRequests.h"

// A player's game and profile as the server has them, for the staff. Whatever is sent names him, in one request.
struct PlayerRecords {
  std::string id;
  std::shared_ptr<GameData> game;  // none: he has not played yet, or it can't be read
  std::shared_ptr<UserInfo> profile;
  bool isDamaged = false;
  // Of his profile, which changes with whatever he does.
  std::shared_ptr<OnServer> onServer = std::make_shared<OnServer>();
  std::string requestId;  // of what was sent last
  uint32_t sent = 0;
  DateTime sentAt;
  bool mayChange = false;

  // Faults of what follows are told in the staff's window.
  static void Read(const std::string& playerId, std::function<void(PlayerRecords)> then,
                   std::function<void()> otherwise = nullptr);
  bool HasCity() const { return game && profile; }
  bool MayHaveArrived() const { return !onServer->IsCertain(); }  // something that was sent
  PlayerRecords Copy() const;
  void SaveBackup(const std::string& name) const;  // on this machine

  struct Wishes {
    bool letsHimIn = false;
    std::string movedFrom;  // the locked player whose city it was
  };
  // The player has these once he is signed in again, unless he has played since the others were read.
  void Replace(PlayerRecords& before, const Wishes& wishes, std::function<void()> then,
               std::function<void()> otherwise = nullptr) const;

  // The rest stays as the server has it now: he may have taken a mended city since the file was opened, and would lose
  // what he has done in it if he were told to take it again.
  static void ChangeStanding(const std::string& playerId, std::function<void(PlayerStanding&)> change,
                             std::function<void()> then, std::function<void()> otherwise = nullptr);
  static void SetMaintenance(const std::string& playerId, bool on, std::function<void()> then,
                             std::function<void()> otherwise = nullptr) {
    ChangeStanding(
        playerId, [on](PlayerStanding& standing) { standing.maintenance = on; }, std::move(then), std::move(otherwise));
  }
};
