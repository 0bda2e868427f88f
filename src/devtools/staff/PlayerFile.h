#pragma once
#include "data/social/OnlineMessageRecoveryData.h"
#include "devtools/Panel.h"
#include "devtools/staff/PlayerRecords.h"
#include "services/backend/StaffRequests.h"

// One player as the staff works on him: what the server knows, and a copy of his game that is changed at leisure and
// sent once. Everything that is sent names him.
class PlayerFile : public std::enable_shared_from_this<PlayerFile> {
 public:
  static void Open(const std::string& playerId);  // in the window, once the server has answered
  std::vector<Panel::Row> Rows();

 private:
  void Read(std::function<void()> then);
  std::vector<std::string> Changes() const;
  static std::vector<std::string> Changes(const PlayerRecords& before, const PlayerRecords& after);
  void SendChanges();
  void Play();
  void ReadAccount();
  bool IsProtected() const;  // from bans and changes
  void AddAccount(std::vector<Panel::Row>& rows);
  void AddBan(std::vector<Panel::Row>& rows);
  void AddGame(std::vector<Panel::Row>& rows);
  void OpenSnapshots();
  struct Snapshot {
    OnlineMessageRecoveryData record;
    std::string fault;  // why it can't be put back
  };
  void ReadSnapshots(std::function<void()> then);
  Panel::Row SnapshotRow(const Snapshot& entry);
  void PurgeSnapshots();
  PlayerRecords ReadSnapshot(const OnlineMessageRecoveryData& snapshot) const;
  void SendSnapshot(OnlineMessageRecoveryData snapshot);
  OnlineMessageRecoveryData MakeSnapshot() const;  // of what is to be
  Panel::Row MendingRow();
  void CopyFrom(const std::string& playerId);

  std::string id_;
  GetPlayerAccount::Answer account_;
  PlayerRecords before_, now_;      // as the server has them, and as they are to be
  std::string movedFrom_;           // whose city it was before
  std::vector<std::string> notes_;  // what has been mended
  std::vector<Snapshot> snapshots_;
  std::shared_ptr<BanInfo> ban_ = std::make_shared<BanInfo>();
};
