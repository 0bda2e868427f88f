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
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "online/QevOnlineManager.h"
#include "rules/messages/server/MessageRequests.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/gifts/GiftManager.h"
#include "services/Backend.h"
#include "services/Services.h"

Ref<OnlineMessagesController> OnlineMessagesController::Instance;
Event<> OnlineMessagesController::OnMessagesChanged;
Event<const OnlineMessage&> OnlineMessagesController::OnMessageArrived;
Event<> OnlineMessagesController::OnCityRestored;

DESCRIBE(OnlineMessagesController) { type.Base<Component>(); }

namespace {
constexpr float SECONDS_BETWEEN_CHECKS = 300;
bool IsOnline() { return QevOnlineManager::Instance && QevOnlineManager::Instance->IsReady(); }
}  // namespace

void OnlineMessagesController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { ForceCheckForNewOnlineMessages(); });
  Every(SECONDS_BETWEEN_CHECKS, [this] { ForceCheckForNewOnlineMessages(); });
}

void OnlineMessagesController::ForceCheckForNewOnlineMessages() {
  if (!IsOnline() || CurrentGame::isSpectator) return;
  Services::Get().backend.Ask(GetOnlineMessages{}, {this, [this](const auto& result) {
                                                      if (result.IsSuccess()) Register(result.answer.messages);
                                                    }});
}

void OnlineMessagesController::Register(const std::vector<OnlineMessage>& messages) {
  if (!CurrentGame::gameData || CurrentGame::isSpectator) return;
  std::vector<Message> fresh;
  for (const OnlineMessage& message : messages)
    if (!CurrentGame::gameData->IsOnlineMessageAlreadyRegistered(message.id))
      fresh.push_back(std::make_shared<OnlineMessage>(message));
  if (fresh.empty()) return;
  CurrentGame::gameData->RegisterOnlineMessagesInLog(fresh);
  CurrentGame::gameData->RemoveExpiredMessages();
  SaveGameManager::Instance->SaveGame(false, true);
  for (const Message& message : fresh) OnMessageArrived.Raise(*message);
  OnMessagesChanged.Raise();
}

std::vector<OnlineMessagesController::Message> OnlineMessagesController::GetMessages() {
  return CurrentGame::gameData ? CurrentGame::gameData->GetOnlineMessagesLog() : std::vector<Message>();
}

int OnlineMessagesController::CountNew() {
  int count = 0;
  if (CurrentGame::gameData)
    for (auto& [id, message] : CurrentGame::gameData->onlineMessagesLog) count += !message->seen || HasGift(*message);
  return count;
}

void OnlineMessagesController::MarkSeen(OnlineMessage& message) {
  if (message.seen) return;
  message.seen = true;
  if (!HasGift(message) && !HasCity(message)) message.actionPerformed = true;
  SaveGameManager::Instance->SaveGame(false, true);
  OnMessagesChanged.Raise();
}

bool OnlineMessagesController::HasGift(const OnlineMessage& message) {
  return message.messageType == OnlineMessageType::TYPE_GIFT && !message.actionPerformed &&
         CurrentGame::ServerTime() < message.dateOfExpiry;
}

OnlineMessagesController::Bundle OnlineMessagesController::ReadGift(const OnlineMessage& message) {
  GiftContent content;
  std::string fault;
  if (!FromJson(message.body, content, &fault)) {
    Log::Error("[ERROR] The present of message {0} can't be read: {1}", message.id, fault);
    return nullptr;
  }
  std::string words = VeltrinLocalization::Get(message.titleKey);
  Bundle gift = GiftManager::Instance().CreateGiftRegistry(words, content.concreteGifts);
  if (ChestRewardGenerator::GetNumberOfItemsInRewardChest(content.chestReward) > 0 &&
      ChestRewardGenerator::AreValid(content.chestReward)) {
    int level = CurrentGame::gameData->GetFightersAverageMetalevel();
    Bundle chest = ChestRewardGenerator::GenerateReward(content.chestReward, level, "", false, false);
    if (gift)
      gift->Merge(*chest);
    else
      gift = chest;
    gift->isAGift = true;
    gift->msg = words;
  }
  if (gift && !content.chestModelPath.empty()) gift->chestPath = content.chestModelPath;
  return gift;
}

void OnlineMessagesController::TakeGift(const std::string& messageId, Reply<Bundle> answer) {
  if (!IsOnline()) return answer(nullptr);
  auto take = [messageId, answer](const BackendResult<ConsumeMessage::Answer>& result) {
    Message message = CurrentGame::gameData ? CurrentGame::gameData->GetOnlineMessage(messageId) : nullptr;
    Bundle gift = result.IsSuccess() && message && HasGift(*message) ? ReadGift(result.answer.message) : nullptr;
    if (!gift) return answer(nullptr);
    SaveGameManager::WholeStep step;
    gift->StoreInPendingRewards(false);
    message->seen = message->actionPerformed = true;
    step.Save("Message Gift");
    OnMessagesChanged.Raise();
    answer(gift);
  };
  Services::Get().backend.Ask(ConsumeMessage{messageId}, {&*Instance, take});
}

bool OnlineMessagesController::HasCity(const OnlineMessage& message) {
  return message.messageType == OnlineMessageType::TYPE_RECOVERY_DATA && !message.actionPerformed;
}

bool OnlineMessagesController::RestoreCity(OnlineMessage& message) {
  OnlineMessageRecoveryData city;
  std::string fault;
  if (!HasCity(message) || !FromJson(message.body, city, &fault) || !city.CanBeSent()) {
    Log::Error("[ERROR] The city in message {0} can't be read: {1}", message.id, fault);
    return false;
  }
  message.seen = message.actionPerformed = true;  // the restored game knows the message, too
  if (city.IsReset()) {
    auto fresh = MakeNewGame();
    fresh->uploadId = CurrentGame::gameData->uploadId;
    fresh->onlineMessagesLog = CurrentGame::gameData->onlineMessagesLog;
    UserInfo& user = *CurrentGame::User();
    user.lvl = user.xp = user.playerPower = 0;
    GameRecovery::Replace(fresh, "RECOVERY");
  } else if (!GameRecovery::DeserializeAndReload(city.d, nullptr, &fault)) {
    Log::Error("[ERROR] The city in message {0} can't be restored: {1}", message.id, fault);
    message.actionPerformed = false;
    return false;
  }
  OnCityRestored.Raise();
  return true;
}
