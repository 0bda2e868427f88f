#include "devtools/staff/OnlineMessagesAdminMenu.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignsManagementScene.h"
#include "devtools/staff/OfferEditor.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/files/json.h"

namespace {
// That an offer for a new class brings along.
constexpr std::pair<const char*, const char*> STATUES_OF_CLASSES[] = {
    {"_SS_FEMALE", "Statues/Fighter_Statue_SS_Female"},
    {"_TH_DUMB", "Statues/Fighter_Statue_TH_Dumb"},
    {"_TH_FEMALE", "Statues/Fighter_Statue_TH_Female"}};

void SendAs(const OnlineMessage& message, const std::string& playerIds) {
  auto letter = std::make_shared<OnlineMessagingMenu>(OnlineMessagingMenu::Addressed(message, playerIds));
  // Each press is a letter of its own: a question keeps a double one from giving twice. Letters to all ask by
  // themselves.
  if (playerIds == CurrentGame::UserId() || message.messageTarget == OnlineMessageTarget::TARGET_BROADCAST)
    letter->SendMessageButtonListener();
  else
    Panel::Confirm("Send it to " + playerIds + "?", [letter] { letter->SendMessageButtonListener(); });
}

// Each server has players of its own.
std::string MyId() {
  if (StaffDesk::Get().IsPreview() != StaffDesk::ServerHere().IsPreview())
    throw Cheats::Fault{"you play on the other server: write from there, or to somebody's id"};
  return CurrentGame::UserId();
}

// "TARGET_INDIVIDUAL": "INDIVIDUAL".
template <class E>
std::string ShortName(E value) {
  std::string name = EnumName(value);
  return name.substr(name.find('_') + 1);
}
}  // namespace

std::optional<ChestReward::ChestRewardInfo> OnlineMessagesAdminMenu::GetOffer(const std::vector<ShopOfferRule>& offers,
                                                                              const std::string& id) {
  auto contentOf = [&](const std::string& offerId, size_t number) -> std::optional<ChestReward::ChestRewardInfo> {
    for (const ShopOfferRule& offer : offers)
      if (auto contents = OfferEditor::ContentsOf(offer); offer.id == offerId && number - 1 < contents.size())
        return contents[number - 1];
    return std::nullopt;
  };
  if (auto whole = contentOf(id, 1)) return whole;
  for (auto& [ending, path] : STATUES_OF_CLASSES)
    if (id.ends_with(ending))
      if (auto content = contentOf(id.substr(0, id.size() - std::string_view(ending).size()), 1)) {
        content->guaranteeStatues.push_back({1, path, Rarity::R4});
        return content;
      }
  size_t at = id.rfind('_');
  return at == std::string::npos ? std::nullopt : contentOf(id.substr(0, at), size_t(std::atoi(id.c_str() + at + 1)));
}

void OnlineMessagesAdminMenu::Open(const std::string& playerIds) {
  auto menu = std::make_shared<OnlineMessagesAdminMenu>();
  menu->playerIds_ = playerIds;
  Panel::Open({"Messages", [menu] { return menu->Rows(); }});
}

void OnlineMessagesAdminMenu::SendOffer(const std::string& playerIds) {
  if (playerIds.empty()) throw Cheats::Fault{"write who gets it"};
  CampaignsManagementScene::Load([id = messageOfferId_, playerIds](auto campaigns) {
    auto offer = GetOffer(campaigns->Offers(), id);
    if (!offer) throw Cheats::Fault{"no campaign makes the offer \"" + id + "\""};
    OnlineMessage message = OnlineMessagingMenu::GetAllMessages().at("Present");
    GiftContent content{.chestReward = *offer, .chestModelPath = "Gift_Chest"};
    message.body = ToJson(content);
    SendAs(message, playerIds);
  });
}

Panel::Row OnlineMessagesAdminMenu::TemplateRow(const std::string& name, const OnlineMessage& message) {
  auto menu = shared_from_this();
  Panel::Row row{name,
                 [text = ShortName(message.messageType) + ", " + ShortName(message.messageTarget)] { return text; }};
  bool isForSome = message.messageTarget == OnlineMessageTarget::TARGET_INDIVIDUAL;
  row.buttons = {
      {"Write",
       [=] {
         std::make_shared<OnlineMessagingMenu>(OnlineMessagingMenu::Addressed(message, menu->playerIds_))->Open(name);
       }},
      {"To myself", [=] { SendAs(message, MyId()); }, "sendMessageToMyself"}};
  if (isForSome ? !playerIds_.empty() : message.messageTarget == OnlineMessageTarget::TARGET_BROADCAST)
    row.buttons.push_back({"Send", [=] { SendAs(message, menu->playerIds_); }, "sendMessage"});
  return row;
}

std::vector<Panel::Row> OnlineMessagesAdminMenu::Rows() {
  auto menu = shared_from_this();
  std::vector<Panel::Row> rows{{.label = "To these players",
                                .value = [menu] { return menu->playerIds_; },
                                .write = [menu](const std::string& text) { menu->playerIds_ = text; },
                                .hint = "their ids",
                                .name = "playerIds"}};
  for (auto& [name, message] : OnlineMessagingMenu::GetAllMessages()) rows.push_back(TemplateRow(name, message));
  rows.push_back({.label = "An offer as a present",
                  .value = [menu] { return menu->messageOfferId_; },
                  .buttons = {{"To myself", [menu] { menu->SendOffer(MyId()); }, "sendOfferTomyself"},
                              {"Send", [menu] { menu->SendOffer(menu->playerIds_); }, "sendOffer"}},
                  .write = [menu](const std::string& text) { menu->messageOfferId_ = text; },
                  .hint = "the offer's id",
                  .name = "messageOfferId"});
  rows.push_back({"",
                  {},
                  {{"New message",
                    [menu] {
                      OnlineMessage empty =
                          OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, menu->playerIds_);
                      std::make_shared<OnlineMessagingMenu>(empty)->Open("New message");
                    },
                    "newMessage"}}});
  return rows;
}
