/*
 * Fills one list of clans from two sources, a search by name or the season's ranking, as the
 * window's state decides when the page is shown. Both send a request that is answered later, and
 * both first count search_ up, so that only the newest request may touch the page. A
 * leaderboardRank of zero or more marks a clan of the ranking, and search results are set to -1.
 * The season card asks through its events for the other season's ranking, or for the same one
 * again when the season ends.
 */
#include "windows/clans/ClanWindowJoinContent.h"

#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/surface.h"
#include "rules/clans/server/ClanSeasons.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AskAgain.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWindowJoinClanTemplate) {
  type.Base<UIClanOverview>();
  FIELDS(clanName, kindOfClan, joinButton);
}
DESCRIBE(ClanSeasonPrizeRow) {
  type.Base<Component>();
  FIELDS(placeText, clanPrize);
}
DESCRIBE(ClanSeasonCard) {
  type.Base<Component>();
  FIELDS(expirationDateString, timeLeft, prizes, viewPreviousRankingButton);
}
DESCRIBE(ClanWindowJoinContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(searchField, searchButton, searchRow, noClansMessage, scroll, season, rows, heading);
}

void ClanWindowJoinClanTemplate::Initialize(const ClanInfoData& clan, bool isEven) {
  // The row may have stood for a past season before, so what ShowAsPast did is undone first. For
  // the same reason ShowAsPast has to come after Initialize, not before it.
  isPast_ = false;
  joinButton->object->SetActive(true);
  RefreshContent(clan);
  // Every second row is set off as Well, but only if it still has the plain Row look; any other
  // look stays.
  if (SurfaceLook& look = Get<SurfaceButton>()->look; look == SurfaceLook::Row && !isEven) look = SurfaceLook::Well;
  // Ranks count from 0, so rank 0 is shown as "1. " before the name.
  if (clan.leaderboardRank >= 0) clanName->text = std::to_string(clan.leaderboardRank + 1) + ". " + clan.teamName;
}

void ClanWindowJoinClanTemplate::ShowAsPast() {
  joinButton->object->SetActive(false);
  kindOfClan->text = Words();
  isPast_ = true;
}

void ClanWindowJoinClanTemplate::OnRowButton() {
  if (isPast_) return;
  // A ranked clan is left to the base class. A found one opens the player's own page if it is his
  // clan, or a visit if it is not.
  if (clanData.leaderboardRank >= 0) return UIClanOverview::OnRowButton();
  auto& window = QevWindow::Of<ClanWindow>();
  Clan::IsCurrent(clanData.teamId) ? window.MyClanState() : window.MyClanStateAsVisitor(clanData);
}

// ---- The season

void ClanSeasonPrizeRow::Initialize(int place, int hardCoins) {
  placeText->text = std::to_string(place) + ".";
  clanPrize->text = Grouped(hardCoins);
}

void ClanSeasonCard::OnCreate() {
  viewPreviousRankingButton->OnClickEvent.Add(this, [this](Object& pressed) { onTurn.Raise(pressed); });
}

void ClanSeasonCard::Initialize(const ClanRanking& ranking, bool showsLast) {
  end_ = ranking.seasonEnd;
  timeLeft->SetActive(end_.IsSet());
  // The count lives in the lambda and goes up before use, so the first prize gets place 1.
  prizes.Show(ClanSeasonPrize::All(), [place = 0](ClanSeasonPrizeRow& row, const ClanSeasonPrize& prize) mutable {
    row.Initialize(++place, prize.hardCoins);
  });
  viewPreviousRankingButton->object->SetActive(ranking.hasLastSeason);
  viewPreviousRankingButton->Get<Button>()->label = Words::Key(showsLast ? "GO_BACK" : "_EXPLORE");
}

void ClanSeasonCard::OnFrame() {
  expirationDateString->text = Countdown::Until(end_);
  if (!end_.IsSet() || CurrentGame::ServerTime() < end_) return;
  // Cleared before the event is raised, or it would be raised again on each frame until an answer
  // brought a new end. An end set by a handler also survives this way.
  end_ = {};
  onEnd.Raise();
}

// ---- The page

void ClanWindowJoinContent::OnCreate() {
  season->onTurn.Add(this, [this](Object& pressed) { ShowRanking(!showsLastSeason_, &pressed); });
  season->onEnd.Add(this, [this] { ShowRanking(showsLastSeason_); });
  searchButton->OnClickEvent.Add(this, [this](Object& pressed) { SearchClan(&pressed); });
  searchField->onEnter.Add(this, [this] { SearchClan(searchButton->object); });
}

void ClanWindowJoinContent::Show() {
  searchField->SetQuietly("");
  season->object->SetActive(false);
  heading->object->SetActive(false);
  bool isRanking = mainWindow->State() == ClanWindow::WindowState::RANKINGSTATE;
  searchRow->SetActive(!isRanking);
  rows.Clear();
  noClansMessage->text = Words::Key(isRanking ? "RANKING_LOADING" : "CLAN_SEARCHING");
  noClansMessage->object->SetActive(true);
  isRanking ? ShowRanking(false) : SearchClan();
}

void ClanWindowJoinContent::ShowRanking(bool ofLastSeason, Object* pressed) {
  auto show = [this, ofLastSeason, search = ++search_](bool works, const ClanRanking& ranking) {
    // If request 4 is still open when request 5 goes out, the answer to 4 finds search_ at 5 and
    // is dropped.
    if (search != search_) return;
    if (!works) return ShowNoAnswer([this, ofLastSeason] { ShowRanking(ofLastSeason); });
    // Changed only once the ranking is there, so after a failed request the card's button still
    // leads to the season it led to before.
    showsLastSeason_ = ofLastSeason;
    season->object->SetActive(true);
    season->Initialize(ranking, ofLastSeason);
    InstantiateClansRows(ranking.clans);
    if (!ofLastSeason) return;
    for (int i = 0; i < rows.Count(); ++i) rows[i].ShowAsPast();
  };
  if (pressed)
    Clan::GetClanLeaderboard(ofLastSeason, AwaitedAnswer::To(*pressed, show));
  else
    Clan::GetClanLeaderboard(ofLastSeason, {this, show});
}

void ClanWindowJoinContent::SearchClan(Object* pressed) {
  std::string name = searchField->Get();
  heading->text =
      name.empty() ? Words::Key("_CLAN_SEARCH_RESULTS_NO_FILTER") : Words::Key("_CLAN_SEARCH_RESULTS", {name});
  heading->object->SetActive(true);
  // Where the same words stand already, a press would seem to be lost.
  const bool isSecondTry = pressed && rows.Count() == 0;
  auto show = [this, isSecondTry, search = ++search_](bool works, std::vector<ClanInfoData> clans) {
    if (search != search_) return;
    // Told in a window only if the list was empty at the press already; otherwise the rows give
    // way to the message, which is sign enough.
    if (!works && isSecondTry) ErrorMessageManager::Tell({"GENERAL_CONNECTION_ERROR"});
    if (!works) return ShowNoAnswer([this] { SearchClan(); });
    // Without this a clan that comes with a rank would get a number before its name, and its row
    // would open as one of the ranking.
    for (ClanInfoData& clan : clans) clan.leaderboardRank = -1;
    InstantiateClansRows(clans);
  };
  if (!pressed) return Clan::FindClans(name, {this, show});
  Clan::FindClans(name, AwaitedAnswer::To(*pressed, show));
}

void ClanWindowJoinContent::InstantiateClansRows(const std::vector<ClanInfoData>& clans) {
  rows.Show(clans, [isEven = false](ClanWindowJoinClanTemplate& row, const ClanInfoData& clan) mutable {
    row.Initialize(clan, isEven = !isEven);
  });
  noClansMessage->text = Words::Key("CLAN_NONE_FOUND");
  noClansMessage->object->SetActive(clans.empty());
  scroll->SetOffset(0);
}

// It stays until there are clans to be seen.
void ClanWindowJoinContent::ShowNoAnswer(std::function<void()> askAgain) {
  // Has to come before the message is set, since it writes CLAN_NONE_FOUND into the same text.
  InstantiateClansRows({});
  heading->object->SetActive(false);
  noClansMessage->text = Words::Key("GENERAL_CONNECTION_ERROR");
  // Keeps the number of the failed request, so a search or ranking asked for in the meantime makes
  // this repeat void.
  AskAgain::WhenOnline(*this, [this, askAgain, search = search_] {
    if (search == search_) askAgain();
  });
}
