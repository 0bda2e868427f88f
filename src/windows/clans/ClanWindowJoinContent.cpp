#include "windows/clans/ClanWindowJoinContent.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWindowJoinClanTemplate) {
  type.Base<Component>();
  FIELDS(clanName, clanFame, clanMembers, kindOfClan, clanBanner, joinButton);
}
DESCRIBE(ClanSuggestion) {
  type.Base<ClanWindowJoinClanTemplate>();
  FIELDS(description, level);
}
DESCRIBE(ClanWindowJoinContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(searchField, searchButton, noClansMessage, scroll, suggestion, rows);
}

void ClanWindowJoinClanTemplate::OnCreate() {
  if (auto* button = Get<VeltrinButton>())
    button->OnClickEvent.Add(this, &ClanWindowJoinClanTemplate::OnClickClanButton);
}

void ClanWindowJoinClanTemplate::Initialize(const ClanInfoData& clan) {
  clanData = clan;
  bool isRanked = clan.leaderboardRank >= 0;
  clanName->text = isRanked ? std::to_string(clan.leaderboardRank + 1) + ". " + clan.teamName : clan.teamName;
  clanFame->text = clan.totalFame > 0 ? Grouped(clan.totalFame) : "-";
  clanMembers->text = std::to_string(clan.memberCount) + " / " + std::to_string(ClanInfoData::MAX_MEMBERS);
  clanBanner->RefreshContent(clan.bannerBase64);
  bool isTooHigh = CurrentGame::User() && clan.minFame > CurrentGame::User()->GetFame();
  kindOfClan->text = isTooHigh ? Words::Key("CLAN_MIN_FAME_NEEDED", {Grouped(clan.minFame)}) : Words();
  joinButton->Initialize(clan);
}

void ClanSuggestion::Initialize(const ClanInfoData& clan) {
  ClanWindowJoinClanTemplate::Initialize(clan);
  description->text = clan.description;
  level->level = std::to_string(Clan::CalculateLevel(clan.xp) + 1);
  level->value = Clan::PercentageOfExpOfLevel(clan.xp);
}

void ClanWindowJoinClanTemplate::OnClickClanButton(Object&) {
  QevWindow::Of<ClanWindow>().MyClanStateAsVisitor(clanData);
}

void ClanWindowJoinContent::OnCreate() {
  searchButton->OnClickEvent.Add(this, [this](Object&) { SearchClan(); });
  searchField->onEnd.Add(this, [this](const std::string&) { SearchClan(); });
}

void ClanWindowJoinContent::Show() {
  suggestion->object->SetActive(false);
  rows.Clear();
  noClansMessage->SetActive(false);
  if (!mainWindow->ShowsRanking()) return SearchClan();
  Clan::GetClanLeaderboard({this, [this, search = ++search_](bool, const std::vector<ClanInfoData>& clans) {
                              if (search == search_) InstantiateClansRows(clans);
                            }});
}

void ClanWindowJoinContent::SearchClan() {
  std::string name = searchField->Get();
  Clan::FindClans(name,
                  {this, [this, name, search = ++search_](bool works, const std::vector<ClanInfoData>& clans) {
                     if (search != search_) return;
                     if (!works) {
                       ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get("GENERAL_CONNECTION_ERROR"));
                       return;
                     }
                     // Somebody who looks for a clan by its name gets a list of equals.
                     bool isAdvised = name.empty() && !Clan::HasClan() && !clans.empty();
                     suggestion->object->SetActive(isAdvised);
                     if (isAdvised) suggestion->Initialize(clans.front());
                     InstantiateClansRows({clans.begin() + isAdvised, clans.end()});
                   }});
}

void ClanWindowJoinContent::InstantiateClansRows(std::vector<ClanInfoData> clans) {
  rows.Show(clans, [](ClanWindowJoinClanTemplate& row, const ClanInfoData& clan) { row.Initialize(clan); });
  noClansMessage->SetActive(clans.empty());
  scroll->SetOffset(0);
}
