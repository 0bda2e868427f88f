/*
 * Ranks clans by fame, closes seasons and answers the leaderboard. When a world step finds that a
 * season has ended, it stores the ranking with a full record of each clan and sends prizes to the
 * best. The leaderboard reads those records for the last season, and ranks the clans afresh for
 * the running one.
 */
#include "rules/clans/server/ClanSeasons.h"

#include "data/clans/PlayFabDataModule.h"
#include "data/social/Gift.h"
#include "engine/files/assets.h"
#include "rules/clans/server/ClanBook.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/messages/server/MessageRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

DESCRIBE(ClanSeasonPrize) { FIELDS(hardCoins); }

// The index is the place, counted from 0; its length decides how many clans get a prize.
const std::vector<ClanSeasonPrize>& ClanSeasonPrize::All() {
  static const auto all = Assets::LoadTable<ClanSeasonPrize>("Balance/ClanSeasonPrizes");
  return all;
}

namespace {
// The ranking in which the last season has ended. A young world begins with the one that it was founded with.
const BackendTable clanSeasons(
    "CREATE TABLE IF NOT EXISTS clanSeasons (season INTEGER NOT NULL, place INTEGER NOT NULL, clan TEXT NOT NULL, "
    "record TEXT NOT NULL, PRIMARY KEY (season, place)) WITHOUT ROWID");

constexpr const char* SEASON = "ClanFame";
constexpr double DAYS_IN_CLAN = 7;  // before the end, for a share in the prize

std::vector<std::string> ByFame(Database& data) {
  std::vector<std::string> clans;
  // Equal fame is ordered by id, so that ranks don't change between calls.
  data.Each("SELECT id FROM clans WHERE members > 0 ORDER BY totalFame + warFame DESC, id", {},
            [&](const Database::Row& row) { clans.push_back(row.Text(0)); });
  return clans;
}

int64_t LastSeason(Database& data) {
  int64_t last = 0;
  data.Each("SELECT ifnull(max(season), 0) FROM clanSeasons", {},
            [&](const Database::Row& row) { last = row.Integer(0); });
  return last;
}

// The place must lie within the prize table; the caller checks that.
void Reward(Database& data, const std::string& clan, int place, int64_t season, DateTime end) {
  OnlineMessage letter;
  letter.titleKey = "CLAN_SEASON_PRIZE";
  letter.descriptionKey = "CLAN_SEASON_PRIZE_TEXT";
  letter.messageType = OnlineMessageType::TYPE_GIFT;
  letter.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  letter.body = ToJson(
      GiftContent{{{"ResourceGift", "Hard Reward", ClanSeasonPrize::All()[size_t(place)].hardCoins, ""}}, {}, {}});
  letter.deliveryDate = end;
  letter.dateOfExpiry = end.AddDays(30);
  std::vector<std::string> persons;
  // Whoever joined exactly seven days before the end still gets the prize, a later one doesn't.
  // Mates made up by the server have no account and drop out in the join.
  data.Each(
      "SELECT player FROM clanMembers JOIN accounts USING (player) WHERE clan = ? AND kind != 'rival' AND since <= ?",
      {clan, end.AddDays(-DAYS_IN_CLAN).ticks}, [&](const Database::Row& row) { persons.push_back(row.Text(0)); });
  for (const std::string& person : persons) {
    // Made of season and person, so it comes out the same whenever it is built for them.
    letter.id = "clan-season-" + std::to_string(season) + "-" + person;
    ServerMessages::Send(data, person, letter);
  }
}

const BackendStep seasonsEnd("rivals' clans' seasons", [](WorldStep& step) {
  Statistics::Season running = Statistics::SeasonOf(SEASON, step.time);
  // While season 12 runs, 11 is the one to store. If the last stored is 9, 11 is still the only
  // one written, with the fame of this moment.
  int64_t last = LastSeason(step.data), ended = running.number - 1;
  if (last >= ended) return;
  int place = 0;
  ClanBook book(step.data, step.time);
  for (const std::string& id : ByFame(step.data)) {
    auto clan = book.Read(id, "", false);
    clan->leaderboardRank = place;
    step.data.Run("INSERT INTO clanSeasons VALUES (?, ?, ?, ?)",
                  {ended, int64_t(place), id, PlayFabDataModule::PrepareSaveData(ToJson(*clan))});
    // Without an earlier season this is the ranking that the world begins with, and it brings no
    // prizes.
    if (last > 0 && place < int(ClanSeasonPrize::All().size())) Reward(step.data, id, place, ended, running.start);
    ++place;
  }
  // Leaves one season in the table, which is why the leaderboard can read it without naming a
  // season. If no clan was ranked, the older one stays.
  if (place > 0) step.data.Run("DELETE FROM clanSeasons WHERE season < ?", {ended});
});

const BackendRow<GetClanLeaderboard> leaderboard([](BackendCall& call, const GetClanLeaderboard& request) {
  ClanRanking answer;
  answer.seasonEnd = Statistics::SeasonOf(SEASON, call.server.Now()).end;
  answer.hasLastSeason = LastSeason(call.data) > 0;
  ClanBook book(call);
  std::string own = book.ClanOf(call.playerId);
  if (request.lastSeason) {
    // The caller's clan comes last if it was outside the best, with the rank stored in its record.
    call.data.Each("SELECT record FROM clanSeasons WHERE place < ? OR clan = ? ORDER BY place",
                   {int64_t(GetClanLeaderboard::MOST), own}, [&](const Database::Row& row) {
                     auto clan = PlayFabDataModule::LoadData<ClanInfoData>(row.Text(0));
                     // A record that yields no clan id is skipped.
                     if (!clan.teamId.empty()) answer.clans.push_back(std::move(clan));
                   });
    return answer;
  }
  int rank = 0;
  for (const std::string& id : ByFame(call.data)) {
    // Clans beyond the limit aren't read, except the caller's own: at rank 73 it follows as the
    // 51st entry.
    bool isTold = rank < GetClanLeaderboard::MOST || id == own;
    if (auto clan = isTold ? book.Read(id, call.playerId, false) : std::nullopt) {
      clan->leaderboardRank = rank;
      answer.clans.push_back(*clan);
    }
    // Counts clans that aren't told as well, so that the caller's rank is right.
    ++rank;
  }
  return answer;
});
}  // namespace
