/*
 * Founds the server's own clans and keeps them alive while no player takes part. A step registered
 * with the backend lets clans gain victories at each world step, and on the step marked last it
 * also founds the clans of the table, refills seats of rivals who lost their ranking place,
 * decides applications and updates all clans' figures. Founding and refilling are tied by the
 * rival column of clanMembers: it keeps the ranking number a seat was given for, so a later change
 * of that number's owner can be noticed.
 */
#include "engine/base/letters.h"
#include "engine/files/assets.h"
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanMates.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// The clans that there are without any player, and the people who come and go.

namespace {
// Found seats five rivals in clans with an even number and four in the odd ones.
constexpr int RIVALS_IN_EACH = 5, WEEK_OF_AN_AVERAGE_CLAN = 120, AVERAGE_MEMBERS = 12;

// One row of backend/Clans. The number of members is how many seats Found tries to fill; a seat
// for which neither a rival nor a mate is found stays empty.
struct ClanRow {
  std::string teamName;
  int firstRival = 0;
  int members = 5;
  double diligence = 1, weightedPower = 100;
  int xp = 0, clanBattlesWins = 0;
  bool isOpen = true;
  int minFame = 0;
  std::string language, banner, description;
  DESCRIBED(ClanRow)
};
DESCRIBE(ClanRow) {
  FIELDS(teamName, firstRival, members, diligence, weightedPower, xp, clanBattlesWins, isOpen, minFame, language);
  FIELDS(banner, description);
}

// None when he has less fame.
std::string RivalOf(Database& data, int number, int fame, DateTime now) {
  std::string player;
  data.Each("SELECT player FROM rivals WHERE number = ?", {int64_t(number)},
            [&](const Database::Row& row) { player = row.Text(0); });
  // An unknown number leaves the player empty, so the result is empty whichever way the comparison
  // goes.
  return Statistics(data, now).Get(player, "Fame") < fame ? "" : player;
}

// The strongest leads, the next two are generals.
void GiveRoles(Database& data, const std::string& clan, DateTime now) {
  ClanBook book(data, now);
  std::vector<ClanMember> members = book.MembersOf(clan);
  // Stable, so members of equal power keep the order in which MembersOf lists them. Clans with
  // fewer than three members just get fewer roles.
  std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.power > b.power; });
  for (size_t i = 0; i < members.size() && i < 3; ++i)
    book.SetRole(members[i].playFabPlayerId, i == 0 ? ClanRole::ClanMaster : ClanRole::General);
}

void Found(Database& data, const ClanRow& row, int number, DateTime now) {
  // Seeded by the row's number alone, so the same place in the table gives the same id again.
  // Reordering the table would give the clans other ids.
  Random chance{uint32_t(number * 7919 + 1)};
  std::string id;
  for (int i = 0; i < 8; ++i) id += "0123456789abcdef"[chance.Range(0, 16)];
  data.Run(
      "INSERT OR IGNORE INTO clans (id, name, sought, banner, description, language, isOpen, minFame, xp, battlesWon, "
      "founded) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {id, row.teamName, ToLowerCase(row.teamName), row.banner, row.description, row.language, int64_t(row.isOpen),
       int64_t(row.minFame), int64_t(row.xp), int64_t(row.clanBattlesWins), now.ticks});
  for (int i = 0; i < row.members; ++i) {
    bool isRival = i < RIVALS_IN_EACH - number % 2;  // some are in no clan, and may be invited
    std::string player = isRival ? RivalOf(data, row.firstRival + i, row.minFame, now) : "";
    // Tried for each seat, before it is settled whether the rival takes it. If he does, the mate
    // is dropped without Keep.
    auto mate = ClanMate::MakeFor(data, id, chance, row.weightedPower, row.minFame, now);
    isRival = !player.empty();
    if (!isRival && !mate) continue;
    if (!isRival) mate->Keep(data), player = mate->player;
    // A rival's seat stores his ranking number, any other seat -1, which keeps ReplaceRivals away
    // from it. Nobody has a role until GiveRoles has seen all members.
    data.Run("INSERT OR IGNORE INTO clanMembers VALUES (?, ?, ?, ?, ?)",
             {player, id, int64_t(ClanRole::None), int64_t(0), int64_t(isRival ? row.firstRival + i : -1)});
  }
  GiveRoles(data, id, now);
}

// Where a rival has left the rankings, somebody new has his place, here too, if the clan takes him.
void ReplaceRivals(Database& data, DateTime now, Random& chance) {
  // Collected first, because the loop below changes the table this query reads. Example: a seat
  // has rival 12 and player A, but number 12 now belongs to B, so A is listed with 12.
  std::vector<std::pair<std::string, int>> gone;
  data.Each(
      "SELECT m.player, m.rival FROM clanMembers AS m JOIN rivals ON rivals.number = m.rival "
      "WHERE rivals.player != m.player",
      {}, [&](const Database::Row& row) { gone.emplace_back(row.Text(0), int(row.Integer(1))); });
  ClanBook book(data, now);
  for (auto& [player, number] : gone) {
    // Must be asked before Remove, after which the player has no clan to look up.
    std::string clan = book.ClanOf(player);
    book.Remove(player);
    auto info = book.Read(clan, "", false);
    if (!info) continue;
    std::string next = RivalOf(data, number, info->minFame, now);
    if (next.empty()) {
      if (auto mate = ClanMate::MakeFor(data, clan, chance, std::max(1, book.WeightOf(clan)), info->minFame, now))
        mate->Keep(data), book.Add(clan, mate->player);
    } else if (book.ClanOf(next).empty()) {
      // If the newcomer is already in another clan, neither branch applies and the seat stays
      // empty.
      book.Add(clan, next);
      // Add isn't told the ranking number, so it is stored here; without it the next change of
      // this number would go unnoticed.
      data.Run("UPDATE clanMembers SET rival = ? WHERE player = ?", {int64_t(number), next});
    }
  }
}

// Wars that nobody sees: clans without a player gain what clans like these gain.
void Grow(Database& data, Random& chance) {
  constexpr float STEPS_A_WEEK = 7 * 24 * 60 / WorldStep::MINUTES;
  // One draw serves all clans, so whenever a clan gains, the larger ones without a player gain
  // too. With S steps a week and an even draw v from 0 to 1, the query asks for members > v * S /
  // 10. A clan of 12 then wins in 120 / S of the steps, about 120 times a week, and one of 6 about
  // 60 times, as long as S is at least ten times the members.
  float each = chance.Value() * STEPS_A_WEEK / WEEK_OF_AN_AVERAGE_CLAN;  // members for whom it is a victory now
  data.Run(
      "UPDATE clans SET xp = xp + 1, battlesWon = battlesWon + 1, warFame = warFame + 65 WHERE members > ? AND id NOT "
      "IN (SELECT clan FROM accounts CROSS JOIN clanMembers USING (player) WHERE kind != 'rival')",
      {double(each * AVERAGE_MEMBERS)});
}

// The ids are gathered before the first update, so no clan is changed while the query still runs.
void CountAll(Database& data, DateTime now) {
  std::vector<std::string> all;
  data.Each("SELECT id FROM clans", {}, [&](const Database::Row& row) { all.push_back(row.Text(0)); });
  for (const std::string& clan : all) ClanBook(data, now).UpdateClanParameters(clan);
}

// Does its work once: as soon as any clan has a founding time above zero, later calls return at
// once.
void FoundAll(Database& data, DateTime now) {
  bool isNew = true;
  data.Each("SELECT 1 FROM clans WHERE founded > 0 LIMIT 1", {}, [&](const Database::Row&) { isNew = false; });
  if (!isNew) return;
  int number = 0;
  for (const ClanRow& row : Assets::LoadTable<ClanRow>("backend/Clans")) Found(data, row, number++, now);
}

// After the step of the rivals, who come first by their name.
const BackendStep clansLive("rivals' clans", [](WorldStep& step) {
  // The order matters: clans must exist before their seats are refilled, and the count comes last
  // so that it sees the members whom the earlier steps added or removed.
  Grow(step.data, step.chance);
  if (!step.isLast) return;
  FoundAll(step.data, step.time);
  ReplaceRivals(step.data, step.time, step.chance);
  ClanApplications(step.data, step.time).Decide();
  CountAll(step.data, step.time);
});
}  // namespace
