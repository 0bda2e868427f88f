#include "windows/clans/ClanWindowJoinContent.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/surface.h"
#include "rules/clans/server/ClanSeasons.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AskAgain.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(ClanWindowJoinClanTemplate) {
  type.Base<Component>();
  FIELDS(clanName, clanFame, clanMembers, kindOfClan, clanBanner, joinButton, clanMasterName, clanPrestige, prestige);
  FIELDS(description);
}
DESCRIBE(ClanSuggestion) {
  type.Base<ClanWindowJoinClanTemplate>();
  FIELDS(level);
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
  FIELDS(searchField, searchButton, searchRow, noClansMessage, scroll, suggestion, season, rows, pages, pageNumber);
  FIELDS(previousButton, nextButton, heading);
}

void ClanWindowJoinClanTemplate::OnCreate() {
  if (auto* button = Get<VeltrinButton>())
    button->OnClickEvent.Add(this, &ClanWindowJoinClanTemplate::OnClickClanButton);
}

void ClanWindowJoinClanTemplate::Initialize(const ClanInfoData& clan) {
  clanData = clan;
  isPast_ = false;
  bool isRanked = clan.leaderboardRank >= 0;
  clanName->text = isRanked ? std::to_string(clan.leaderboardRank + 1) + ". " + clan.teamName : clan.teamName;
  clanFame->text = clan.totalFame > 0 ? Grouped(clan.totalFame) : "-";
  clanMembers->text = std::to_string(clan.memberCount) + " / " + std::to_string(ClanInfoData::MAX_MEMBERS);
  clanBanner->RefreshContent(clan.bannerBase64);
  clanMasterName->text = clan.ownerName;
  description->text = clan.description;
  description->object->SetActive(!clan.description.empty());
  prestige->SetActive(clan.totalPrestige > 0);
  clanPrestige->text = Grouped(clan.totalPrestige);
  bool isTooHigh = CurrentGame::User() && clan.minFame > CurrentGame::User()->GetFame();
  kindOfClan->text = isTooHigh ? Words::Key("CLAN_MIN_FAME_NEEDED", {Grouped(clan.minFame)}) : Words();
  joinButton->object->SetActive(true);
  joinButton->Initialize(clan);
  bool isOwn = isRanked && Clan::IsCurrent(clan.teamId);
  if (auto* row = Get<SurfaceButton>()) row->look = isOwn ? SurfaceLook::Placed : SurfaceLook::Row;
}

void ClanWindowJoinClanTemplate::ShowAsPast() {
  joinButton->object->SetActive(false);
  kindOfClan->text = Words();
  isPast_ = true;
}

void ClanSuggestion::Initialize(const ClanInfoData& clan) {
  ClanWindowJoinClanTemplate::Initialize(clan);
  UIClan::ShowLevel(*level, clan.xp);
}

void ClanWindowJoinClanTemplate::OnClickClanButton(Object&) {
  if (!isPast_) QevWindow::Of<ClanWindow>().MyClanStateAsVisitor(clanData);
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
  timeLeft->SetActive(!showsLast);
  prizes.Show(ClanSeasonPrize::All(), [place = 0](ClanSeasonPrizeRow& row, const ClanSeasonPrize& prize) mutable {
    row.Initialize(++place, prize.hardCoins);
  });
  viewPreviousRankingButton->object->SetActive(ranking.hasLastSeason);
  viewPreviousRankingButton->Get<Button>()->label = Words::Key(showsLast ? "CLAN_SEASON_NOW" : "CLAN_SEASON_LAST");
}

void ClanSeasonCard::OnFrame() {
  expirationDateString->text = CurrentGame::TimeUntil(end_);
  if (!end_.IsSet() || CurrentGame::ServerTime() < end_) return;
  end_ = {};
  onEnd.Raise();
}

// ---- The page

void ClanWindowJoinContent::OnCreate() {
  season->onTurn.Add(this, [this](Object& pressed) { ShowRanking(!showsLastSeason_, &pressed); });
  season->onEnd.Add(this, [this] { ShowRanking(showsLastSeason_); });
  searchButton->OnClickEvent.Add(this, [this](Object& pressed) { SearchClan(&pressed); });
  searchField->onEnd.Add(this, [this](const std::string&) { SearchClan(searchButton->object); });
  previousButton->OnClickEvent.Add(this, [this](Object&) { ShowPage(page_ - 1); });
  nextButton->OnClickEvent.Add(this, [this](Object&) { ShowPage(page_ + 1); });
  ClanJoinButton::OnAsked.Add(this, [this](const std::string& asked) {  // also when its page is turned to again
    for (ClanInfoData& clan : found_) clan.joinRequestPending |= clan.teamId == asked;
  });
}

// Whoever comes back from one of the clans goes on where he was.
void ClanWindowJoinContent::Show() {
  bool isSame = std::exchange(isRanking_, mainWindow->ShowsRanking()) == mainWindow->ShowsRanking();
  page_ = isSame ? page_ : 0;
  goesOnAt_ = isSame ? scroll->Offset() : 0;
  suggestion->object->SetActive(false);
  season->object->SetActive(false);
  heading->object->SetActive(false);
  searchRow->SetActive(!mainWindow->ShowsRanking());
  rows.Clear();
  pages->SetActive(false);
  noClansMessage->text = Words::Key(mainWindow->ShowsRanking() ? "RANKING_LOADING" : "CLAN_SEARCHING");
  noClansMessage->object->SetActive(true);
  if (mainWindow->ShowsRanking())
    ShowRanking(false);
  else
    SearchClan();
}

void ClanWindowJoinContent::Forget() {
  searchField->SetQuietly("");
  page_ = 0;
  scroll->SetOffset(0);
}

void ClanWindowJoinContent::ShowRanking(bool ofLastSeason, Object* pressed) {
  auto show = [this, ofLastSeason, search = ++search_](bool works, const ClanRanking& ranking) {
    if (search != search_) return;
    if (!works) return ShowNoAnswer([this, ofLastSeason] { ShowRanking(ofLastSeason); });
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
  auto show = [this, name, search = ++search_](bool works, const std::vector<ClanInfoData>& clans) {
    if (search != search_) return;
    if (!works) return ShowNoAnswer([this] { SearchClan(); });
    // Somebody who looks for a clan by its name gets a list of equals.
    bool isAdvised = name.empty() && !Clan::HasClan() && !clans.empty();
    suggestion->object->SetActive(isAdvised);
    if (isAdvised) suggestion->Initialize(clans.front());
    found_.assign(clans.begin() + isAdvised, clans.end());
    for (ClanInfoData& clan : found_) clan.leaderboardRank = -1;
    heading->text =
        name.empty() ? Words::Key("_CLAN_SEARCH_RESULTS_NO_FILTER") : Words::Key("_CLAN_SEARCH_RESULTS", {name});
    heading->object->SetActive(!found_.empty());
    ShowPage(page_);
  };
  if (!pressed) return Clan::FindClans(name, {this, show});
  page_ = 0;
  goesOnAt_ = 0;
  Clan::FindClans(name, AwaitedAnswer::To(*pressed, show));
}

void ClanWindowJoinContent::ShowPage(int page) {
  int count = int(found_.size()), all = (count + PAGE_SIZE - 1) / PAGE_SIZE;
  page_ = std::clamp(page, 0, std::max(0, all - 1));
  InstantiateClansRows({found_.begin() + page_ * PAGE_SIZE, found_.begin() + std::min(count, (page_ + 1) * PAGE_SIZE)});
  pages->SetActive(all > 1);
  pageNumber->text = Words::Key("CLAN_WARS_PLACE", {std::to_string(page_ + 1), std::to_string(all)});
  previousButton->SetInteractable(page_ > 0);
  nextButton->SetInteractable(page_ + 1 < all);
}

void ClanWindowJoinContent::InstantiateClansRows(const std::vector<ClanInfoData>& clans) {
  rows.Show(clans, [](ClanWindowJoinClanTemplate& row, const ClanInfoData& clan) { row.Initialize(clan); });
  noClansMessage->text = Words::Key("CLAN_NONE_FOUND");
  noClansMessage->object->SetActive(clans.empty());
  scroll->SetOffset(std::exchange(goesOnAt_, 0));
}

// It stays until there are clans to be seen.
void ClanWindowJoinContent::ShowNoAnswer(std::function<void()> askAgain) {
  InstantiateClansRows({});
  pages->SetActive(false);
  heading->object->SetActive(false);
  suggestion->object->SetActive(false);
  noClansMessage->text = Words::Key("GENERAL_CONNECTION_ERROR");
  AskAgain::WhenOnline(*this, [this, askAgain, search = search_] {
    if (search == search_) askAgain();
  });
}
