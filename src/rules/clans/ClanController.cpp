#include "rules/clans/ClanController.h"

#include "core/scenes/SceneSignals.h"
#include "engine/world/world.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "services/Backend.h"
#include "services/Services.h"

namespace {
double ScreenTime() { return World::Get().screen.time; }
}  // namespace

DESCRIBE(ClanController) { type.Base<Component>(); }

void ClanController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { next_ = 0; });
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
