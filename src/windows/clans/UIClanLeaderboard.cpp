/*
 * Shows the ranking of clans in two parts: the best ones, and those around the player's own clan.
 * Each time the list is enabled it asks for the ranking, and SetupRows shares the answer out.
 */
#include "windows/clans/UIClanLeaderboard.h"

#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/common/AskAgain.h"

DESCRIBE(UIClanLeaderboard) {
  type.Base<Component>();
  FIELDS(leaderboardEmpty, ellipsis, best, neighbours);
}

void UIClanLeaderboard::OnEnable() {
  Clan::GetClanLeaderboard(false, {this, [this](bool works, const ClanRanking& ranking) {
                                     if (works) return SetupRows(ranking.clans);
                                     // Old rows are better than none; only an empty list tells of
                                     // the failure and asks again once online.
                                     if (best.Count()) return;  // as it was last seen
                                     leaderboardEmpty->text = Words::Key("GENERAL_CONNECTION_ERROR");
                                     AskAgain::WhenOnline(*this, [this] { OnEnable(); });
                                   }});
}

void UIClanLeaderboard::SetupRows(const std::vector<ClanInfoData>& clans) {
  auto own = std::ranges::find_if(clans, [](auto& clan) { return Clan::IsCurrent(clan.teamId); });
  std::vector<ClanInfoData> first, around;
  for (const ClanInfoData& clan : clans)
    if (clan.leaderboardRank < BEST)
      first.push_back(clan);
    else if (own != clans.end() && std::abs(clan.leaderboardRank - own->leaderboardRank) <= PAGE_SIZE)
      around.push_back(clan);
  auto fill = [](UIClanOverview& card, const ClanInfoData& clan) { card.RefreshContent(clan); };
  best.Show(first, fill);
  neighbours.Show(around, fill);
  // Ranks count from 0, so rank BEST follows the best directly and needs no dots. This relies on
  // the clans coming in order of rank.
  ellipsis->SetActive(!around.empty() && around[0].leaderboardRank > BEST);
  leaderboardEmpty->text = Words::Key("CLAN_NONE_FOUND");
  leaderboardEmpty->object->SetActive(clans.empty());
}
