/*
 * Answers the game's requests to list, consume and discard messages, and stores the messages that
 * other server code sends. MessagesOf is the heart of it: it joins the stored rows with the
 * letters due by the age of the account, then takes away what this player should not see. All
 * three requests go through it, so a message that is expired or discarded can be neither listed
 * nor consumed. ServerMessages::Send is the way into the table.
 */
#include "rules/messages/server/MessageRequests.h"

#include "data/social/Gift.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"

DESCRIBE(GetOnlineMessages) {}
DESCRIBE(GetOnlineMessages::Answer) { FIELDS(messages); }
DESCRIBE(ConsumeMessage) { FIELDS(messageId); }
DESCRIBE(ConsumeMessage::Answer) { FIELDS(message); }
DESCRIBE(DiscardMessage) { FIELDS(messageId); }
DESCRIBE(DiscardMessage::Answer) {}

namespace {
// An empty player stands for everybody. Delivery and expiry repeat what the JSON in the last
// column holds, as ticks, so that SQL can filter and sort by them.
const BackendTable messages(
    "CREATE TABLE IF NOT EXISTS messages (id TEXT PRIMARY KEY, player TEXT NOT NULL, delivery INTEGER NOT NULL, "
    "expires INTEGER NOT NULL, message TEXT NOT NULL)");

// Kept per player, so that one of them can discard a message to everybody without taking it from
// the others.
const BackendTable discarded(
    "CREATE TABLE IF NOT EXISTS discardedMessages (player TEXT, message TEXT, PRIMARY KEY (player, message))");

// What everybody gets some days after he has come: a welcome, a present.
struct Letter {
  std::string id;
  // Both count in days, the first from the creation of the account, the second from the delivery:
  // with 2 and 30 the letter is there from day 2 until day 32.
  double afterDays = 0, lastsDays = 30;
  std::string titleKey, descriptionKey;
  std::vector<Gift> gifts;
  DESCRIBED(Letter)
};
DESCRIBE(Letter) { FIELDS(id, afterDays, lastsDays, titleKey, descriptionKey, gifts); }

const std::vector<Letter>& Letters() {
  // Read once, at the first call, and kept while the server runs. Without the file the list is
  // simply empty.
  static const std::vector<Letter> all = [] {
    std::vector<Letter> read;
    std::string fault;
    if (!FromJson(Assets::ReadText("backend/Letters.json").value_or("[]"), read, &fault))
      Log::Error("[ERROR] The server's letters can't be read: {0}", fault);
    return read;
  }();
  return all;
}

OnlineMessage ToMessage(const Letter& letter, DateTime since) {
  OnlineMessage message;
  // The letter's own id, the same for all players and at each call. The game's log and the
  // discarded list recognise the letter by it, although it is built anew each time.
  message.id = letter.id;
  message.titleKey = letter.titleKey;
  message.descriptionKey = letter.descriptionKey;
  message.deliveryDate = since.AddDays(letter.afterDays);
  message.dateOfExpiry = message.deliveryDate.AddDays(letter.lastsDays);
  message.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  if (!letter.gifts.empty()) {
    message.messageType = OnlineMessageType::TYPE_GIFT;
    message.body = ToJson(GiftContent{letter.gifts, {}, {}});
  }
  return message;
}

std::vector<OnlineMessage> MessagesOf(BackendCall& call) {
  std::vector<OnlineMessage> found;
  DateTime now = call.server.Now();
  call.data.Each(
      "SELECT message FROM messages WHERE player IN ('', ?) AND delivery <= ? AND expires > ? ORDER BY delivery",
      {call.playerId, now.ticks, now.ticks}, [&](const Database::Row& row) {
        // A row whose JSON can't be read is skipped, so it doesn't cost the player his other
        // messages.
        if (OnlineMessage message; FromJson(row.Text(0), message)) found.push_back(std::move(message));
      });
  // Without an account row the letters count from now, which leaves only those due at once.
  DateTime since = now;
  call.data.Each("SELECT created FROM accounts WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) { since = DateTime(row.Integer(0), DateKind::Utc); });
  for (const Letter& letter : Letters()) {
    OnlineMessage message = ToMessage(letter, since);
    if (message.deliveryDate <= now && now < message.dateOfExpiry) found.push_back(std::move(message));
  }
  // Messages of this type are meant for quarantined players alone.
  if (!PlayerStanding::Read(call.data, call.playerId).quarantine)
    std::erase_if(found, [](auto& message) { return message.messageType == OnlineMessageType::TYPE_ADMIN_CHANGES; });
  // Comes last, when stored messages and letters are both in the list, so that either kind can be
  // discarded.
  call.data.Each("SELECT message FROM discardedMessages WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) {
                   std::erase_if(found, [id = row.Text(0)](const OnlineMessage& message) { return message.id == id; });
                 });
  return found;
}

const BackendRow<GetOnlineMessages> get([](BackendCall& call, const GetOnlineMessages&) {
  return GetOnlineMessages::Answer{MessagesOf(call)};
});

const BackendRow<DiscardMessage> discard([](BackendCall& call, const DiscardMessage& request) {
  auto messages = MessagesOf(call);  // one that has expired needs no discarding
  // Only an id the player can see now is written down; an unknown or already discarded one is
  // answered just the same.
  if (std::any_of(messages.begin(), messages.end(), [&](auto& message) { return message.id == request.messageId; }))
    call.data.Run("INSERT OR IGNORE INTO discardedMessages VALUES (?, ?)", {call.playerId, request.messageId});
  return DiscardMessage::Answer{};
});

const BackendRow<ConsumeMessage> consume([](BackendCall& call, const ConsumeMessage& request) {
  // Nothing is written, so asking again brings the same message until it expires or is discarded.
  for (OnlineMessage& message : MessagesOf(call))
    if (message.id == request.messageId) return ConsumeMessage::Answer{std::move(message)};
  throw BackendFailure{BackendErrorCode::ItemNotFound, "There is no such message for this player"};
});
}  // namespace

void ServerMessages::Send(Database& data, const std::string& player, const OnlineMessage& message) {
  OnlineMessage sent = message;
  // The id has to be set before ToJson, as the game reads it from the JSON and not from the
  // column. Sending an id that is already stored changes nothing: the first message stays.
  if (sent.id.empty()) sent.id = NewGuid();
  data.Run("INSERT OR IGNORE INTO messages VALUES (?, ?, ?, ?, ?)",
           {sent.id, player, sent.deliveryDate.ticks, sent.dateOfExpiry.ticks, ToJson(sent)});
}
