/*
 * Lets the staff find accounts, read one and change its standing; the three requests are
 * registered as StaffOnly. ReadAccount gathers the account, its standing and its devices, and
 * serves both reading and setting, so an unknown id fails alike in both. A new standing arrives
 * together with the one that the sender had read, and only the differences go over the server's
 * present state.
 */
#include "services/backend/StaffRequests.h"

#include "services/backend/BackendServer.h"

DESCRIBE(SetPlayerStanding) { FIELDS(playerId, standing, read); }
DESCRIBE(SetPlayerStanding::Answer) {}
DESCRIBE(GetPlayerAccount) { FIELDS(playerId); }
DESCRIBE(GetPlayerAccount::Device) { FIELDS(name, first, last); }
DESCRIBE(GetPlayerAccount::Answer) { FIELDS(name, kind, created, lastLogin, standing, devices); }
DESCRIBE(FindPlayers) { FIELDS(text); }
DESCRIBE(FindPlayers::Found) { FIELDS(playerId, name, kind, lastLogin); }
DESCRIBE(FindPlayers::Answer) { FIELDS(players); }

namespace {
GetPlayerAccount::Answer ReadAccount(BackendCall& call, const std::string& player) {
  GetPlayerAccount::Answer answer;
  call.data.Each(
      "SELECT name, kind, created, lastLogin FROM accounts WHERE player = ?", {player}, [&](const Database::Row& row) {
        answer = {
            row.Text(0), row.Text(1), DateTime(row.Integer(2), DateKind::Utc), DateTime(row.Integer(3), DateKind::Utc),
            {},          {}};
      });
  // The kind is still empty only if the query gave no row, or one without a kind.
  if (answer.kind.empty()) throw BackendFailure{BackendErrorCode::AccountNotFound, "Nobody has this id"};
  answer.standing = PlayerStanding::Read(call.data, player);
  call.data.Each("SELECT name, first, last FROM devices WHERE player = ? ORDER BY last DESC", {player},
                 [&](const Database::Row& row) {
                   answer.devices.push_back(
                       {row.Text(0), DateTime(row.Integer(1), DateKind::Utc), DateTime(row.Integer(2), DateKind::Utc)});
                 });
  return answer;
}

const BackendRow<SetPlayerStanding> setStanding(
    [](BackendCall& call, const SetPlayerStanding& request) {
      auto account = ReadAccount(call, request.playerId);
      if (account.kind == "staff" && !request.standing.ban.empty())
        throw BackendFailure{BackendErrorCode::InvalidRequest, "Nobody bans the staff"};
      PlayerStanding& standing = account.standing;
      // Takes a field only where the sender changed it. Say he read neither ban nor maintenance
      // and switches maintenance on, while a colleague has banned the player: maintenance differs
      // and is taken, the ban is equal in both and stays as the server has it.
      auto take = [&](auto PlayerStanding::*field) {
        if (request.standing.*field != request.read.*field) standing.*field = request.standing.*field;
      };
      take(&PlayerStanding::maintenance), take(&PlayerStanding::takeOnline);
      take(&PlayerStanding::ban), take(&PlayerStanding::quarantine);
      // This replaces the whole row, so every field must be given, the untouched ones too.
      call.data.Run(
          "INSERT OR REPLACE INTO standings (player, maintenance, takeOnline, ban, quarantine) VALUES (?, ?, ?, ?, ?)",
          {request.playerId, int64_t(standing.maintenance), int64_t(standing.takeOnline), standing.ban,
           int64_t(standing.quarantine)});
      return SetPlayerStanding::Answer{};
    },
    BackendRow<SetPlayerStanding>::StaffOnly);
const BackendRow<GetPlayerAccount> getAccount(
    [](BackendCall& call, const GetPlayerAccount& request) { return ReadAccount(call, request.playerId); },
    BackendRow<GetPlayerAccount>::StaffOnly);

constexpr int64_t MOST_FOUND = 50;
const BackendRow<FindPlayers> find(
    [](BackendCall& call, const FindPlayers& request) {
      FindPlayers::Answer answer;
      // A name may hold the text anywhere, but an id must equal it. The comparisons in ORDER BY
      // yield 0 or 1: players come first, then other kinds such as staff, and rivals last, each
      // group by latest login.
      call.data.Each(
          "SELECT player, name, kind, lastLogin FROM accounts WHERE instr(lower(name), lower(?1)) OR player = ?1 "
          "ORDER BY kind <> 'player', kind = 'rival', lastLogin DESC LIMIT ?2",
          {request.text, MOST_FOUND}, [&](const Database::Row& row) {
            answer.players.push_back({row.Text(0), row.Text(1), row.Text(2), DateTime(row.Integer(3), DateKind::Utc)});
          });
      return answer;
    },
    BackendRow<FindPlayers>::StaffOnly);
}  // namespace
