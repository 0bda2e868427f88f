/*
 * Signs players in, ties identities to their accounts and keeps their texts and events. An
 * identity is a pair of kind and id, the kind being custom, name or account, and several may lead
 * to one player. Each way of signing in finds the player by such a pair and ends in Enter, which
 * raises the account's session number and collects the answer. Update later compares that number,
 * so that only the device that signed in last can save. The staff's standing for a player is sent
 * at the sign-in and can block saving.
 */
#include "services/backend/PlayerRequests.h"

#include <random>

#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"
#include "services/backend/BackendServer.h"
#include "services/backend/UserNameRequests.h"

DESCRIBE(LoginWithCustomID) { FIELDS(customId, createAccount, visit); }
DESCRIBE(LoginWithCustomID::Answer) {
  FIELDS(playerId, userName, newlyCreated, created, lastLogin, session, time, standing, userData);
}
DESCRIBE(LoginWithAccount) { FIELDS(token, visit); }
DESCRIBE(RegisterUser) { FIELDS(userName, password); }
DESCRIBE(RegisterUser::Answer) {}
DESCRIBE(LoginWithUserName) { FIELDS(userName, password, visit); }
DESCRIBE(LinkAccount) { FIELDS(token); }
DESCRIBE(LinkAccount::Answer) { FIELDS(playerId); }
DESCRIBE(UnlinkAccount) { FIELDS(accountId); }
DESCRIBE(UnlinkAccount::Answer) {}
DESCRIBE(LinkCustomID) { FIELDS(customId, forceLink); }
DESCRIBE(LinkCustomID::Answer) {}
DESCRIBE(PlayerStanding) { FIELDS(maintenance, takeOnline, ban, quarantine); }
DESCRIBE(OnlineCityTaken) {}
DESCRIBE(OnlineCityTaken::Answer) {}
DESCRIBE(GetUserData) { FIELDS(playerId, keys); }
DESCRIBE(GetUserData::Answer) { FIELDS(data); }
DESCRIBE(UpdateUserData) { FIELDS(data, removed, session); }
DESCRIBE(UpdateUserData::Answer) {}
DESCRIBE(WritePlayerEvent) { FIELDS(name, body); }
DESCRIBE(WritePlayerEvent::Answer) {}

namespace {
constexpr int MOST_EVENTS_KEPT = 10000, MOST_TEXTS_KEPT = 100, MOST_DEVICES_KEPT = 10;
// 32 << 20 is 33554432 bytes, or 32 MiB, for a single text; 64 << 10 is 65536 bytes for an event
// as JSON.
constexpr size_t LONGEST_KEY = 100, LARGEST_VALUE = 32 << 20, LARGEST_EVENT = 64 << 10;  // bytes

const BackendTable accounts(
    "CREATE TABLE IF NOT EXISTS accounts (player TEXT PRIMARY KEY, name TEXT NOT NULL, created INTEGER NOT NULL, "
    "lastLogin INTEGER NOT NULL)");
// CREATE TABLE IF NOT EXISTS leaves a table that is already there as it is, so later columns are
// declared apart from it. Their defaults give older rows a value and let MakeAccount leave these
// columns out.
const BackendColumn session("accounts", "session", "INTEGER NOT NULL DEFAULT 0");
const BackendColumn visit("accounts", "visit", "TEXT NOT NULL DEFAULT ''");
const BackendColumn loginBefore("accounts", "loginBefore", "INTEGER NOT NULL DEFAULT 0");
// The primary key lets an id of one kind lead to one player only, while a player may have many
// ids.
const BackendTable identities(
    "CREATE TABLE IF NOT EXISTS identities (kind TEXT NOT NULL, id TEXT NOT NULL, player TEXT NOT NULL, "
    "PRIMARY KEY (kind, id))");
const BackendTable passwords(
    "CREATE TABLE IF NOT EXISTS passwords (player TEXT PRIMARY KEY, salt TEXT NOT NULL, proof TEXT NOT NULL)");
const BackendTable userData(
    "CREATE TABLE IF NOT EXISTS userData (player TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, "
    "PRIMARY KEY (player, key))");
const BackendTable devices(
    "CREATE TABLE IF NOT EXISTS devices (player TEXT NOT NULL, name TEXT NOT NULL, first INTEGER NOT NULL, "
    "last INTEGER NOT NULL, PRIMARY KEY (player, name))");
const BackendTable standings(
    "CREATE TABLE IF NOT EXISTS standings (player TEXT PRIMARY KEY, maintenance INTEGER NOT NULL DEFAULT 0, "
    "takeOnline INTEGER NOT NULL DEFAULT 0, ban TEXT NOT NULL DEFAULT '')");
const BackendColumn quarantine("standings", "quarantine", "INTEGER NOT NULL DEFAULT 0");
const BackendTable events(
    "CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, player TEXT NOT NULL, name TEXT NOT NULL, "
    "body TEXT NOT NULL, time INTEGER NOT NULL)");

// Sixteen hexadecimal digits of 4 random bits each, so 64 bits in all. Nothing here looks for a
// player with the same id; the primary key of accounts would refuse a second one.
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

}  // namespace

PlayerStanding PlayerStanding::Read(Database& data, const std::string& player) {
  // A player without a row keeps the defaults of PlayerStanding.
  PlayerStanding standing;
  data.Each("SELECT maintenance, takeOnline, ban, quarantine FROM standings WHERE player = ?", {player},
            [&](const Database::Row& row) {
              standing = {row.Integer(0) != 0, row.Integer(1) != 0, row.Text(2), row.Integer(3) != 0};
            });
  return standing;
}

namespace {

// Empty where nobody is known by that.
std::string FindPlayer(Database& data, const char* kind, const std::string& id) {
  std::string player;
  data.Each("SELECT player FROM identities WHERE kind = ? AND id = ?", {std::string(kind), id},
            [&](const Database::Row& row) { player = row.Text(0); });
  return player;
}

// A plain INSERT, which the primary key refuses if the pair is there already. Callers therefore
// ask FindPlayer first.
void Link(Database& data, const char* kind, const std::string& id, const std::string& player) {
  data.Run("INSERT INTO identities VALUES (?, ?, ?)", {std::string(kind), id, player});
}

// The common end of every sign-in. The caller must have established who the player is, since
// nothing is checked here but the length of the visit.
LoginWithCustomID::Answer Enter(BackendCall& call, const std::string& player, const std::string& visit) {
  if (visit.size() > LONGEST_KEY) throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no visit"};
  LoginWithCustomID::Answer answer;
  answer.time = call.server.Now();
  // The right-hand sides all see the row as it was before the update. If lastLogin is 100 and
  // loginBefore 50, a sign-in at 200 within the same visit keeps 50, while a new visit sets 100.
  // An empty visit counts as a new one each time. So signing in again during a visit doesn't hide
  // when the player was last here.
  call.data.Run(
      "UPDATE accounts SET session = session + 1, visit = ?2, lastLogin = ?3, "
      "loginBefore = CASE WHEN visit = ?2 AND visit <> '' THEN loginBefore ELSE lastLogin END WHERE player = ?1",
      {player, visit, answer.time.ticks});
  // Read after the update, so the session is the new number that the client has to send when it
  // saves.
  call.data.Each("SELECT name, created, loginBefore, session FROM accounts WHERE player = ?", {player},
                 [&](const Database::Row& row) {
                   answer.userName = row.Text(0);
                   answer.created = DateTime(row.Integer(1), DateKind::Utc);
                   answer.lastLogin = DateTime(row.Integer(2), DateKind::Utc);
                   answer.session = row.Integer(3);
                 });
  answer.playerId = call.signedInAs = player;
  answer.userData = ReadUserData(call.data, player);
  answer.standing = PlayerStanding::Read(call.data, player);
  return answer;
}

// Makes the account and its first identity together, as an account without one could not be found
// at a sign-in. The name starts empty.
std::string MakeAccount(BackendCall& call, const char* kind, const std::string& id) {
  std::string player = NewPlayerId();
  int64_t now = call.server.Now().ticks;
  call.data.Run("INSERT INTO accounts (player, name, created, lastLogin) VALUES (?, '', ?, ?)", {player, now, now});
  Link(call.data, kind, id, player);
  return player;
}

LoginWithCustomID::Answer Login(BackendCall& call, const LoginWithCustomID& request) {
  if (request.customId.empty() || request.customId.size() > LONGEST_KEY)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no id of a device"};
  if (std::string known = FindPlayer(call.data, "custom", request.customId); !known.empty())
    return Enter(call, known, request.visit);
  if (!request.createAccount)
    throw BackendFailure{BackendErrorCode::AccountNotFound, "No account belongs to this device"};
  std::string player = MakeAccount(call, "custom", request.customId);
  LoginWithCustomID::Answer answer = Enter(call, player, request.visit);
  answer.newlyCreated = true;
  // Enter has just reported the moment when MakeAccount made the row as the last login, but a new
  // player had none.
  answer.lastLogin = {};
  return answer;
}

// The result is 40 hexadecimal digits for 20 bytes. Other values for ROUNDS or BYTES would give
// other proofs, and the stored ones would no longer match any password.
std::string ProofOf(const std::string& password, const std::string& salt) {
  constexpr int ROUNDS = 50000;
  constexpr size_t BYTES = 20;
  return ToHex(DeriveKey(password, salt, ROUNDS, BYTES));
}

// Makes the account but doesn't sign in; that takes a LoginWithUserName afterwards.
RegisterUser::Answer Register(BackendCall& call, const RegisterUser& request) {
  constexpr size_t SHORTEST = 6, SALT = 16;
  if (request.userName.empty() || request.userName.size() > LONGEST_KEY || request.password.size() < SHORTEST ||
      request.password.size() > LONGEST_KEY)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "A name and a password of six letters or more are needed"};
  if (!FindPlayer(call.data, "name", request.userName).empty())
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Somebody has this name already"};
  // The salt is used as its 32 hexadecimal digits, not as the 16 raw bytes. LoginByName passes the
  // same stored text to ProofOf, and the two have to agree.
  std::string player = MakeAccount(call, "name", request.userName), salt = ToHex(RandomBytes(SALT));
  call.data.Run("INSERT INTO passwords VALUES (?, ?, ?)", {player, salt, ProofOf(request.password, salt)});
  return {};
}

LoginWithCustomID::Answer LoginByName(BackendCall& call, const LoginWithUserName& request) {
  std::string player = FindPlayer(call.data, "name", request.userName);
  bool isRight = false;
  // For an unknown name the player is empty, no row is found and isRight stays false. The failure
  // is then the same as for a wrong password and doesn't tell which of the two it was.
  call.data.Each("SELECT salt, proof FROM passwords WHERE player = ?", {player},
                 [&](const Database::Row& row) { isRight = ProofOf(request.password, row.Text(0)) == row.Text(1); });
  if (!isRight) throw BackendFailure{BackendErrorCode::AccountNotFound, "The name or the password is wrong"};
  return Enter(call, player, request.visit);
}

// The provider's own word for who holds the token; the one on this machine writes it in plain.
std::string AccountOf(const std::string& token) {
  constexpr std::string_view PROOF = "proof-of-";
  if (!token.starts_with(PROOF) || token.size() == PROOF.size() || token.size() > LONGEST_KEY)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "The account's provider does not know this token"};
  return token.substr(PROOF.size());
}

LoginWithCustomID::Answer LoginByAccount(BackendCall& call, const LoginWithAccount& request) {
  std::string player = FindPlayer(call.data, "account", AccountOf(request.token));
  // Unlike Login, this never makes an account; the provider's account has to be linked beforehand.
  if (player.empty()) throw BackendFailure{BackendErrorCode::AccountNotFound, "This account leads to no city"};
  return Enter(call, player, request.visit);
}

LinkAccount::Answer LinkToCaller(BackendCall& call, const LinkAccount& request) {
  std::string account = AccountOf(request.token);
  std::string player = FindPlayer(call.data, "account", account);
  // If the account already leads to somebody, nothing changes and the answer names that player, so
  // the client can tell by comparing the id with its own. Otherwise the assignment within the call
  // makes the caller the one who is linked and returned.
  if (player.empty()) Link(call.data, "account", account, player = call.playerId);
  return {player};
}

UnlinkAccount::Answer Unlink(BackendCall& call, const UnlinkAccount& request) {
  // Removes the named account if it is the caller's, and besides it his custom ids that are longer
  // than his player id and end with it. A negative start makes substr count from the end: for the
  // player AB, the id xyzAB goes, while AB and ABx stay.
  call.data.Run(
      "DELETE FROM identities WHERE player = ?1 AND ((kind = 'account' AND id = ?2) OR "
      "(kind = 'custom' AND length(id) > length(?1) AND substr(id, -length(?1)) = ?1))",
      {call.playerId, request.accountId});
  return {};
}

LinkCustomID::Answer LinkId(BackendCall& call, const LinkCustomID& request) {
  if (request.customId.empty() || request.customId.size() > LONGEST_KEY)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no id"};
  std::string owner = FindPlayer(call.data, "custom", request.customId);
  // Linking an id that the caller has already is allowed; taking one over from another player
  // needs forceLink.
  if (!owner.empty() && owner != call.playerId && !request.forceLink)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "This id leads to somebody else"};
  // REPLACE moves an id that is already there to the caller, where the plain INSERT in Link would
  // fail.
  call.data.Run("INSERT OR REPLACE INTO identities VALUES ('custom', ?, ?)", {request.customId, call.playerId});
  return {};
}

GetUserData::Answer Read(BackendCall& call, const GetUserData& request) {
  GetUserData::Answer answer{ReadUserData(call.data, request.playerId.empty() ? call.playerId : request.playerId)};
  // No keys means all texts. Otherwise what wasn't asked for is dropped, and a key that isn't
  // stored is simply absent from the answer.
  if (!request.keys.empty())
    std::erase_if(answer.data, [&](const auto& entry) {
      return std::find(request.keys.begin(), request.keys.end(), entry.first) == request.keys.end();
    });
  return answer;
}

int64_t CountTexts(BackendCall& call) {
  int64_t count = 0;
  call.data.Each("SELECT count(*) FROM userData WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) { count = row.Integer(0); });
  return count;
}

// The profile that came says from which device; the staff is asked about cities that somebody missed on another one.
void RememberDevice(BackendCall& call) {
  // A device seen before keeps its first time and gets a new last one. If the profile has no
  // deviceName, the length is NULL and no row is inserted. SQLite needs the WHERE of the SELECT to
  // read ON CONFLICT as part of the INSERT and not as a join.
  call.data.Run(
      "INSERT INTO devices SELECT player, json_extract(value, '$.deviceName') AS device, ?2, ?2 FROM userData WHERE "
      "player = ?1 AND key = 'UserInfo' AND json_valid(value) AND length(device) BETWEEN 1 AND ?3 "
      "ON CONFLICT (player, name) DO UPDATE SET last = excluded.last",
      {call.playerId, call.server.Now().ticks, int64_t(LONGEST_KEY)});
  // When an eleventh device comes, the one that was used longest ago is dropped.
  call.data.Run(
      "DELETE FROM devices WHERE player = ?1 AND name NOT IN "
      "(SELECT name FROM devices WHERE player = ?1 ORDER BY last DESC LIMIT ?2)",
      {call.playerId, int64_t(MOST_DEVICES_KEPT)});
}

UpdateUserData::Answer Update(BackendCall& call, const UpdateUserData& request) {
  // Checked before the session, so that a city the staff is working on isn't overwritten even by
  // the latest device.
  if (PlayerStanding standing = PlayerStanding::Read(call.data, call.playerId);
      standing.takeOnline || standing.maintenance)
    throw BackendFailure{BackendErrorCode::InvalidAuthToken,
                         "The staff has this city in hand; who signs in hears of it"};
  // Session 0 skips the comparison. Enter counts up from 0 before it answers, so no sign-in hands
  // out 0 itself. Any other number has to equal the account's current one, which fails once
  // another sign-in has raised it.
  bool isLatest = request.session == 0;
  call.data.Each("SELECT 1 FROM accounts WHERE player = ? AND session = ?", {call.playerId, request.session},
                 [&](const Database::Row&) { isLatest = true; });
  if (!isLatest) throw BackendFailure{BackendErrorCode::InvalidAuthToken, "This player goes on on another device"};
  // All entries are checked before the first is written.
  for (auto& [key, value] : request.data)
    if (key.empty() || key.size() > LONGEST_KEY || value.size() > LARGEST_VALUE)
      throw BackendFailure{BackendErrorCode::InvalidRequest, "Too much to keep under " + key.substr(0, LONGEST_KEY)};
  for (auto& [key, value] : request.data)
    call.data.Run("INSERT OR REPLACE INTO userData VALUES (?, ?, ?)", {call.playerId, key, value});
  // Removal comes after writing, so a key that stands in both lists ends up deleted.
  for (const std::string& key : request.removed)
    call.data.Run("DELETE FROM userData WHERE player = ? AND key = ?", {call.playerId, key});
  // Counted after the removals, so a player with 100 texts can still add one if he removes another
  // in the same request.
  if (CountTexts(call) > MOST_TEXTS_KEPT)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Too many texts to keep for one player"};
  if (request.data.contains("UserInfo")) RememberDevice(call);
  return {};
}

WritePlayerEvent::Answer WriteEvent(BackendCall& call, const WritePlayerEvent& request) {
  if (request.name.size() > LONGEST_KEY || ToJson(request.body).size() > LARGEST_EVENT)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "That is no event"};
  call.data.Run("INSERT INTO events (player, name, body, time) VALUES (?, ?, ?, ?)",
                {call.playerId, request.name, ToJson(request.body), call.server.Now().ticks});
  // The limit is for all players together. Once number 10001 is written, number 1 goes and the
  // latest 10000 remain.
  call.data.Run("DELETE FROM events WHERE number <= (SELECT max(number) FROM events) - ?", {int64_t(MOST_EVENTS_KEPT)});
  return {};
}

// None of these four handlers reads call.playerId, as the caller may not be signed in yet; they
// find or make the player from the request alone.
const BackendRow<LoginWithCustomID> login(Login, BackendRow<LoginWithCustomID>::Anybody);
const BackendRow<LoginWithAccount> loginByAccount(LoginByAccount, BackendRow<LoginWithAccount>::Anybody);
const BackendRow<RegisterUser> registration(Register, BackendRow<RegisterUser>::Anybody);
const BackendRow<LoginWithUserName> loginByName(LoginByName, BackendRow<LoginWithUserName>::Anybody);
const BackendRow<LinkAccount> link(LinkToCaller);
const BackendRow<UnlinkAccount> unlink(Unlink);
const BackendRow<LinkCustomID> linkId(LinkId);
const BackendRow<GetUserData> read(Read);
const BackendRow<UpdateUserData> update(Update);
// Ends the block that takeOnline puts on Update, so the client has to send this before it can save
// again. Maintenance stays as it is.
const BackendRow<OnlineCityTaken> cityTaken([](BackendCall& call, const OnlineCityTaken&) {
  call.data.Run("UPDATE standings SET takeOnline = 0 WHERE player = ?", {call.playerId});
  return OnlineCityTaken::Answer{};
});
const BackendRow<WritePlayerEvent> writeEvent(WriteEvent);
}  // namespace
