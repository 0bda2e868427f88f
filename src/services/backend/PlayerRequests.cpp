#include "services/backend/PlayerRequests.h"

#include <random>

#include "services/backend/BackendServer.h"

DESCRIBE(LoginWithCustomID) { FIELDS(customId, createAccount); }
DESCRIBE(LoginWithCustomID::Answer) {
  FIELDS(playerId, userName, newlyCreated, created, lastLogin, standing, userData);
}
DESCRIBE(PlayerStanding) { FIELDS(maintenance, takeOnline, ban); }
DESCRIBE(OnlineCityTaken) {}
DESCRIBE(OnlineCityTaken::Answer) {}
DESCRIBE(GetUserData) { FIELDS(playerId, keys); }
DESCRIBE(GetUserData::Answer) { FIELDS(data); }
DESCRIBE(UpdateUserData) { FIELDS(data, removed); }
DESCRIBE(UpdateUserData::Answer) {}
DESCRIBE(WritePlayerEvent) { FIELDS(name, body); }
DESCRIBE(WritePlayerEvent::Answer) {}

namespace {
constexpr int MOST_EVENTS_KEPT = 10000;

const BackendTable accounts(
    "CREATE TABLE IF NOT EXISTS accounts (player TEXT PRIMARY KEY, name TEXT NOT NULL, created INTEGER NOT NULL, "
    "lastLogin INTEGER NOT NULL)");
const BackendTable identities(
    "CREATE TABLE IF NOT EXISTS identities (kind TEXT NOT NULL, id TEXT NOT NULL, player TEXT NOT NULL, "
    "PRIMARY KEY (kind, id))");
const BackendTable userData(
    "CREATE TABLE IF NOT EXISTS userData (player TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, "
    "PRIMARY KEY (player, key))");
const BackendTable standings(
    "CREATE TABLE IF NOT EXISTS standings (player TEXT PRIMARY KEY, maintenance INTEGER NOT NULL DEFAULT 0, "
    "takeOnline INTEGER NOT NULL DEFAULT 0, ban TEXT NOT NULL DEFAULT '')");
const BackendTable events(
    "CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, player TEXT NOT NULL, name TEXT NOT NULL, "
    "body TEXT NOT NULL, time INTEGER NOT NULL)");

std::string NewPlayerId() {
  std::random_device chance;
  std::string id;
  for (int i = 0; i < 16; ++i) id += "0123456789ABCDEF"[chance() % 16];
  return id;
}

std::map<std::string, std::string> ReadUserData(Database& data, const std::string& player) {
  std::map<std::string, std::string> values;
  data.Each("SELECT key, value FROM userData WHERE player = ?", {player},
            [&](const Database::Row& row) { values[row.Text(0)] = row.Text(1); });
  return values;
}

PlayerStanding ReadStanding(Database& data, const std::string& player) {
  PlayerStanding standing;
  data.Each("SELECT maintenance, takeOnline, ban FROM standings WHERE player = ?", {player},
            [&](const Database::Row& row) {
              standing = {row.Integer(0) != 0, row.Integer(1) != 0, row.Text(2)};
            });
  return standing;
}

LoginWithCustomID::Answer Login(BackendCall& call, const LoginWithCustomID& request) {
  if (request.customId.empty()) throw BackendFailure{BackendErrorCode::InvalidRequest, "customId is empty"};
  LoginWithCustomID::Answer answer;
  int64_t now = call.server.Now().ticks;
  call.data.Each(
      "SELECT player, name, created, lastLogin FROM accounts JOIN identities USING (player) WHERE identities.kind = "
      "'custom' AND "
      "id = ?",
      {request.customId}, [&](const Database::Row& row) {
        answer.playerId = row.Text(0);
        answer.userName = row.Text(1);
        answer.created = DateTime(row.Integer(2), DateKind::Utc);
        answer.lastLogin = DateTime(row.Integer(3), DateKind::Utc);
      });
  if (answer.playerId.empty()) {
    if (!request.createAccount)
      throw BackendFailure{BackendErrorCode::AccountNotFound, "No account belongs to this device"};
    answer.playerId = NewPlayerId();
    answer.newlyCreated = true;
    answer.created = DateTime(now, DateKind::Utc);
    call.data.Run("INSERT INTO accounts (player, name, created, lastLogin) VALUES (?, '', ?, ?)",
                  {answer.playerId, now, now});
    call.data.Run("INSERT INTO identities VALUES ('custom', ?, ?)", {request.customId, answer.playerId});
  }
  call.data.Run("UPDATE accounts SET lastLogin = ? WHERE player = ?", {now, answer.playerId});
  answer.userData = ReadUserData(call.data, answer.playerId);
  answer.standing = ReadStanding(call.data, answer.playerId);
  call.signedInAs = answer.playerId;
  return answer;
}

GetUserData::Answer Read(BackendCall& call, const GetUserData& request) {
  GetUserData::Answer answer{ReadUserData(call.data, request.playerId.empty() ? call.playerId : request.playerId)};
  if (!request.keys.empty())
    std::erase_if(answer.data, [&](const auto& entry) {
      return std::find(request.keys.begin(), request.keys.end(), entry.first) == request.keys.end();
    });
  return answer;
}

UpdateUserData::Answer Update(BackendCall& call, const UpdateUserData& request) {
  for (auto& [key, value] : request.data)
    call.data.Run("INSERT OR REPLACE INTO userData VALUES (?, ?, ?)", {call.playerId, key, value});
  for (const std::string& key : request.removed)
    call.data.Run("DELETE FROM userData WHERE player = ? AND key = ?", {call.playerId, key});
  return {};
}

WritePlayerEvent::Answer WriteEvent(BackendCall& call, const WritePlayerEvent& request) {
  call.data.Run("INSERT INTO events (player, name, body, time) VALUES (?, ?, ?, ?)",
                {call.playerId, request.name, ToJson(request.body), call.server.Now().ticks});
  call.data.Run("DELETE FROM events WHERE number <= (SELECT max(number) FROM events) - ?", {int64_t(MOST_EVENTS_KEPT)});
  return {};
}

const BackendRow<LoginWithCustomID> login(Login, BackendRow<LoginWithCustomID>::Anybody);
const BackendRow<GetUserData> read(Read);
const BackendRow<UpdateUserData> update(Update);
const BackendRow<OnlineCityTaken> cityTaken([](BackendCall& call, const OnlineCityTaken&) {
  call.data.Run("UPDATE standings SET takeOnline = 0 WHERE player = ?", {call.playerId});
  return OnlineCityTaken::Answer{};
});
const BackendRow<WritePlayerEvent> writeEvent(WriteEvent);
}  // namespace
