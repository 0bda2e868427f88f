/*
 * A menu from which the staff sends a message template, or the contents of a shop offer as a
 * present. The two exclude each other: choosing a template clears the offer's id, and writing an
 * id clears the template. Both also put the players back to those the menu was opened with. The
 * rows follow from this state, and a template is looked up by its name whenever it is needed, so a
 * deleted one is simply not found.
 */
#include "devtools/staff/OnlineMessagesAdminMenu.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/OnlineMessageSceneNewMessageWindow.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/files/json.h"
#include "rules/rewards/gifts/GiftManager.h"

namespace {
// That an offer for a new class brings along.
constexpr std::pair<const char*, const char*> STATUES_OF_CLASSES[] = {
    {"_SS_FEMALE", "Statues/Fighter_Statue_SS_Female"},
    {"_TH_DUMB", "Statues/Fighter_Statue_TH_Dumb"},
    {"_TH_FEMALE", "Statues/Fighter_Statue_TH_Female"}};

// An entry of the list and not a template: SelectMessage turns it into an empty name.
const std::string NOTHING_SELECTED = "Select a Message";

// "TARGET_INDIVIDUAL": "INDIVIDUAL".
template <class E>
std::string ShortName(E value) {
  std::string name = EnumName(value);
  // Without an underscore, find gives npos, and npos + 1 is 0, so the whole name is returned.
  return name.substr(name.find('_') + 1);
}
}  // namespace

// Tries three readings of the id, in this order: the id of an offer, an offer's id with the number
// of one of its contents, and an offer's id with the ending of a class. "sale_2" is first sought
// as an offer of that name, and only then as the second content of "sale". The result is a copy,
// so the offer itself does not change.
std::optional<ChestReward::ChestRewardInfo> OnlineMessagesAdminMenu::GetOffer(
    const std::vector<GameOfferContent>& offers, const std::string& id) {
  auto contentOf = [&](const std::string& offerId, size_t number) -> std::optional<ChestReward::ChestRewardInfo> {
    // Numbers start at 1. A 0, which atoi gives for an ending that is no number, wraps around to
    // the largest size_t and so fails the comparison with Count().
    for (const GameOfferContent& offer : offers)
      if (offer.id == offerId && number - 1 < offer.Count()) return offer.At(number - 1);
    return std::nullopt;
  };
  if (auto whole = contentOf(id, 1)) return whole;
  // Finds the last two underscores, since the endings of classes have two parts: "sale_SS_FEMALE"
  // leads to the offer "sale". An underscore at the very start is not searched past, because last
  // - 1 would wrap and begin again from the end.
  size_t last = id.rfind('_'), before = last == std::string::npos || last == 0 ? last : id.rfind('_', last - 1);
  if (last == std::string::npos) return std::nullopt;
  if (auto one = contentOf(id.substr(0, last), size_t(std::atoi(id.c_str() + last + 1)))) return one;
  auto content = before == std::string::npos ? std::nullopt : contentOf(id.substr(0, before), 1);
  // The endings include their first underscore, which is also the one where the offer's id was cut
  // off.
  for (auto& [ending, path] : STATUES_OF_CLASSES)
    if (content && id.ends_with(ending)) content->guaranteeStatues.push_back({1, path, Rarity::R4});
  return content;
}

void OnlineMessagesAdminMenu::Open(const std::string& playerIds) {
  auto menu = std::make_shared<OnlineMessagesAdminMenu>();
  menu->given_ = menu->playerIds_ = playerIds;
  Panel::Open({"Messages", [menu] { return menu->Rows(); }});
}

// Also drops players typed for the former choice, so they do not get the next message by mistake.
void OnlineMessagesAdminMenu::SelectMessage(const std::string& name) {
  selectedMessage_ = name == NOTHING_SELECTED ? "" : name;
  messageOfferId_.clear();
  playerIds_ = given_;
}

// An empty id only clears the field, and the chosen template and the players stay.
void OnlineMessagesAdminMenu::SetOfferId(const std::string& id) {
  messageOfferId_ = id;
  if (id.empty()) return;
  selectedMessage_.clear();
  playerIds_ = given_;
}

OnlineMessage OnlineMessagesAdminMenu::CreateSelectedMessage(const std::string& playersIds) const {
  auto all = OnlineMessagingMenu::GetAllMessages();
  auto found = all.find(selectedMessage_);
  if (found == all.end()) throw Cheats::Fault{"choose a message first"};
  return OnlineMessagingMenu::Addressed(found->second, playersIds);
}

// Fetches the offers, finds the one that is meant and sends its contents in the body of the
// shipped "Present" message. The shared pointer is a token whose value is never read: the
// callbacks hold it and the menu only watches it, so sending is possible again once the last
// callback is gone, after a failure too.
void OnlineMessagesAdminMenu::SendOffer(const std::string& playerIds) {
  if (playerIds.empty()) throw Cheats::Fault{"write who gets it"};
  // Whoever waits for a slow server presses again, and the present would be there twice.
  if (!onItsWay_.expired()) throw Cheats::Fault{"it is on its way"};
  auto way = std::make_shared<bool>();  // goes with the last answer
  onItsWay_ = way;
  // The id is copied, because the field may change before the offers arrive.
  OfferConfiguratorScene::GetAllOffers([id = messageOfferId_, playerIds, way](const auto& offers) {
    auto offer = GetOffer(offers, id);
    if (!offer) throw Cheats::Fault{"there is no offer \"" + id + "\""};
    OnlineMessage message = OnlineMessagingMenu::ShippedMessages().at("Present");
    GiftContent content{.chestReward = *offer, .chestModelPath = GiftManager::CHEST};
    message.body = ToJson(content);
    // The callback does nothing but hold the token until the sending is over.
    OnlineMessagingMenu::Send(OnlineMessagingMenu::Addressed(message, playerIds), [way] {});
  });
}

// What the chosen template says, and to whom it can go.
void OnlineMessagesAdminMenu::AddSelected(std::vector<Panel::Row>& rows) {
  auto menu = shared_from_this();
  auto all = OnlineMessagingMenu::GetAllMessages();
  auto found = all.find(selectedMessage_);
  if (found == all.end()) return;
  const OnlineMessage& message = found->second;
  Panel::Row deeds;
  bool isForSome = message.messageTarget == OnlineMessageTarget::TARGET_INDIVIDUAL;
  // A message for single players goes to the sender as long as no ids are written, and to those
  // ids afterwards. A broadcast is sent with no ids at all. Any other target gets no button for
  // sending, just those for writing and deleting.
  if (isForSome && playerIds_.empty())
    deeds.buttons.push_back(
        {"To myself", [menu] { OnlineMessagingMenu::Send(menu->CreateSelectedMessage(OnlineMessagingMenu::MyId())); },
         "sendMessageToMyself"});
  else if (isForSome || message.messageTarget == OnlineMessageTarget::TARGET_BROADCAST)
    deeds.buttons.push_back({"Send",
                             [menu, isForSome] {
                               OnlineMessagingMenu::Send(
                                   menu->CreateSelectedMessage(isForSome ? menu->playerIds_ : ""));
                             },
                             "sendMessage"});
  deeds.buttons.push_back({"Write", [menu] {
                             auto letter = menu->CreateSelectedMessage(menu->playerIds_);
                             std::make_shared<OnlineMessagingMenu>(letter)->Open(menu->selectedMessage_);
                           }});
  deeds.buttons.push_back({"Delete",
                           [menu] {
                             // If the template can't be forgotten this throws, and the choice
                             // stays as it was.
                             if (!OnlineMessagingMenu::ForgetTemplate(menu->selectedMessage_))
                               throw Cheats::Fault{"it comes with the game"};
                             menu->SelectMessage("");
                           },
                           "deleteMessage"});
  rows.push_back(deeds);
  std::string kind = ShortName(message.messageType) + ", " + ShortName(message.messageTarget);
  if (message.hasToPushNotifications) kind += ", also as a notification";
  if (message.hasToShowAutomatically) kind += ", opens by itself";
  rows.push_back(Panel::Shows(
      "Kind", [kind] { return kind; }, "type"));
  // Shows each key together with its text in the current language, and leaves out keys that are
  // empty.
  for (auto [label, key] : {std::pair("Title", message.titleKey), std::pair("Text", message.descriptionKey),
                            std::pair("From whom", message.source)})
    if (!key.empty()) rows.push_back({std::string(label) + ": " + key + "\n" + VeltrinLocalization::Get(key)});
}

std::vector<Panel::Row> OnlineMessagesAdminMenu::Rows() {
  auto menu = shared_from_this();
  auto names = [] {
    std::vector<std::string> names{NOTHING_SELECTED};
    for (auto& [name, message] : OnlineMessagingMenu::GetAllMessages()) names.push_back(name);
    return names;
  };
  std::vector<Panel::Row> rows{Panel::Choice(
      "Message", "allMessages",
      [menu] { return menu->selectedMessage_.empty() ? NOTHING_SELECTED : menu->selectedMessage_; }, names,
      [menu](const std::string& name) { menu->SelectMessage(name); })};
  auto all = OnlineMessagingMenu::GetAllMessages();
  auto selected = all.find(selectedMessage_);
  // The field for the players is needed for a template to single players and for an offer, but not
  // for a broadcast.
  bool isForSome = selected != all.end() && selected->second.messageTarget == OnlineMessageTarget::TARGET_INDIVIDUAL;
  if (isForSome || !messageOfferId_.empty())
    rows.push_back({.label = "To these players",
                    .value = [menu] { return menu->playerIds_; },
                    .write = [menu](const std::string& text) { menu->playerIds_ = text; },
                    .hint = "their ids",
                    .name = "playerIds",
                    .isLive = true});
  AddSelected(rows);
  rows.push_back({.label = "An offer as a present",
                  .value = [menu] { return menu->messageOfferId_; },
                  .write = [menu](const std::string& text) { menu->SetOfferId(text); },
                  .hint = "the offer's id",
                  .name = "messageOfferId"});
  // As with templates, an offer can go to the sender alone until ids are written.
  if (!messageOfferId_.empty()) {
    if (playerIds_.empty())
      rows.push_back(
          {"", {}, {{"To myself", [menu] { menu->SendOffer(OnlineMessagingMenu::MyId()); }, "sendOfferTomyself"}}});
    else
      rows.push_back({"", {}, {{"Send", [menu] { menu->SendOffer(menu->playerIds_); }, "sendOffer"}}});
  }
  // The template just made becomes the chosen one, which clears an offer's id as well.
  auto create = [menu] {
    OnlineMessageSceneNewMessageWindow::Open([menu](const std::string& name) { menu->SelectMessage(name); });
  };
  auto writeByHand = [menu] {
    // Starts from the players the menu was opened with, not from those typed since. Without any,
    // the letter is a broadcast.
    OnlineMessage empty = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, menu->given_);
    if (menu->given_.empty()) empty.messageTarget = OnlineMessageTarget::TARGET_BROADCAST;
    empty.hasToPushNotifications = true;
    std::make_shared<OnlineMessagingMenu>(empty)->Open("Letter");
  };
  rows.push_back({"", {}, {{"New message", create, "newMessage"}, {"Write by hand", writeByHand}}});
  return rows;
}
