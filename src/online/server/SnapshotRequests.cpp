/*
 * Keeps earlier states of players' games in a table of their own and lets the staff read, purge or
 * replace them. A player's own request and a replacement by the staff both store through Keep,
 * which limits size and number. Replace first checks that the city is still one the staff knows,
 * then saves the old one, writes the new texts and settles the standing. A refusal is thrown as a
 * BackendFailure.
 */
#include "online/server/SnapshotRequests.h"

#include "engine/files/json.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"

DESCRIBE(KeepSnapshot) { FIELDS(snapshot); }
DESCRIBE(KeepSnapshot::Answer) {}
DESCRIBE(GetRecoveryData) { FIELDS(playerId); }
DESCRIBE(GetRecoveryData::Answer) { FIELDS(snapshots); }
DESCRIBE(PurgeUploadedFiles) { FIELDS(playerId); }
DESCRIBE(PurgeUploadedFiles::Answer) {}
DESCRIBE(ReplaceCity) { FIELDS(playerId, data, profiles, before, letsHimIn, movedFrom, requestId); }
DESCRIBE(ReplaceCity::Answer) {}

namespace {
constexpr int64_t MOST_SNAPSHOTS = 20;  // of a player
constexpr size_t LARGEST = 4 << 20;     // bytes

const BackendTable snapshots(
    "CREATE TABLE IF NOT EXISTS snapshots (number INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT NOT NULL, "
    "snapshot TEXT NOT NULL)");

// Whatever id the snapshot came with is overwritten by the player's. The limit is held against the
// finished JSON text: 4 << 20 is 4194304 bytes.
void Keep(BackendCall& call, const std::string& player, OnlineMessageRecoveryData snapshot) {
  snapshot.id = player;
  std::string text = ToJson(snapshot);
  if (text.size() > LARGEST) throw BackendFailure{BackendErrorCode::InvalidRequest, "No city is as large as that"};
  call.data.Run("INSERT INTO snapshots (player, snapshot) VALUES (?, ?)", {player, std::move(text)});
  // Numbers only grow, so the highest are the latest. With 21 rows the lowest number goes and 20
  // stay; other players' rows are not touched.
  call.data.Run(
      "DELETE FROM snapshots WHERE player = ?1 AND number NOT IN "
      "(SELECT number FROM snapshots WHERE player = ?1 ORDER BY number DESC LIMIT ?2)",
      {player, MOST_SNAPSHOTS});
}

const BackendRow<KeepSnapshot> keep([](BackendCall& call, const KeepSnapshot& request) {
  Keep(call, call.playerId, request.snapshot);
  return KeepSnapshot::Answer{};
});
BackendFailure Refusal(const char* why) { return {BackendErrorCode::InvalidRequest, why}; }

// His seat in rankings and among opponents is free; his game stays, and he stays out of it.
void Retire(BackendCall& call, const std::string& player, const std::string& heir) {
  // A player can't be his own heir, or the city just written would lose its rankings and defences.
  if (player == heir || !PlayerStanding::Read(call.data, player).maintenance)
    throw Refusal("The player whose city it was must be in maintenance");
  for (const char* table : {"statistics", "defences"})
    call.data.Run(std::string("DELETE FROM ") + table + " WHERE player = ?", {player});
  // Each hook is null unless its part of the server has plugged itself in, and is then skipped.
  for (MoveMember move : {MoveClanMember, MoveWarrior})  // the war is looked for in the clan that he has then
    if (move) move(call, player, heir);
}

ReplaceCity::Answer Replace(BackendCall& call, const ReplaceCity& request) {
  std::string profile;
  call.data.Each("SELECT value FROM userData WHERE player = ? AND key = 'UserInfo'", {request.playerId},
                 [&](const Database::Row& row) { profile = row.Text(0); });
  if (profile.empty()) throw Refusal("He has no city on the server");
  // The stored UserInfo must equal one of the given profiles to the letter. Any save in between
  // changes the text, and his newer game would be lost if it were overwritten.
  if (std::find(request.profiles.begin(), request.profiles.end(), profile) == request.profiles.end())
    throw Refusal("He has played since; open him again");
  // Must come before the new texts are written, while a failure still leaves his city as it was.
  if (request.before.CanBeSent()) Keep(call, request.playerId, request.before);
  for (auto& [key, value] : request.data)
    call.data.Run("INSERT OR REPLACE INTO userData VALUES (?, ?, ?)", {request.playerId, key, value});
  // The update below changes nothing where there is no row, so one is made first; an existing one
  // keeps its values.
  call.data.Run("INSERT OR IGNORE INTO standings (player) VALUES (?)", {request.playerId});
  // Maintenance can only be lifted here, never imposed: with letsHimIn 1 AND NOT 1 gives 0,
  // without it 1 AND NOT 0 stays 1, and 0 stays 0.
  call.data.Run("UPDATE standings SET takeOnline = 1, maintenance = maintenance AND NOT ?2 WHERE player = ?1",
                {request.playerId, int64_t(request.letsHimIn)});
  // Retire may still refuse after the writes above, so all or nothing depends on the call being
  // undone as a whole when it throws.
  if (!request.movedFrom.empty()) Retire(call, request.movedFrom, request.playerId);
  return {};
}
const BackendRow<ReplaceCity> replace(Replace, BackendRow<ReplaceCity>::StaffOnly);

const BackendRow<GetRecoveryData> get(
    [](BackendCall& call, const GetRecoveryData& request) {
      GetRecoveryData::Answer answer;
      call.data.Each("SELECT snapshot FROM snapshots WHERE player = ? ORDER BY number DESC", {request.playerId},
                     [&](const Database::Row& row) {
                       // A snapshot that can't be read is left out, so that the others still reach
                       // the staff.
                       if (OnlineMessageRecoveryData snapshot; FromJson(row.Text(0), snapshot))
                         answer.snapshots.push_back(std::move(snapshot));
                     });
      return answer;
    },
    BackendRow<GetRecoveryData>::StaffOnly);

const BackendRow<PurgeUploadedFiles> purge(
    [](BackendCall& call, const PurgeUploadedFiles& request) {
      call.data.Run("DELETE FROM snapshots WHERE player = ?", {request.playerId});
      return PurgeUploadedFiles::Answer{};
    },
    BackendRow<PurgeUploadedFiles>::StaffOnly);
}  // namespace

void MarkSnapshotSent(Database& data, const std::string& player, const OnlineMessageRecoveryData& snapshot) {
  // The snapshot doesn't carry its row number, so t and d find it among the player's. The inner
  // json('true') writes a JSON boolean; a bare 'true' would be stored as text.
  data.Run(
      "UPDATE snapshots SET snapshot = json_set(snapshot, '$.wasSent', json('true')) WHERE player = ? AND "
      "json_extract(snapshot, '$.t') = ? AND json_extract(snapshot, '$.d') = ?",
      {player, snapshot.t, snapshot.d});
}
