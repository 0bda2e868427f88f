#include "online/server/SnapshotRequests.h"

#include "engine/files/json.h"
#include "services/backend/BackendServer.h"

DESCRIBE(KeepSnapshot) { FIELDS(snapshot); }
DESCRIBE(KeepSnapshot::Answer) {}
DESCRIBE(GetRecoveryData) { FIELDS(playerId); }
DESCRIBE(GetRecoveryData::Answer) { FIELDS(snapshots); }
DESCRIBE(KeepPlayerSnapshot) { FIELDS(playerId, snapshot); }
DESCRIBE(KeepPlayerSnapshot::Answer) {}

namespace {
constexpr int64_t MOST_SNAPSHOTS = 20;  // of a player

const BackendTable snapshots(
    "CREATE TABLE IF NOT EXISTS snapshots (number INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT NOT NULL, "
    "snapshot TEXT NOT NULL)");

void Keep(BackendCall& call, const std::string& player, OnlineMessageRecoveryData snapshot) {
  snapshot.id = player;
  call.data.Run("INSERT INTO snapshots (player, snapshot) VALUES (?, ?)", {player, ToJson(snapshot)});
  call.data.Run(
      "DELETE FROM snapshots WHERE player = ?1 AND number NOT IN "
      "(SELECT number FROM snapshots WHERE player = ?1 ORDER BY number DESC LIMIT ?2)",
      {player, MOST_SNAPSHOTS});
}

const BackendRow<KeepSnapshot> keep([](BackendCall& call, const KeepSnapshot& request) {
  Keep(call, call.playerId, request.snapshot);
  return KeepSnapshot::Answer{};
});
const BackendRow<KeepPlayerSnapshot> keepForPlayer(
    [](BackendCall& call, const KeepPlayerSnapshot& request) {
      Keep(call, request.playerId, request.snapshot);
      return KeepPlayerSnapshot::Answer{};
    },
    BackendRow<KeepPlayerSnapshot>::StaffOnly);
const BackendRow<GetRecoveryData> get(
    [](BackendCall& call, const GetRecoveryData& request) {
      GetRecoveryData::Answer answer;
      call.data.Each("SELECT snapshot FROM snapshots WHERE player = ? ORDER BY number DESC", {request.playerId},
                     [&](const Database::Row& row) {
                       if (OnlineMessageRecoveryData snapshot; FromJson(row.Text(0), snapshot))
                         answer.snapshots.push_back(std::move(snapshot));
                     });
      return answer;
    },
    BackendRow<GetRecoveryData>::StaffOnly);
}  // namespace
