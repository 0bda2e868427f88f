/*
 * Fills one row of a ranking and opens the options for its player. When the list gives the row an
 * index, it looks for the window above it, which calls Initialize with the matching entry. Without
 * such a window the row keeps what it shows.
 */
#include "windows/rivals/QevRankingRow.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/files/assets.h"
#include "engine/ui/surface.h"
#include "rules/league/LeagueEvent.h"
#include "windows/rivals/PlayerOptionsTooltip.h"
#include "windows/rivals/QevRankingWindow.h"

DESCRIBE(QevRankingRow) {
  type.Base<UIScrollerItem>();
  FIELDS(rankPosTxt, playerNameTxt, lvlTxt, fameTxt, scoreTxt, divisionImage, flagImage, scoreImage);
  type.Operation("OpenOptions", &QevRankingRow::OpenOptions);
}

namespace {
// The file is looked for under "icons/", but the name is returned without that: "xy" gives
// "flags/xy" if "icons/flags/xy" exists, else the plain "flag", as does an empty country.
std::string FlagOf(const std::string& country) {
  std::string icon = "flags/" + country;
  return !country.empty() && Assets::Exists("icons/" + icon) ? icon : "flag";
}
}  // namespace

void QevRankingRow::OnIndexChanged(int index) {
  if (auto* window = object->GetInParents<QevRankingWindow>()) window->Fill(*this, index);
  UIScrollerItem::OnIndexChanged(index);
}

void QevRankingRow::Initialize(const ShardRowData& player, const std::string& scoreIcon) {
  userID = player.m_playerId;
  // Places and levels count from 0 in the data: ranking 0 is shown as "1.".
  rankPosTxt->text = Grouped(player.m_ranking + 1) + ".";
  playerNameTxt->text = player.m_playerName;
  lvlTxt->text = std::to_string(player.cityLevel + 1);
  fameTxt->text = Grouped(player.fame);
  scoreTxt->text = Grouped(player.m_score2);
  divisionImage->Initialize(LeagueEvent::Get(), player.division);
  flagImage->icon = FlagOf(player.country);
  scoreImage->icon = scoreIcon;
  // The player's own look goes before the stripes. These follow the ranking: 0 is Row, 1 is Well,
  // 2 is Row again.
  if (auto* row = Get<SurfaceButton>())
    row->look = userID == CurrentGame::UserId() ? SurfaceLook::Chosen
                : player.m_ranking % 2 == 0     ? SurfaceLook::Row
                                                : SurfaceLook::Well;
}

void QevRankingRow::OpenOptions() { PlayerOptionsTooltip::Open(userID, *Get<Rect>(), "Ranking"); }
