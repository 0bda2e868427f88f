/*
 * Lets the staff write a letter, check it and send it, starting from templates that were shipped
 * or kept during this run. A letter holds the message itself and, for a present or a clan action,
 * a separate record read from the body. The pages edit that record, and Finished writes it back
 * into a copy of the message whenever the whole is needed. Sending goes through Checked, then to
 * StaffDesk; the answer reaches HasSent, which turns the letter into a new one. Send does the same
 * without a page, and remembers unanswered letters so that a repetition reuses the first.
 */
#include "devtools/staff/OnlineMessagingMenu.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/Recipe.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/codec/compression.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/messages/server/StaffMessages.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/gifts/GiftManager.h"
#include "rules/shop/TarskShopItem.h"
#include "windows/messages/OnlineMessagesWindow.h"

namespace {
// All that can be sent, by the names that the player's game knows.
std::vector<Gift> GetPossibleGifts() {
  // The fixed table comes first, then resource kinds, then the rewards in the folders of the gift
  // types, and last the items.
  std::vector<Gift> all;
  for (const auto& known : OnlineGiftMessageSO::GetAllGifts()) all.push_back(known.ToGift());
  // Leaves out a kind whose type and name are both in the fixed table already: a resource named
  // "Hard Reward" is not listed again. The count is taken before anything is added, so the search
  // covers the table's entries alone.
  auto add = [&, knownOnes = all.size()](const std::string& type, const RewardSO& kind) {
    auto isKnown = [&](const Gift& gift) { return gift.type == type && gift.name == kind.name; };
    if (std::none_of(all.begin(), all.begin() + int64_t(knownOnes), isKnown)) all.push_back({type, kind.name, 1, ""});
  };
  // Some values of the enum may have no reward of their own; those are skipped.
  for (auto& [name, number] : TypeOf<ResourceTypes>().names)
    if (const ResourceReward* kind = ResourceReward::KindOf(static_cast<ResourceTypes>(number)))
      add("ResourceGift", *kind);
  for (const GiftManager::GiftType& type : GiftManager::Instance().giftTypes)
    if (!type.resourcesFolder.empty())
      for (const RewardSO* kind : Assets::LoadAll<RewardSO>(type.resourcesFolder)) add(type.id, *kind);
  // Items go by their path instead of a name, under one special type.
  for (const EquipableItemPrefab* item : QevEquipableItemManager::Instance().GetAllWeaponsAndItems())
    all.push_back({GiftManager::SPECIAL_GIFT_TYPE_FOR_ITEMS, item->path, 1, ""});
  return all;
}

// Taking a gift appends it to the content shared with the page before, then goes back there. Each
// button owns a copy of its gift, because the list it came from is gone once the rows are made.
Panel ChooseGift(std::shared_ptr<GiftContent> content) {
  return {
      "Add a gift", [content] {
        std::vector<Panel::Row> rows;
        for (const Gift& gift : GetPossibleGifts())
          rows.push_back({gift.name, [type = gift.type] { return type; }, {{"Take", [content, gift] {
                                                                              content->concreteGifts.push_back(gift);
                                                                              Panel::Back();
                                                                            }}}});
        return rows;
      }};
}

// What is sold for money, as a present.
Panel::Row ProductRow(std::shared_ptr<GiftContent> content, const std::string& label, const TarskShopItem& product) {
  // Replaces the whole chest, whatever was in it, and its looks as well. The product is captured
  // by copy, so the button does not depend on the list of the shop.
  return {label, [name = product.GetName()] { return name; }, {{"Take", [content, product] {
                                                                  content->chestReward = product;
                                                                  content->chestModelPath = product.chest;
                                                                  Panel::Back();
                                                                }}}};
}
void ChooseProduct(std::shared_ptr<GiftContent> content) {
  Panel::Open({"A product of the shop", [content] {
                 std::vector<Panel::Row> rows;
                 for (const TarskShopItem& product : TarskShopItem::GetAll())
                   rows.push_back(ProductRow(content, product.inGameItemName, product));
                 return rows;
               }});
}
void ChooseOffer(std::shared_ptr<GiftContent> content) {
  // The panel opens only when the offers arrive. Both the callback and the panel hold the content,
  // so it lives on even if the letter's page is closed meanwhile.
  OfferConfiguratorScene::GetAllOffers([content](const OfferConfiguratorScene::Offers& offers) {
    StaffDesk::Open({"An offer", [content, offers] {
                       std::vector<Panel::Row> rows;
                       // An offer can hold several recipes, and each gets its own row. The first
                       // has the plain name and the others a number counted from 1: for i = 1 the
                       // label ends in " 2".
                       for (const GameOfferContent& offer : offers)
                         for (size_t i = 0; i < offer.Count(); ++i)
                           rows.push_back(
                               {OfferConfiguratorScene::NameOf(offer) + (i ? " " + std::to_string(i + 1) : ""),
                                {},
                                {{"Take", [content, recipe = offer.At(i)] {
                                    // Unlike a product of the shop, an offer leaves chestModelPath
                                    // as it was.
                                    content->chestReward = recipe;
                                    Panel::Back();
                                  }}}});
                       if (rows.empty()) rows.push_back({"There is none"});
                       return rows;
                     }});
  });
}

Panel PresentPage(std::shared_ptr<GiftContent> content) {
  return {"Present", [content] {
            std::vector<Panel::Row> rows;
            Place gifts = Place::Of(content).Field("concreteGifts");
            // Of a gift that is already in the present only the quantity can be edited; its name
            // serves as the label.
            for (size_t i = 0; i < content->concreteGifts.size(); ++i) {
              rows.push_back(RecordForm::FieldRow(gifts.Item(i), "quantity", content->concreteGifts[i].name));
              rows.back().buttons.push_back({"Remove", [content, i] {
                                               auto& all = content->concreteGifts;
                                               // The index was fixed when the row was made, and the
                                               // list may have become shorter since, so it is
                                               // checked again before erasing.
                                               if (i < all.size()) all.erase(all.begin() + int64_t(i));
                                             }});
            }
            rows.push_back({"",
                            {},
                            {{"Add a gift", [content] { Panel::Open(ChooseGift(content)); }},
                             {"A product of the shop", [content] { ChooseProduct(content); }},
                             {"An offer", [content] { ChooseOffer(content); }}}});
            rows.push_back({"And in a chest"});
            // The recipe's rows ask for the chest through a function that holds the content, so
            // the pointer it returns has an owner as long as those rows exist.
            for (Panel::Row& row : Recipe::Rows([content] { return &content->chestReward; }))
              rows.push_back(std::move(row));
            rows.push_back(RecordForm::FieldRow(Place::Of(content), "chestModelPath", "Its looks"));
            return rows;
          }};
}
OnlineMessagingMenu::Templates keptTemplates;  // made here, while the game runs
}  // namespace

// Leaves the dates and the recipients' ids unset; Addressed fills in the dates, and the id when
// there is one.
OnlineMessage OnlineMessagingMenu::Write(const OnlineMessagesSO& from) {
  OnlineMessage message;
  message.messageType = from.messageType;
  message.messageTarget = from.messageTarget;
  message.titleKey = from.titleKey;
  message.descriptionKey = from.messageKey;
  message.source = from.sourceKey;
  message.hasToPushNotifications = from.hasToPushNotifications;
  message.hasToShowAutomatically = from.hasToShowAuto;
  message.body = from.GenerateJson();
  return message;
}

// A name that was kept before gets the new message in place of the old.
void OnlineMessagingMenu::KeepTemplate(const std::string& name, const OnlineMessage& message) {
  keptTemplates[name] = message;
}
// False if nothing was kept under that name. If a shipped template has the same name, it shows
// again in GetAllMessages afterwards.
bool OnlineMessagingMenu::ForgetTemplate(const std::string& name) { return keptTemplates.erase(name) > 0; }

// Kept templates are laid over the shipped ones, so one with the same name hides the shipped one
// without changing it.
OnlineMessagingMenu::Templates OnlineMessagingMenu::GetAllMessages() {
  Templates all = ShippedMessages();
  for (auto& [name, message] : keptTemplates) all[name] = message;
  return all;
}
OnlineMessagingMenu::Templates OnlineMessagingMenu::ShippedMessages() {
  Templates all;
  for (const OnlineMessagesSO* from : Assets::LoadAll<OnlineMessagesSO>("MessageTemplates"))
    all[from->name] = Write(*from);
  return all;
}

// The dates are replaced in either case, so an old template does not go out expired. With an empty
// id the target of the template stays as it is; HasSent relies on this to renew the dates alone.
OnlineMessage OnlineMessagingMenu::Addressed(OnlineMessage message, const std::string& playerId) {
  OnlineMessage fresh = OnlineMessagingMenu::MakeMessage(message.messageType, playerId);
  message.deliveryDate = fresh.deliveryDate;
  message.dateOfExpiry = fresh.dateOfExpiry;
  if (playerId.empty()) return message;
  message.messageTarget = fresh.messageTarget;
  message.targetPlayerIds = playerId;
  return message;
}

OnlineMessage OnlineMessagingMenu::MakeMessage(OnlineMessageType type, const std::string& playerId) {
  OnlineMessage message;
  message.messageType = type;
  message.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  message.targetPlayerIds = playerId;
  message.source = SOURCE;
  // Counted from the server's clock, not the device's: a message made on a Monday at 10:00 expires
  // the next Monday at 10:00.
  message.deliveryDate = CurrentGame::ServerTime();
  message.dateOfExpiry = message.deliveryDate.AddDays(DAYS_VALID);
  return message;
}

OnlineMessagingMenu::OnlineMessagingMenu(const OnlineMessage& message)
    : message_(std::make_shared<OnlineMessage>(message)), letterId_(NewGuid()) {
  // The body has to be read before settled_ is taken. Finished writes the record out anew, and
  // that text may differ from the original body; comparing with the original would make an
  // untouched letter look changed.
  ReadBody();
  settled_ = ToJson(Finished());
}

namespace {
// What only one kind of letter holds; none in the others.
template <class T>
void ReadRecord(std::shared_ptr<T>& record, const OnlineMessage& message, OnlineMessageType kind) {
  // Does nothing while the record already fits the kind, so edits survive though this runs each
  // time the rows are built. When the kind changes, the record is dropped or made afresh from the
  // body in the message.
  bool holdsOne = message.messageType == kind;
  if (holdsOne == bool(record)) return;
  record = holdsOne ? std::make_shared<T>() : nullptr;
  if (record) FromJson(message.body, *record);
}
}  // namespace

// A message has one type, so at most one of the two records exists afterwards; Rows and Finished
// count on that.
void OnlineMessagingMenu::ReadBody() {
  ReadRecord(gift_, *message_, OnlineMessageType::TYPE_GIFT);
  ReadRecord(clanAction_, *message_, OnlineMessageType::TYPE_CLAN_ACTION);
}

// The rows function shares ownership of the letter, while unsent has only a plain pointer and
// relies on that share. An empty text from unsent means that nothing differs from settled_. Needs
// a letter owned by a shared_ptr, as shared_from_this does.
void OnlineMessagingMenu::Open(const std::string& title) {
  Panel::Open({.title = title,
               .rows = [letter = shared_from_this()] { return letter->Rows(); },
               .unsent = [this] { return ToJson(Finished()) == settled_ ? "" : "This letter is"; }});
}

Panel::Row OnlineMessagingMenu::KeepRow() {
  // Shared by the text field, which writes it, and the button, which reads it.
  auto name = std::make_shared<std::string>();
  return {"Keep as a template",
          {},
          {{"Keep",
            [letter = shared_from_this(), name] {
              if (name->empty()) throw Cheats::Fault{"give it a name"};
              KeepTemplate(*name, letter->Finished());
              // What is kept counts as settled, so the page no longer reports it as unsent. No
              // checks run here: an unfinished letter can be kept too.
              letter->settled_ = ToJson(letter->Finished());
              StaffDesk::Tell("It is among the templates until the game is closed");
            }}},
          [name](const std::string& text) { *name = text; },
          "its name"};
}

// Works on a copy, so the body in message_ stays as it was while a record is edited. Whoever needs
// the letter as a whole must call this and not read message_ directly.
OnlineMessage OnlineMessagingMenu::Finished() const {
  OnlineMessage message = *message_;
  if (gift_) message.body = ToJson(*gift_);
  if (clanAction_) message.body = ToJson(*clanAction_);
  return message;
}

std::vector<Panel::Row> OnlineMessagingMenu::Rows() {
  // The kind may have been changed on the page since the last time, and the rows below depend on
  // which record exists.
  ReadBody();
  auto letter = shared_from_this();
  Place place = Place::Of(message_);
  // A row edits the field called name but is itself known by control if one is given:
  // "messageType" appears as "messageTypeDropdown".
  auto field = [&](const char* name, const char* label, const char* control = "") {
    Panel::Row row = RecordForm::FieldRow(place, name, label);
    row.name = *control ? control : name;
    return row;
  };
  std::vector<Panel::Row> rows{field("messageType", "Kind", "messageTypeDropdown"),
                               field("messageTarget", "To whom", "messageTargetDropdown")};
  // Shows only the field that the chosen target uses; a broadcast needs none.
  switch (message_->messageTarget) {
    case OnlineMessageTarget::TARGET_BROADCAST:
      break;
    case OnlineMessageTarget::TARGET_GROUP:
      rows.push_back(field("targetGroupId", "Id of their clan", "groupId"));
      break;
    case OnlineMessageTarget::TARGET_INDIVIDUAL:
      rows.push_back(field("targetPlayerIds", "Players' ids", "playerIds"));
      break;
    case OnlineMessageTarget::TARGET_CUSTOM:
      rows.push_back(field("customTargetQuery", "Whose profile fits"));
      rows.back().hint = "lvl>=5 country=ES";
      break;
  }
  rows.push_back(field("titleKey", "Title (key)"));
  rows.push_back(field("descriptionKey", "Text (key)"));
  rows.push_back(field("source", "From whom (key)"));
  if (clanAction_)
    for (auto [name, label] : {std::pair("actionType", "What was done"), std::pair("clanMemberDoAction", "By whom"),
                               std::pair("clanName", "Clan")})
      rows.push_back(RecordForm::FieldRow(Place::Of(clanAction_), name, label));
  else if (gift_)
    rows.push_back({"Present",
                    [gift = gift_] { return Counted(gift->concreteGifts.size(), "gift"); },
                    {{"Open", [gift = gift_] { Panel::Open(PresentPage(gift)); }}}});
  else
    rows.push_back(
        field("body", message_->messageType == OnlineMessageType::TYPE_URL ? "Address" : "Further words", "jsonBody"));
  rows.push_back(field("isScheduled", "Sent later", "isScheduledToggle"));
  // Offered only for a scheduled letter, since Checked sets the delivery of the others to the
  // moment of sending.
  if (message_->isScheduled) rows.push_back(DateRow("From", "deliveryDate", &OnlineMessage::deliveryDate));
  rows.push_back(DateRow("Until", "dateOfExpiry", &OnlineMessage::dateOfExpiry));
  rows.push_back(field("hasToShowAutomatically", "Opens by itself", "hasToShowAutomaticallyToggle"));
  rows.push_back(field("hasToPushNotifications", "Also as a notification", "hasToPushNotificationsToggle"));
  rows.push_back({"",
                  {},
                  {{"As he sees it", [letter] { letter->Preview(); }},
                   {"Only to the player here", [letter] { letter->TryOut(); }},
                   {"Send", [letter] { letter->SendMessageButtonListener(); }, "sendMessageButton"}}});
  rows.push_back(KeepRow());
  return rows;
}

namespace {
constexpr const char* HOW_DATES_ARE_WRITTEN = "write day/month/year hour:minute:second";
}

// What can't be read stays there to be put right.
Panel::Row OnlineMessagingMenu::DateRow(const char* label, const char* name, DateTime OnlineMessage::*date) {
  // The member pointer picks the date to edit, and name is also its key in unread_, which Checked
  // looks up by the same words. The functions keep label and name as bare pointers, so callers
  // must pass texts that live on, such as literals.
  auto letter = shared_from_this();
  return {.label = label,
          .value =
              [=] {
                // A text that could not be read is shown again in place of the stored date, which
                // still holds its last good value.
                auto unread = letter->unread_.find(name);
                if (unread != letter->unread_.end()) return unread->second;
                return ((*letter->message_).*date).ToLocal().Format(DATE_FORM);
              },
          .write =
              [=](const std::string& text) {
                auto read = DateTime::Parse(text, DATE_FORM);
                if (!read) {
                  letter->unread_[name] = text;
                  throw Cheats::Fault{HOW_DATES_ARE_WRITTEN};
                }
                letter->unread_.erase(name);
                // The text is in local time, so the date must be marked as such before ToUtc: two
                // hours ahead of UTC, 14:00:00 is stored as 12:00:00.
                read->kind = DateKind::Local;
                (*letter->message_).*date = read->ToUtc();
              },
          .hint = "day/month/year hour:minute:second",
          .name = name};
}

namespace {
// Players' games open no others.
bool IsLink(std::string_view address) {
  constexpr std::string_view STARTS[] = {"https://", "http://", "mailto:"};
  return std::ranges::any_of(STARTS, [&](auto start) { return address.starts_with(start) && address != start; });
}
}  // namespace

void OnlineMessagingMenu::CheckBody() const {
  if (message_->messageType == OnlineMessageType::TYPE_URL && !IsLink(message_->body))
    throw Cheats::Fault{"write the whole address: \"https://...\""};
  if (clanAction_ && (clanAction_->clanName.empty() || clanAction_->clanMemberDoAction.empty()))
    throw Cheats::Fault{"write who did it, and in which clan"};
  // The remaining checks concern presents alone.
  if (!gift_) return;
  for (const Gift& gift : gift_->concreteGifts)
    if (gift.quantity < 1) throw Cheats::Fault{"there is less than one of " + gift.name};
  if (!ChestRewardGenerator::AreValid(gift_->chestReward)) throw Cheats::Fault{"the chest holds what nobody knows"};
  // Finished writes the present out and ReadGift reads it back, so the last check judges the body
  // as it will be sent, not the record on the page.
  auto content = OnlineMessagesController::ReadGift(Finished());
  if (!content || !content->HasRewards()) throw Cheats::Fault{"there is nothing in the present"};
}

void OnlineMessagingMenu::Preview() const {
  // Calls CheckBody and not Checked, so a letter with a past date can still be looked at. The
  // window gets a copy of its own.
  CheckBody();
  auto letter = std::make_shared<OnlineMessage>(Finished());
  letter->id = letterId_;
  QevWindow::Of<OnlineMessagesAndSocialWindow>().Show(letter);
}

OnlineMessage OnlineMessagingMenu::Checked() const {
  // Returns the message ready to send; the letter itself is not changed. An unreadable delivery
  // date matters only if the letter is scheduled.
  OnlineMessage message = Finished();
  if (unread_.contains("dateOfExpiry") || (message.isScheduled && unread_.contains("deliveryDate")))
    throw Cheats::Fault{HOW_DATES_ARE_WRITTEN};
  DateTime now = CurrentGame::ServerTime();
  // A scheduled time that has passed becomes now, so such a letter goes out at once.
  message.deliveryDate = message.isScheduled ? std::max(message.deliveryDate, now) : now;
  if (message.dateOfExpiry <= now)
    throw Cheats::Fault{"'Expiration Date' is a past date. You are trying to deliver an expired message."};
  // Can only apply to scheduled letters, for instance one that expires tonight but is to be
  // delivered tomorrow.
  if (message.dateOfExpiry <= message.deliveryDate)
    throw Cheats::Fault{"'Delivery Date is later than Expiration Date. You are trying to deliver an expired message."};
  CheckBody();
  return message;
}

// Until an answer comes the same letter is sent once, however often it is pressed. Then the next one is another.
void OnlineMessagingMenu::SendMessageButtonListener(std::function<void()> then) {
  // Throws before anything is sent. The request id below joins letterId_ with a checksum of the
  // text, so pressing again without a change repeats the id, while an edited letter gets another.
  OnlineMessage message = Checked();
  // As it is written: what is checked also depends on the time of day.
  std::string written = ToJson(Finished()), requestId = letterId_ + "-" + std::to_string(Crc32(written));
  // Holds the letter until the answer comes, even if its page has been closed, and the text as it
  // was sent, for HasSent to compare.
  auto sent = [letter = shared_from_this(), written, then](const SendOnlineMessage::Answer& answer) {
    Log::Info("[SendMessageButtonListener] True");
    letter->HasSent(written);
    StaffDesk::Tell("Sent to " + (answer.players ? Counted(size_t(answer.players), "player") : "everybody"));
    then();
  };
  // A failure is only logged and letterId_ stays, so the next attempt with the same text carries
  // the same request id.
  StaffDesk::Get().Change(SendOnlineMessage{message, requestId}, sent,
                          [] { Log::Info("[SendMessageButtonListener] False"); });
}

void OnlineMessagingMenu::HasSent(const std::string& written) {
  // Has to be compared before the dates are renewed below, which would change the text. If the
  // letter was edited while the answer was on its way, settled_ becomes what was sent, and the
  // edits still count as unsent.
  bool isUnchanged = ToJson(Finished()) == written;
  letterId_ = NewGuid();
  // Gives an unscheduled letter a new term of DAYS_VALID from now, in place of the expiry it had;
  // its recipients stay.
  if (!message_->isScheduled) *message_ = Addressed(*message_, "");
  settled_ = isUnchanged ? ToJson(Finished()) : written;
}

// Each server has players of its own.
std::string OnlineMessagingMenu::MyId() {
  // An id from the server played on would mean nothing, or somebody else, on the one the desk
  // writes to.
  if (StaffDesk::Get().IsPreview() != StaffDesk::ServerHere().IsPreview())
    throw Cheats::Fault{"you play on the other server: write from there, or to somebody's id"};
  return CurrentGame::UserId();
}

// The recipient is replaced only in the checked copy, which goes out as a letter of its own
// through Send. The letter on the page keeps its id and its unsent state.
void OnlineMessagingMenu::TryOut() {
  OnlineMessage message = Checked();
  message.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  message.targetPlayerIds = MyId();
  Send(message);
}

void OnlineMessagingMenu::Send(const OnlineMessage& message, std::function<void()> then) {
  static std::map<std::string, std::shared_ptr<OnlineMessagingMenu>> unanswered;  // by what they say, on one day
  OnlineMessage words = message;
  // Only the day of delivery counts, and the expiry not at all, because both move with the clock.
  // The same words at 10:00 and again at 10:05 get one name, so the second call finds the first
  // letter and repeats its request id.
  words.deliveryDate = message.deliveryDate.Date();
  words.dateOfExpiry = {};
  std::string name = ToJson(words);
  auto& letter = unanswered[name];
  if (!letter) letter = std::make_shared<OnlineMessagingMenu>(message);
  // The entry is removed once an answer comes, so the same words sent later make a new letter.
  // After a failure it stays for the next attempt.
  letter->SendMessageButtonListener([name, then] {
    unanswered.erase(name);
    then();
  });
}
