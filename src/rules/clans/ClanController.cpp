#include "rules/clans/ClanController.h"

#include "core/scenes/SceneSignals.h"
#include "data/social/OnlineMessageClanAction.h"
#include "engine/files/json.h"
#include "engine/world/world.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/Backend.h"
#include "services/Services.h"

namespace {
double ScreenTime() { return World::Get().screen.time; }

// Into a clan or out of it.
bool HasMovedThePlayer(const OnlineMessage& message) {
  OnlineMessageClanAction letter;
  return message.messageType == OnlineMessageType::TYPE_CLAN_ACTION && FromJson(message.body, letter) &&
         (letter.actionType == ClanActionType::KICK || letter.actionType == ClanActionType::JOIN);
}
}  // namespace

DESCRIBE(ClanController) { type.Base<Component>(); }

void ClanController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { next_ = 0; });
  OnlineMessagesController::OnMessageArrived.Add(this, [this](const OnlineMessage& message) {
    if (HasMovedThePlayer(message)) next_ = 0;
  });
}

void ClanController::OnFrame() {
  ClanHelper::SendOrbs();
  if (ScreenTime() < next_ || isAsking_ || !QevOnlineManager::Instance || !QevOnlineManager::Instance->IsReady())
    return;
  Refresh();
}

void ClanController::Refresh() {
  next_ = ScreenTime() + REFRESH_SECONDS;
  isAsking_ = true;
  std::string playerId = Services::Get().backend.PlayerId();
  if (playerId != playerId_ && Clan::HasClan()) Clan::SetCurrent(std::nullopt);  // it was somebody else's
  playerId_ = playerId;
  ClanHelper::ExchangeOrbs();
  ClanChat::GetClanChat();
  Clan::GetMyClan({this, [this](bool, const std::string&) { isAsking_ = false; }});
}
