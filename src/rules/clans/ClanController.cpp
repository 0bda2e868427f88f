/*
 * Asks the server for the player's clan when a scene starts, when a clan letter arrives and again
 * after an interval. OnFrame decides when it is due, Refresh asks for the clan, its chat and the
 * orbs, and Hear leads a new account back to the clan named in its city. The time in next_ and the
 * mark isAsking_ keep OnFrame from asking again while an answer is awaited.
 */
#include "rules/clans/ClanController.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/world/world.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "rules/messages/OnlineMessagesController.h"

namespace {
constexpr double AFTER_NO_ANSWER = 5;  // seconds, of somebody whose clan nobody knows yet

double ScreenTime() { return World::Get().screen.time; }
}  // namespace

DESCRIBE(ClanController) { type.Base<Component>(); }

void ClanController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { next_ = 0; });
  OnlineMessagesController::OnMessageArrived.Add(this, [this](const OnlineMessage& message) {
    if (message.messageType != OnlineMessageType::TYPE_CLAN_ACTION) return;
    next_ = 0;
    untold.push_back(message);
  });
}

void ClanController::OnFrame() {
  ClanHelper::SendOrbs();
  if (ScreenTime() >= next_ && !isAsking_ && QevOnlineManager::IsOnline()) Refresh();
}

void ClanController::Refresh() {
  // Set when asking and not when answered: a letter that arrives in between puts it to 0, and that
  // must last until this question has ended.
  next_ = ScreenTime() + PlayFabCore::Instance->LocalSaveGameElapsedTime;
  isAsking_.Begin();
  std::string playerId = CurrentGame::UserId();
  // Read before SetCurrent below, which writes the clan's name into the saved game and would wipe
  // what Hear needs.
  std::string clanOfCity = CurrentGame::gameData ? CurrentGame::gameData->clanName : "";
  if (std::exchange(playerId_, playerId) != playerId) {
    isKnown_ = false;
    if (Clan::HasClan()) Clan::SetCurrent(std::nullopt);  // it was somebody else's
  }
  ClanHelper::ExchangeOrbs();
  Clan::GetMyClan({this, [this, clanOfCity, had = Clan::HasClan()](bool works, const std::string&) {
                     isAsking_.End();
                     ClanChat::GetClanChat();
                     // Asked at 100 with an interval of 60, the next time is 160; a failure at 103
                     // brings it forward to 108. An earlier time, such as a letter's 0, stays.
                     if (!works && !isKnown_) next_ = std::min<double>(next_, ScreenTime() + AFTER_NO_ANSWER);
                     if (!works) return;
                     // Kept from before this answer, since the first answer for a player is no
                     // change in his clan.
                     const bool isKnown = isKnown_;
                     isKnown_ = true;
                     Hear(isKnown, clanOfCity);
                     // Others have decided about him: their letter says what.
                     if (isKnown && had != Clan::HasClan() && OnlineMessagesController::Instance)
                       OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
                   }});
}

// Who comes to his city with a new account goes back to the clan that it belongs to.
void ClanController::Hear(bool isKnown, const std::string& clanOfCity) {
  bool isNew = PlayFabCore::Instance && PlayFabCore::Instance->authRequest.NewUser;
  if (isKnown || !isNew || Clan::HasClan() || clanOfCity.empty() || CurrentGame::isSpectator) return;
  Clan::FindClans(clanOfCity, {this, [](bool, const std::vector<ClanInfoData>& clans) {
                                 // He may have got into a clan while the search was running.
                                 if (clans.empty() || Clan::HasClan()) return;
                                 QevOnlineManager::Instance->UpdatePlayerStatistics();  // the clan may ask for fame
                                 Clan::JoinClan(clans[0], {});
                               }});
}
