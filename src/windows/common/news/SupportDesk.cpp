/*
 * Opens the conversation with support and shows how many answers are unread. ShowConversation
 * first sends the player's details through TellWhoPlays, so they are as they stand at that moment.
 * The badge asks for the count every second and shows it through UpdateBadge.
 */
#include "windows/common/news/SupportDesk.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"
#include "services/Services.h"
#include "services/Support.h"

DESCRIBE(SupportDoor) { type.Base<Component>(); }
DESCRIBE(UnreadAnswersBadge) { type.Base<Component>(); }

void SupportDesk::TellWhoPlays() {
  const UserInfo* user = CurrentGame::User();
  const auto& game = CurrentGame::gameData;
  // Without a user or game data nothing is described, yet ShowConversation still opens the
  // conversation.
  if (!Services::Exist() || !user || !game) return;
  Services::Get().support.DescribePlayer({{"Player", user->GetUserId()},
                                          {"City", user->GetUserName()},
                                          {"City level", std::to_string(user->GetLevel() + 1)},
                                          {"Clan", game->clanName},
                                          {"Patron", game->GetImVIP() ? "yes" : "no"},
                                          {"Payments", std::to_string(game->numOfPayments)},
                                          {"Version", CurrentGame::gameVersion},
                                          {"Device", user->GetDeviceName()}});
}

void SupportDesk::ShowConversation() {
  if (!Services::Exist()) return;
  TellWhoPlays();
  Services::Get().support.ShowConversation();
}

void SupportDoor::OnStart() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { SupportDesk::ShowConversation(); });
}

void UnreadAnswersBadge::OnEnable() {
  Every(1, [this] {
    // Asked anew each time, so the badge begins to work once the services are there.
    if (Services::Exist()) UpdateBadge(std::to_string(Services::Get().support.CountUnread()));
  });
}

void UnreadAnswersBadge::UpdateBadge(const std::string& unreadMessages) {
  auto& badge = *Get<Badge>();
  std::string before = std::exchange(badge.text, unreadMessages == "0" ? "" : unreadMessages);
  // Asked every second, the same count must stay quiet. Any other change to a number pops in, from
  // 2 to 3 as well as from 3 to 2.
  if (badge.text.empty() || badge.text == before) return;
  Motion::Open(badge);
  SoundManager::PlayUI("message");
}
