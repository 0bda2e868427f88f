/*
 * Collects the tabs of the ranking window and adds those for the world, the country and friends.
 * Each RankingTab puts its content into one shared vector as it is constructed, and All hands that
 * vector out.
 */
#include "windows/rivals/RankingTab.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "online/QevOnlineManager.h"

namespace {
constexpr int SHOWN_PLAYERS = 100;

// Made on first use, so a tab in another source file can register no matter which file is
// initialized first.
std::vector<RankingTab::Content>& Tabs() {
  static std::vector<RankingTab::Content> all;
  return all;
}

const RankingTab global{
    {.name = "globalButton", .order = 0, .icon = "map", .label = "RANKING_WORLD", .ask = [](auto answer) {
       QevOnlineManager::Instance->GetGlobalLeaderboard(SHOWN_PLAYERS, answer);
     }}};
const RankingTab local{
    {.name = "localButton", .order = 10, .icon = "flag", .label = "RANKING_COUNTRY", .ask = [](auto answer) {
       QevOnlineManager::Instance->GetLocalLeaderboard(SHOWN_PLAYERS, CurrentGame::User()->GetCountry(), answer);
     }}};
const RankingTab social{
    {.name = "socialButton",
     .order = 100,
     .icon = "people",
     .label = "RANKING_FRIENDS",
     // No platform names the player's friends yet.
     .ask = [](auto answer) { QevOnlineManager::Instance->GetSocialLeaderboard(SHOWN_PLAYERS, {}, answer); },
     .whenEmpty = "COMING_SOON"}};
}  // namespace

RankingTab::RankingTab(Content content) {
  auto& all = Tabs();
  // Goes before the first tab with a higher order: 20 lands between 10 and 100. Equal orders stay
  // as they were registered.
  auto after = std::find_if(all.begin(), all.end(), [&](const Content& c) { return c.order > content.order; });
  all.insert(after, std::move(content));
}

const std::vector<RankingTab::Content>& RankingTab::All() { return Tabs(); }
