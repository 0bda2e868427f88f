/*
 * Lets the staff send a message to named players, a clan, the players whose profile fits a query,
 * or everybody. Send stores a broadcast as a single row; otherwise Addressees works out the
 * recipients and each gets a copy of his own. Queries are read into Conditions, which are held
 * against the stored profiles. Everything that can be refused in the choice of recipients is
 * refused by an exception before the first copy is stored.
 */
#include "rules/messages/server/StaffMessages.h"

#include <set>

#include "data/player/UserInfo.h"
#include "data/serialization/QevSerializator.h"
#include "engine/base/guid.h"
#include "engine/base/ids.h"
#include "engine/base/plain_text.h"
#include "online/server/SnapshotRequests.h"
#include "rules/messages/server/MessageRequests.h"
#include "services/backend/BackendServer.h"

DESCRIBE(SendOnlineMessage) { FIELDS(message, requestId); }
DESCRIBE(SendOnlineMessage::Answer) { FIELDS(players); }

namespace {
BackendFailure Refused(const std::string& why) { return {BackendErrorCode::InvalidRequest, why}; }

// A field of the profile and what it is held against.
struct Condition {
  const ::Field* field;
  std::string sign, value;

  static Condition Read(const std::string& text) {
    // In "lvl>=5" the sign starts at 3 and the value at 5, which gives "lvl", ">=" and "5". Only
    // the first run of signs divides the text, so a value may contain more of them further on.
    size_t sign = text.find_first_of("<>="), value = text.find_first_not_of("<>=", sign);
    const Field* field = TypeOf<UserInfo>().FindField(text.substr(0, sign));
    constexpr std::string_view SIGNS[] = {"=", "<", ">", "<=", ">="};
    // A missing value has to be ruled out before the sign is cut out: without any sign in the
    // text, substr would be given a start beyond its end. "lvl=" is refused here, too, and so is
    // "lvl==5" for its unknown sign.
    if (!field || value == std::string::npos ||
        std::ranges::find(SIGNS, text.substr(sign, value - sign)) == std::end(SIGNS))
      throw Refused("\"" + text + "\" says nothing of a profile: write it like lvl>=5");
    return {field, text.substr(sign, value - sign), text.substr(value)};
  }
  bool Fits(const UserInfo& user) const {
    std::string held = ValueToText(field->type(), field->In(&user));
    double left = 0, right = 0;
    // Both sides must be numbers to be compared as such, so that 10 is more than 9. Otherwise only
    // "=" can fit, letter by letter.
    bool areNumbers = ReadNumber(held, left) && ReadNumber(value, right);
    // A record of 4 is the player's city 5, so it fits "lvl>=5" and "lvl=5" but not "lvl<5".
    if (field->name == std::string_view("lvl")) ++left;  // everybody counts cities from 1, the record from 0
    if (sign == "=") return areNumbers ? left == right : held == value;
    if (!areNumbers) return false;
    return sign == ">=" ? left >= right : sign == "<=" ? left <= right : sign == ">" ? left > right : left < right;
  }
};

std::vector<std::string> FindByProfile(Database& data, const std::string& query) {
  std::vector<Condition> conditions;
  for (const std::string& text : SplitIds(query)) conditions.push_back(Condition::Read(text));
  // No condition at all would fit every profile, and the message would go to everybody by
  // accident.
  if (conditions.empty()) throw Refused("It is not said to whom the message goes");
  std::vector<std::string> players;
  data.Each(
      "SELECT player, value FROM userData JOIN accounts USING (player) WHERE key = 'UserInfo' AND kind = 'player'", {},
      [&](const Database::Row& row) {
        auto user = QevSerializator<UserInfo>::Deserialize(row.Text(1));
        auto fits = [&](const Condition& condition) { return condition.Fits(*user); };
        // A player has to meet all conditions. The test of user must stay in front, since fits
        // dereferences it; a profile that gives none is passed over.
        if (user && std::all_of(conditions.begin(), conditions.end(), fits)) players.push_back(row.Text(0));
      });
  return players;
}

std::vector<std::string> Addressees(BackendCall& call, const OnlineMessage& message) {
  std::vector<std::string> players;
  if (message.messageTarget == OnlineMessageTarget::TARGET_INDIVIDUAL) players = SplitIds(message.targetPlayerIds);
  if (message.messageTarget == OnlineMessageTarget::TARGET_CUSTOM)
    players = FindByProfile(call.data, message.customTargetQuery);
  if (message.messageTarget == OnlineMessageTarget::TARGET_GROUP)
    call.data.Each(  // whom the server plays reads no letters; players see the id with its mark
        "SELECT player FROM clanMembers JOIN accounts USING (player) WHERE kind = 'player' AND clan = ltrim(?, '#')",
        {message.targetGroupId}, [&](const Database::Row& row) { players.push_back(row.Text(0)); });
  // Also reached by a target that none of the branches above handles.
  if (players.empty()) throw Refused("The message would reach nobody");
  // Whoever is named twice gets one copy: "B A B" becomes A and B, in sorted order.
  std::set<std::string> once(players.begin(), players.end());
  players.assign(once.begin(), once.end());
  // One unknown id stops the whole message. As this happens before Send stores anything, the staff
  // can correct the list and send again without doubling it for the others.
  for (const std::string& player : players) {
    bool exists = false;
    call.data.Each("SELECT 1 FROM accounts WHERE player = ?", {player}, [&](const Database::Row&) { exists = true; });
    if (!exists) throw BackendFailure{BackendErrorCode::AccountNotFound, "Nobody has the id " + player};
  }
  return players;
}

SendOnlineMessage::Answer Send(BackendCall& call, const SendOnlineMessage& request) {
  OnlineMessage message = request.message;
  // Has to come before Addressees, which would find nobody for a broadcast and refuse it. The
  // empty player means everybody, and so does the 0 in the answer.
  if (message.messageTarget == OnlineMessageTarget::TARGET_BROADCAST) {
    ServerMessages::Send(call.data, "", message);
    return {0};
  }
  std::vector<std::string> players = Addressees(call, message);
  OnlineMessageRecoveryData snapshot;
  bool hasCity = message.messageType == OnlineMessageType::TYPE_RECOVERY_DATA && FromJson(message.body, snapshot);
  for (const std::string& player : players) {
    // A new id for each copy: the table's key is the id alone and a known one is ignored, so with
    // a shared id only the first player would get the message.
    message.id = NewGuid();
    // Narrowed to the one recipient, so that his copy doesn't carry the ids of the others.
    message.targetPlayerIds = player;
    ServerMessages::Send(call.data, player, message);
    if (hasCity) MarkSnapshotSent(call.data, player, snapshot);
  }
  return {int(players.size())};
}

// StaffOnly sets this request apart from those in MessageRequests.cpp, which are registered
// without it.
const BackendRow<SendOnlineMessage> send(Send, BackendRow<SendOnlineMessage>::StaffOnly);
}  // namespace
