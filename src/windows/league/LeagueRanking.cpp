#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "online/QevOnlineManager.h"
#include "windows/rankings/RankingTab.h"

namespace {
// Those about the player in the week's table, whoever leads the world.
const RankingTab leagueTab{
    {.name = "leagueButton", .order = 5, .icon = "dual-swords", .label = "LEAGUE", .ask = [](auto answer) {
       QevOnlineManager::Instance->GetShard(answer);
     }}};
}  // namespace
