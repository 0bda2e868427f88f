#include "windows/common/news/SupportDesk.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "rules/analytics/EventTracker.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "services/Support.h"

namespace {
std::map<std::string, std::string> Facts() {
  const UserInfo* user = CurrentGame::User();
  const auto& game = CurrentGame::gameData;
  if (!user || !game) return {};
  return {{"Player", user->GetUserId()},
          {"City", user->GetUserName()},
          {"City level", std::to_string(user->GetLevel() + 1)},
          {"Clan", game->clanName},
          {"Patron", game->GetImVIP() ? "yes" : "no"},
          {"Payments", std::to_string(game->numOfPayments)},
          {"Version", CurrentGame::gameVersion},
          {"Device", user->GetDeviceName()}};
}

// Below what he writes.
std::string Signature() {
  std::string text = "\n\n";
  for (auto& [name, value] : Facts())
    if (!value.empty()) text += "\n" + name + ": " + value;
  return text;
}
}  // namespace

void SupportDesk::TellWhoPlays() {
  if (Services::Exist()) Services::Get().support.DescribePlayer(Facts());
}

void SupportDesk::Write(const std::string& mail) {
  if (!Services::Exist()) return;
  TellWhoPlays();
  Services::Get().support.ShowConversation();
  Services::Get().sharing.Mail(mail, VeltrinLocalization::Get("WRITE_TO_US"), Signature());
  EventTracker::SimpleEvent("Mailto CityHud");
}
