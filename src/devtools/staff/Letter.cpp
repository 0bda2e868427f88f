/*
 * Turns a template into a message that the staff can edit, look at and send. OpenNew lists the
 * templates, and choosing one copies it into a Letter whose rows change that copy. A present is
 * kept as a record of its own while it is edited; Finished writes it back into the body, which is
 * why both the preview and the sending start from Finished. SendThis checks the texts and the
 * present before anything goes out, whereas Send passes on a message that was made elsewhere.
 */
#include "devtools/staff/Letter.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/OnlineMessagesSO.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/guid.h"
#include "engine/ui/words.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/messages/server/StaffMessages.h"

// Meant for one player, from now by the server's clock and for DAYS_VALID days: made on 1 May at
// 12:00, it expires on 8 May at 12:00.
OnlineMessage Letter::MakeMessage(OnlineMessageType type, const std::string& playerId) {
  OnlineMessage message;
  message.messageType = type;
  message.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  message.targetPlayerIds = playerId;
  message.deliveryDate = CurrentGame::ServerTime();
  message.dateOfExpiry = message.deliveryDate.AddDays(DAYS_VALID);
  return message;
}

// The request's id is drawn once for each letter, so pressing "Send" twice sends the same id
// twice. MakeMessage aims at a single player; the template's own target counts only when no player
// is given.
Letter::Letter(const OnlineMessagesSO& from, const std::string& playerId)
    : message_(std::make_shared<OnlineMessage>(MakeMessage(from.messageType, playerId))), requestId_(NewGuid()) {
  message_->titleKey = from.titleKey;
  message_->descriptionKey = from.messageKey;
  message_->source = from.sourceKey;
  message_->hasToPushNotifications = from.hasToPushNotifications;
  message_->hasToShowAutomatically = from.hasToShowAuto;
  if (playerId.empty()) message_->messageTarget = from.messageTarget;
  message_->body = from.GenerateJson();
  // The body has to be filled before this, as the present is read out of it. For other types gift_
  // stays empty, and the rest of the class takes that as "no present".
  if (from.messageType == OnlineMessageType::TYPE_GIFT) {
    gift_ = std::make_shared<GiftContent>();
    FromJson(message_->body, *gift_);
  }
}

void Letter::OpenNew(const std::string& playerId) {
  Panel::Open({"New message", [playerId] {
                 std::vector<Panel::Row> rows;
                 for (const OnlineMessagesSO* from : Assets::LoadAll<OnlineMessagesSO>("MessageTemplates"))
                   rows.push_back({from->name,
                                   [from] { return EnumName(from->messageType); },
                                   {},
                                   "",
                                   {{"Write", [from, playerId] {
                                       // Each press begins a new letter with a new request id, and
                                       // the template itself stays as it is. The window's function
                                       // keeps the letter alive.
                                       auto letter = std::make_shared<Letter>(*from, playerId);
                                       Panel::Open({from->name, [letter] { return letter->Rows(); }});
                                     }}}});
                 return rows;
               }});
}

// While a present is edited, message_->body still holds what the template had, so the body is
// written anew from gift_. This happens on a copy; the letter itself does not change.
OnlineMessage Letter::Finished() const {
  OnlineMessage message = *message_;
  if (gift_) message.body = ToJson(*gift_);
  return message;
}

std::vector<Panel::Row> Letter::Rows() {
  auto letter = shared_from_this();
  Place place = Place::Of(message_);
  auto field = [&](const char* name, const char* label) { return RecordForm::FieldRow(place, name, label); };
  std::vector<Panel::Row> rows{field("messageTarget", "To whom"), field("targetPlayerIds", "Players' ids"),
                               field("titleKey", "Title (key)"), field("descriptionKey", "Text (key)")};
  // With a present the body gets no field, because Finished would write over whatever was typed
  // there.
  if (gift_)
    rows.push_back(RecordForm::ValueRow("Present", Place::Of(gift_)));
  else
    rows.push_back(field("body", message_->messageType == OnlineMessageType::TYPE_URL ? "Address" : "Further words"));
  rows.push_back(field("deliveryDate", "From"));
  rows.push_back(field("dateOfExpiry", "Until"));
  rows.push_back(field("hasToShowAutomatically", "Opens by itself"));
  rows.push_back(field("hasToPushNotifications", "Also as a notification"));
  rows.push_back({"",
                  {},
                  {},
                  "",
                  {{"As he sees it",
                    [letter] {
                      Panel::Open({"Preview", [letter] { return letter->Preview(); }});
                    }},
                   {"Send", [letter] { letter->SendThis(); }}}});
  return rows;
}

// Reads the finished message back as the game would, instead of showing gift_ directly. A present
// that cannot be read or holds no rewards throws, and SendThis counts on that.
std::vector<Panel::Row> Letter::Preview() const {
  OnlineMessage message = Finished();
  std::vector<Panel::Row> rows{{VeltrinLocalization::Get(message.titleKey)},
                               {VeltrinLocalization::Get(message.descriptionKey)}};
  if (!gift_) {
    if (!message.body.empty()) rows.push_back({message.body});
    return rows;
  }
  auto content = OnlineMessagesController::ReadGift(message);
  if (!content || !content->HasRewards()) throw Cheats::Fault{"there is nothing in the present"};
  // The quantity is copied, since the content is gone by the time the row asks for its value.
  for (const auto& line : content->GetAllRewards())
    rows.push_back({line->kind->name, [quantity = line->quantity] { return std::to_string(quantity); }});
  return rows;
}

void Letter::SendThis() {
  // An empty key passes, so a letter may go without a title or a text; a key that is given must
  // have a text.
  for (const std::string& key : {message_->titleKey, message_->descriptionKey}) {
    Words::Key(key).Get();
    if (!key.empty() && Language::IsMissing(key)) throw Cheats::Fault{"there is no text with the key " + key};
  }
  // Called for its fault alone; the rows that it returns are dropped.
  if (gift_) Preview();  // with something inside
  StaffDesk::Get().Change(SendOnlineMessage{Finished(), requestId_}, [](const SendOnlineMessage::Answer& answer) {
    // The answer's 0 stands for no count at all and reads as "everybody"; 12 reads as "12
    // players".
    StaffDesk::Tell("Sent to " + (answer.players ? std::to_string(answer.players) + " players" : "everybody"));
  });
}

// Sends the message as it is, without the checks of SendThis, so the caller has to see to its
// texts and content. Each call draws a new id and is a request of its own.
void Letter::Send(const OnlineMessage& message) {
  StaffDesk::Get().Change(SendOnlineMessage{message, NewGuid()},
                          [](const auto&) { StaffDesk::Tell("The letter is on its way"); });
}
