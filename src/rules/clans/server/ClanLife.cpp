/*
 * Gives the clans of real players some life, one world step at a time. For each such clan, chance
 * decides whether mates chat, ask for orbs or are joined by a newcomer, and open requests without
 * gifts get promises. Old chat lines, gifts and requests are cleared on the last step alone.
 */
#include "rules/clans/server/ChatRequests.h"
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanMates.h"
#include "rules/clans/server/ClanOrbs.h"
#include "rules/clans/server/ClanTalk.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// What mates do by themselves in clans with a player: they talk, ask for orbs, and others come.

namespace {
constexpr float TALKS = 0.03f, ASKS = 0.04f;  // in ten minutes
constexpr int MOST_REQUESTS = 3, MOST_APPLICANTS = 3;
constexpr int LINES_KEPT = 1000, DAYS_OF_GIFTS = 60;

std::vector<std::string> PlayedClans(Database& data) {
  std::vector<std::string> clans;
  data.Each(
      "SELECT DISTINCT clan FROM accounts CROSS JOIN clanMembers USING (player) WHERE kind != 'rival' ORDER BY clan",
      {}, [&](const Database::Row& row) { clans.push_back(row.Text(0)); });
  return clans;
}

// The first of the listed mates is the one who may ask. If he has to wait, nobody else is tried in
// this step.
void AskForOrbs(WorldStep& step, const std::string& clan) {
  ClanOrbs orbs(step.data, step.time);
  std::vector<std::string> mates = ClanTalk(step.data, step.time).Mates(clan);
  if (mates.empty() || int(orbs.OpenRequests(clan).size()) >= MOST_REQUESTS) return;
  auto last = orbs.LastRequest(mates.front());
  if (last && RequestOrbs::HoursLeft(*last, step.time, RequestOrbs::HOURS_TO_REQUEST) >= 0) return;
  orbs.Ask(clan, mates.front(), OrbRequest::MAX_REQUEST_ORB, "");
}

// A small clan finds people soon, a large one slowly. They are about as strong as the clan.
void Apply(WorldStep& step, const std::string& clan) {
  ClanBook book(step.data, step.time);
  ClanApplications asked(step.data, step.time);
  int members = book.CountMembers(clan);
  // So 2 members give 0.5 a step, 5 give 0.08 and 8 give 0.015.
  float chance = members < 3 ? 0.5f : members < 8 ? 0.08f : 0.015f;
  // Those who still wait for an answer count as members here, so that there is room if they are
  // all taken in.
  if (members + asked.Count(clan) >= ClanInfoData::MAX_MEMBERS || !step.chance.Chance(chance)) return;
  auto info = book.Read(clan, "", true);
  if (!info || (!info->isOpen && asked.Count(clan) >= MOST_APPLICANTS)) return;
  auto mate =
      ClanMate::MakeFor(step.data, clan, step.chance, std::max(80, book.WeightOf(clan)), info->minFame, step.time);
  if (!mate) return;
  // Stored before he asks or joins, because his name and profile are looked up in that row.
  mate->Keep(step.data);
  if (!info->isOpen) return asked.Ask(clan, mate->player);
  book.Add(clan, mate->player);
  book.Tell(clan, ClanMessageSubType::Joined, "JOINED", {mate->name});
  ClanTalk(step.data, step.time).Say(clan, "hello", step.chance.Range(10.0f, 200.0f), mate->player);
}

// Keeps the newest LINES_KEPT lines. With 1003 lines the offset lands on the 1001st newest, and it
// goes with the two older ones. With 1000 or fewer the subquery is null and nothing is deleted.
void Forget(WorldStep& step, const std::string& clan) {
  step.data.Run(
      "DELETE FROM clanChat WHERE clan = ?1 AND number <= (SELECT number FROM clanChat WHERE clan = ?1 ORDER BY number "
      "DESC LIMIT 1 OFFSET ?2)",
      {clan, int64_t(LINES_KEPT)});
}

const BackendStep matesLive("rivals' clans' life", [](WorldStep& step) {
  for (const std::string& clan : PlayedClans(step.data)) {
    if (step.chance.Chance(TALKS)) ClanTalk(step.data, step.time).Chatter(clan);
    if (step.chance.Chance(ASKS)) AskForOrbs(step, clan);
    Apply(step, clan);
    ClanOrbs(step.data, step.time).PromiseWhatNobodyGives(clan);
    if (step.isLast) Forget(step, clan);
  }
  if (!step.isLast) return;
  // Whoever loses his last request here counts as never having asked, so his next one starts from
  // the mates' base share.
  int64_t old = step.time.AddDays(-DAYS_OF_GIFTS).ticks;
  step.data.Run("DELETE FROM clanOrbGifts WHERE time < ?", {old});
  step.data.Run("DELETE FROM clanOrbRequests WHERE time < ?", {old});
});
}  // namespace
