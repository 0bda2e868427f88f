/*
 * Fetches the player's messages from the server, keeps them in his game's log and carries out what
 * they can bring: a present or an earlier city. A check runs when a scene is initialized and at a
 * fixed interval; Register lets only unknown ids into the log and tells the listeners. What is
 * still open in a message follows from its type and its flags seen and actionPerformed, which
 * HasGift and HasCity read. ReadGift only works out a present, while TakeGift asks the server
 * first, then stores the present and sets the flags. RestoreCity replaces the whole game instead.
 */
#include "rules/messages/OnlineMessagesController.h"

#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/NewPlayer.h"
#include "data/player/UserInfo.h"
#include "data/social/Gift.h"
#include "data/social/OnlineMessageRecoveryData.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/codec/compression.h"
#include "engine/files/json.h"
#include "online/QevOnlineManager.h"
#include "rules/messages/server/MessageRequests.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/gifts/GiftManager.h"
#include "rules/shop/TarskShopItem.h"
#include "services/Backend.h"
#include "services/Services.h"

Ref<OnlineMessagesController> OnlineMessagesController::Instance;
Event<> OnlineMessagesController::OnMessagesChanged;
Event<const OnlineMessage&> OnlineMessagesController::OnMessageArrived;
Event<> OnlineMessagesController::OnCityRestored;

DESCRIBE(OnlineMessagesController) { type.Base<Component>(); }

namespace {
constexpr float SECONDS_BETWEEN_CHECKS = 300;
}  // namespace

void OnlineMessagesController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { ForceCheckForNewOnlineMessages(); });
  Every(SECONDS_BETWEEN_CHECKS, [this] { ForceCheckForNewOnlineMessages(); });
}

void OnlineMessagesController::ForceCheckForNewOnlineMessages() {
  if (!QevOnlineManager::IsOnline() || CurrentGame::isSpectator) return;
  Services::Get().backend.Ask(GetOnlineMessages{}, {this, [this](const auto& result) {
                                                      // A failed answer is dropped, as the next check asks
                                                      // for the whole list again.
                                                      if (result.IsSuccess()) Register(result.answer.messages);
                                                    }});
}

void OnlineMessagesController::Register(const std::vector<OnlineMessage>& messages) {
  // Tested again although the check did so before asking: the answer comes later, and by then the
  // game may be gone or spectating may have begun.
  if (!CurrentGame::gameData || CurrentGame::isSpectator) return;
  std::vector<Message> fresh;
  // The server repeats a message at each check for as long as it is valid, so the ids in the log
  // decide what is new.
  for (const OnlineMessage& message : messages)
    if (!CurrentGame::gameData->IsOnlineMessageAlreadyRegistered(message.id))
      fresh.push_back(std::make_shared<OnlineMessage>(message));
  if (fresh.empty()) return;
  CurrentGame::gameData->RegisterOnlineMessagesInLog(fresh);
  CurrentGame::gameData->RemoveExpiredMessages();
  SaveSoon();
  // Raised only when the log is complete and rid of what has expired, so that a listener calling
  // GetMessages or CountNew sees the final state. Three fresh messages raise OnMessageArrived
  // three times, but OnMessagesChanged once.
  for (const Message& message : fresh) OnMessageArrived.Raise(*message);
  OnMessagesChanged.Raise();
}

std::vector<OnlineMessagesController::Message> OnlineMessagesController::GetMessages() {
  return CurrentGame::gameData ? CurrentGame::gameData->GetOnlineMessagesLog() : std::vector<Message>();
}

int OnlineMessagesController::CountNew() {
  int count = 0;
  // A message adds 0 or 1: unseen with a present inside it still counts once, and a seen one goes
  // on counting until its present is taken or expires.
  if (CurrentGame::gameData)
    for (auto& [id, message] : CurrentGame::gameData->onlineMessagesLog) count += !message->seen || HasGift(*message);
  return count;
}

void OnlineMessagesController::MarkSeen(OnlineMessage& message) {
  bool waits = HasGift(message) || HasCity(message);
  // Nothing would change in these cases, so neither a save nor an event is spent on them. A
  // message that was seen with its present inside gets past this line once the present has
  // expired, and is then closed below.
  if (message.seen && (waits || message.actionPerformed)) return;
  message.seen = true;
  if (!waits) message.actionPerformed = true;  // also when its present has expired since he saw it first
  SaveSoon();
  OnMessagesChanged.Raise();
}

bool OnlineMessagesController::HasGift(const OnlineMessage& message) {
  // The server's clock decides, not the device's. At the very moment of expiry the present is
  // already gone.
  return message.messageType == OnlineMessageType::TYPE_GIFT && !message.actionPerformed &&
         CurrentGame::ServerTime() < message.dateOfExpiry;
}

namespace {
// What is sold for money, as a present: the game's own products, whatever a campaign sells under their names.
constexpr const char* OFFER_GIFT = "OfferGift";
constexpr int MOST_OF_AN_OFFER = 100;

std::vector<ChestReward::ChestRewardInfo> ChestsOf(const GiftContent& content) {
  const std::vector<TarskShopItem>& products = TarskShopItem::GetAll();
  // The chest described in the present itself comes first, even when it is empty; the offers are
  // added behind it.
  std::vector<ChestReward::ChestRewardInfo> chests{content.chestReward};
  for (const Gift& gift : content.concreteGifts) {
    if (gift.type != OFFER_GIFT) continue;
    // A quantity of 3 adds the product's chest three times, 250 adds it 100 times, and a negative
    // one not at all. An unknown product is logged and the rest of the present still counts.
    auto offer = std::ranges::find(products, gift.name, &TarskShopItem::inGameItemName);
    if (offer != products.end())
      chests.insert(chests.end(), size_t(std::clamp(gift.quantity, 0, MOST_OF_AN_OFFER)), *offer);
    else
      Log::Error("[ERROR] Gift: {0} not found", gift.name);
  }
  return chests;
}
}  // namespace

// Stores nothing and leaves the message as it is, so it can be called just to show the present. It
// needs a loaded game for the fighters' level, and gives null when the body can't be read or
// nothing in it yields a reward.
OnlineMessagesController::Bundle OnlineMessagesController::ReadGift(const OnlineMessage& message) {
  GiftContent content;
  std::string fault;
  if (!FromJson(message.body, content, &fault)) {
    Log::Error("[ERROR] The present of message {0} can't be read: {1}", message.id, fault);
    return nullptr;
  }
  // The seed depends on the id alone, so showing the letter and taking its present start from the
  // same one.
  SeededDraws draws(Crc32(message.id));  // the letter shows what it brings
  std::vector<Gift> gifts = content.concreteGifts;
  // Offers are not plain gifts: ChestsOf turns them into chests, so they must not reach
  // GiftManager as well.
  std::erase_if(gifts, [](const Gift& gift) { return gift.type == OFFER_GIFT; });
  std::string words = VeltrinLocalization::Get(message.titleKey);
  Bundle present = gifts.empty() ? nullptr : GiftManager::Instance().CreateGiftRegistry(words, gifts);
  // A present may consist of chests only; they need an empty registry to be merged into.
  if (!present) present = std::make_shared<RewardsRegistry>();
  present->isAGift = true;
  present->msg = words;
  int level = CurrentGame::gameData->GetFightersTweakedMetalevel();
  // An invalid chest is left out without spoiling the others. GenerateReward is told not to store,
  // because TakeGift stores the merged present as a whole.
  for (const ChestReward::ChestRewardInfo& chest : ChestsOf(content))
    if (ChestRewardGenerator::AreValid(chest))
      present->Merge(*ChestRewardGenerator::GenerateReward(chest, level, "", false, false));
  if (!content.chestModelPath.empty()) present->chestPath = content.chestModelPath;
  return present->HasRewards() ? present : nullptr;
}

// Answers null when offline, refused by the server, already taken or unreadable. The flags are
// then untouched, so a present that is still valid can be tried again.
void OnlineMessagesController::TakeGift(const std::string& messageId, Reply<Bundle> answer) {
  if (!QevOnlineManager::IsOnline()) return answer(nullptr);
  auto take = [messageId, answer](const BackendResult<ConsumeMessage::Answer>& result) {
    // Looked up by id only now, since the log may have changed while the server was asked. After
    // two quick taps both requests can succeed, but the second answer finds actionPerformed set
    // and gives nothing.
    Message message = CurrentGame::gameData ? CurrentGame::gameData->GetOnlineMessage(messageId) : nullptr;
    Bundle gift = result.IsSuccess() && message && HasGift(*message) ? ReadGift(result.answer.message) : nullptr;
    if (!gift) return answer(nullptr);
    gift->StoreInPendingRewards(false);
    message->seen = message->actionPerformed = true;
    SaveSoon("Message Gift");
    OnMessagesChanged.Raise();
    answer(gift);
  };
  Services::Get().backend.Ask(ConsumeMessage{messageId}, {&*Instance, take});
}

bool OnlineMessagesController::HasCity(const OnlineMessage& message) {
  // Unlike a present, a city has no expiry here: it stays on offer until it has been restored.
  return message.messageType == OnlineMessageType::TYPE_RECOVERY_DATA && !message.actionPerformed;
}

bool OnlineMessagesController::BeginsAnew(const OnlineMessage& message) {
  OnlineMessageRecoveryData city;
  return HasCity(message) && FromJson(message.body, city) && city.IsReset();
}

bool OnlineMessagesController::RestoreCity(OnlineMessage& message) {
  OnlineMessageRecoveryData city;
  std::string fault;
  if (!HasCity(message) || !FromJson(message.body, city, &fault) || !city.CanBeSent()) {
    Log::Error("[ERROR] The city in message {0} can't be read: {1}", message.id, fault);
    return false;
  }
  // Set before the game is replaced, because the new game is made from the current one and has to
  // find the message already used.
  message.seen = message.actionPerformed = true;  // the restored game knows the message, too
  if (city.IsReset()) {
    CurrentGame::User()->ResetForOnline();
    GameRecovery::Replace(MakeNewGameInPlaceOf(*CurrentGame::gameData), "RECOVERY");
  } else if (!GameRecovery::DeserializeAndReload(city.d, nullptr, &fault)) {
    Log::Error("[ERROR] The city in message {0} can't be restored: {1}", message.id, fault);
    // Taken back so that the city can be tried again; the message stays seen.
    message.actionPerformed = false;
    return false;
  }
  OnCityRestored.Raise();
  return true;
}
