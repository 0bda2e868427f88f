/*
 * Keeps clan wars in the database and carries them from the search for an enemy to the prizes.
 * Time passes only when somebody looks: Running and DoWhatIsDue catch up on a due search, the
 * fights since the last look and an end that has come. Each object works at one fixed time, now_,
 * and a second one with an earlier time is made where something must happen as of then. The rules
 * of the fights are in ClanWarRules; here their record is loaded, changed and written back. Since
 * a war is changed as a copy, what is not passed to Keep is lost.
 */
#include "rules/clan_wars/server/ClanWars.h"

#include "data/clans/PlayFabDataModule.h"
#include "engine/base/random.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/WarLife.h"
#include "services/backend/BackendServer.h"
#include "services/backend/InventoryRequests.h"
#include "services/backend/WorldClock.h"

namespace {
// "lived" is up to when members whom the server plays have fought; "record" is a ClanWarDetails as ClanWarRules has it.
const BackendTable wars(
    "CREATE TABLE IF NOT EXISTS clanWars (id INTEGER PRIMARY KEY AUTOINCREMENT, first TEXT NOT NULL, second TEXT NOT "
    "NULL, isOver INTEGER NOT NULL DEFAULT 0, ends INTEGER NOT NULL, lead REAL NOT NULL, lived INTEGER NOT NULL, "
    "record TEXT "
    "NOT NULL)");
// A clan can stand on either side of a war, and queries ask for both, so each column has its
// index.
const BackendIndex warsByFirst("CREATE INDEX IF NOT EXISTS clanWarsByFirst ON clanWars (first)");
const BackendIndex warsBySecond("CREATE INDEX IF NOT EXISTS clanWarsBySecond ON clanWars (second)");
// One row for each clan that searches: "since" is when it began, "found" when it looks for an
// enemy next. The key on the clan allows no second search beside the first.
const BackendTable searches(
    "CREATE TABLE IF NOT EXISTS clanWarSearches (clan TEXT PRIMARY KEY, since INTEGER NOT NULL, found INTEGER NOT "
    "NULL) WITHOUT ROWID");
const BackendColumn nextWar("clans", "nextWar", "INTEGER NOT NULL DEFAULT 0");
const BackendColumn hasCancelled("clans", "hasCancelledSearch", "INTEGER NOT NULL DEFAULT 0");  // since its last war

constexpr int WARS_KEPT = 10;  // of each clan
constexpr const char *PRIZE_CATALOG = "CharacterTest", *PRIZE = "ClanWarsReward";

constexpr float STARTS = 0.03f;  // in ten minutes, where the server's members lead a clan

// What is due comes first, so that wars which have run out are closed before clans are picked for
// a new search. Each of those clans draws its own chance.
const BackendStep warsGoOn("rivals' clans' wars", [](WorldStep& step) {
  ClanWars wars(step.data, step.time);
  wars.DoWhatIsDue();
  for (const std::string& clan : wars.LedByMates())
    if (step.chance.Chance(STARTS)) wars.Search(clan);
});
}  // namespace

ClanWars::ClanWars(BackendCall& call) : ClanWars(call.data, call.server.Now()) {}

// ---- Looking for a war

DateTime ClanWars::SearchingSince(const std::string& clan) const {
  // Stays unset when the clan is not searching, which CancelSearch relies on.
  DateTime since;
  data_.Each("SELECT since FROM clanWarSearches WHERE clan = ?", {clan},
             [&](const Database::Row& row) { since = DateTime(row.Integer(0), DateKind::Utc); });
  return since;
}

DateTime ClanWars::NextLook() const {
  constexpr float SOONEST = 8, LATEST = 25;  // seconds
  // The wait is drawn from the time itself, so asking twice at the same now_ gives the same
  // moment.
  return now_ + TimeSpan::Seconds(Random(uint32_t(now_.ticks)).Range(SOONEST, LATEST));
}

// Searching again replaces the row and starts the time anew. Neither a running war nor nextWar is
// looked at here, so the caller has to do that first, as LedByMates does in its query.
void ClanWars::Search(const std::string& clan) {
  data_.Run("INSERT OR REPLACE INTO clanWarSearches VALUES (?, ?, ?)", {clan, now_.ticks, NextLook().ticks});
  book_.Tell(clan, ClanMessageSubType::ClanWarSearching, "CLAN_WAR_SEARCHING", {""});
}

void ClanWars::StopSearch(const std::string& clan) { data_.Run("DELETE FROM clanWarSearches WHERE clan = ?", {clan}); }

void ClanWars::CancelSearch(const std::string& clan) {
  // Without a search there is nothing to cancel, and neither the message nor the mark may appear.
  if (!SearchingSince(clan).IsSet()) return;
  book_.Tell(clan, ClanMessageSubType::ClanWarCancelled, "CLAN_WAR_CANCELLED", {""});
  data_.Run("UPDATE clans SET hasCancelledSearch = 1 WHERE id = ?", {clan});
  StopSearch(clan);
}

bool ClanWars::HasCancelledSearch(const std::string& clan) const {
  bool has = false;
  data_.Each("SELECT hasCancelledSearch FROM clans WHERE id = ?", {clan},
             [&](const Database::Row& row) { has = row.Integer(0) != 0; });
  return has;
}

// Answers whether the search is over, not whether there is a war: true also when the clan itself
// can't be read any more, so that its search does not stay for good. False means that it should
// look again later.
bool ClanWars::FindEnemy(const std::string& clan) {
  auto own = book_.Read(clan, "");
  std::string found = own ? ChooseEnemy(*own) : "";
  auto enemy = found.empty() ? std::nullopt : book_.Read(found, "");
  if (own && !enemy) return false;
  // Both searches end before the war begins, as the enemy may have been looking as well and must
  // not find a second one.
  StopSearch(clan);
  StopSearch(found);
  if (enemy) Begin(*own, *enemy);
  return true;
}

// Clans that look for a war themselves, and those without any person, who are always ready.
std::vector<ClanWars::Enemy> ClanWars::FindFree(const std::string& clan) const {
  std::vector<Enemy> free;
  // Leaves out the clan itself, empty clans and those in a running war. The inner NOT EXISTS lets
  // through a clan that is not searching only if none of its members has an account of a kind
  // other than 'rival'.
  data_.Each(
      "SELECT id, members, ifnull(teamPower, totalPower), searches.clan IS NOT NULL FROM clans LEFT JOIN "
      "clanWarSearches AS searches ON searches.clan = id WHERE id != ?1 AND members > 0 AND NOT EXISTS (SELECT 1 FROM "
      "clanWars WHERE isOver = 0 AND "
      "(first = clans.id OR second = clans.id)) AND (searches.clan IS NOT NULL OR NOT EXISTS (SELECT 1 "
      "FROM clanMembers AS m JOIN accounts AS a ON a.player = m.player WHERE m.clan = clans.id AND a.kind != 'rival')) "
      "ORDER BY id",
      {clan}, [&](const Database::Row& row) {
        // Power is taken per member, so that clans of different sizes can be compared, and is at
        // least 1. A clan of 10 with 5000 in all has 500.
        free.push_back({row.Text(0), int(GetClanTier(int(row.Integer(1)))),
                        std::max(1.0, row.Number(2) / row.Number(1)), row.Integer(3) != 0});
      });
  return free;
}

// Chance decides among clans of the same size; one of another size must be of like strength. Who looks for a war
// himself comes first.
std::string ClanWars::ChooseEnemy(const ClanInfoData& clan) const {
  int tier = int(GetClanTier(int(clan.members.size())));
  std::vector<Enemy> free = FindFree(clan.teamId);
  auto isLike = [&](const Enemy& enemy) {
    return std::abs(enemy.power - clan.weightedPower) < ClanWarsRemoteProperties::Get().ClanWarsPowerDiff;
  };
  // The order of the loops is the order of preference: searching clans of the same tier, then of
  // the next higher and the next lower, and after those the same three among clans that are not
  // searching. The first group with any fitting clan decides, and chance picks within it.
  for (bool isSearching : {true, false})
    for (int of : {tier, tier + 1, tier - 1}) {
      std::vector<std::string> fitting;
      for (const Enemy& enemy : free)
        if (enemy.isSearching == isSearching && enemy.tier == of && (of == tier || isLike(enemy)))
          fitting.push_back(enemy.clan);
      if (!fitting.empty()) return Random(uint32_t(now_.ticks / 1000)).Pick(fitting);
    }
  return "";
}

// ---- Wars

void ClanWars::Begin(const ClanInfoData& first, const ClanInfoData& second) {
  // Positive when the first clan is the stronger one, negative when the second is. 1100 against
  // 1000 gives about 0.095; 1200 against 1000 would give 0.18 and is cut to 0.15. Powers count as
  // at least 1, so neither the division nor the logarithm meets a 0.
  constexpr double HIGHEST_LEAD = 0.15;  // a clan that finds none as weak still wins two wars of five
  ClanWarDetails war = ClanWarRules::Begin(first, second, now_);
  double lead = std::log(double(std::max(1, first.weightedPower)) / double(std::max(1, second.weightedPower)));
  // The end is stored beside the record so that DoWhatIsDue can find wars that have run out
  // without reading each record. "lived" starts at the beginning of the war, as nobody has fought
  // yet.
  data_.Run("INSERT INTO clanWars (first, second, ends, lead, lived, record) VALUES (?, ?, ?, ?, ?, ?)",
            {first.teamId, second.teamId, ClanWarRules::EndOf(war).ticks, std::clamp(lead, -HIGHEST_LEAD, HIGHEST_LEAD),
             now_.ticks, PlayFabDataModule::PrepareSaveData(ToJson(war))});
  book_.Tell(first.teamId, ClanMessageSubType::ClanWarStarted, "CLAN_WAR_STARTED", {second.teamName, first.teamName});
  book_.Tell(second.teamId, ClanMessageSubType::ClanWarStarted, "CLAN_WAR_STARTED", {first.teamName, second.teamName});
}

std::optional<ClanWars::War> ClanWars::Running(const std::string& clan) {
  DateTime due;
  data_.Each("SELECT found FROM clanWarSearches WHERE clan = ?", {clan},
             [&](const Database::Row& row) { due = DateTime(row.Integer(0), DateKind::Utc); });
  // The search is carried out as of the moment it was due, so a war found late still begins at
  // that time. If no enemy was found, the next look is counted from the present, and looks missed
  // in between are not made up for.
  if (due.IsSet() && due <= now_ && !ClanWars(data_, due).FindEnemy(clan))
    data_.Run("UPDATE clanWarSearches SET found = ? WHERE clan = ?", {NextLook().ticks, clan});
  std::optional<War> war;
  data_.Each("SELECT id, lead, lived, record FROM clanWars WHERE isOver = 0 AND (first = ?1 OR second = ?1)", {clan},
             [&](const Database::Row& row) {
               war = War{row.Integer(0), row.Number(1), DateTime(row.Integer(2), DateKind::Utc),
                         PlayFabDataModule::LoadData<ClanWarDetails>(row.Text(3))};
             });
  // A record that can't be read would otherwise keep the clan in a war without end, so it is
  // marked as over. No prizes are given and nobody is told.
  if (war && !war->details.extraData) {
    Log::Error("[ERROR] The war {0} can't be read any more, and is over", war->id);
    data_.Run("UPDATE clanWars SET isOver = 1 WHERE id = ?", {war->id});
    return std::nullopt;
  }
  // Orders are dropped before the time since is lived through, so that those of former officers no
  // longer stand when WarLife gets the war. Live answers false when the war has just ended, and
  // then there is none running.
  if (war) DropOrders(war->details);
  if (!war || Live(*war)) return war;
  return std::nullopt;
}

// Of those who have left the clan since, or lead it no longer.
void ClanWars::DropOrders(ClanWarDetails& war) const {
  // The giver must still be in the clan and at least a General. His order is cancelled and not
  // erased, so his waiting time goes on. This alone writes nothing to the database.
  for (int team : {0, 1}) {
    const auto& side = war.extraData->teams[size_t(team)];
    std::vector<std::string> gone;
    for (const auto& order : side.orders)
      if (book_.ClanOf(order.playerId) != side.teamId || book_.RoleOf(order.playerId) < ClanRole::General)
        gone.push_back(order.playerId);
    for (const std::string& player : gone) ClanWarRules::CancelOrder(war, team, player);
  }
}

// Writes the record and the time lived up to. The columns "ends" and "isOver" are left alone, so
// whoever closes a war sets the latter himself.
void ClanWars::Keep(const War& war) {
  data_.Run("UPDATE clanWars SET lived = ?, record = ? WHERE id = ?",
            {war.lived.ticks, PlayFabDataModule::PrepareSaveData(ToJson(war.details)), war.id});
}

std::vector<std::string> ClanWars::PersonsIn(const ClanWarDetails& war) const {
  std::vector<std::string> persons;
  // Participants without an account row are not counted as persons either.
  for (const Participant& who : *war.participants)
    data_.Each("SELECT 1 FROM accounts WHERE player = ? AND kind != 'rival'", {who.id},
               [&](const Database::Row&) { persons.push_back(who.id); });
  return persons;
}

// Goes by the role somebody has now, not by the one he had when the war began.
std::vector<std::string> ClanWars::OfficersIn(const ClanWarDetails& war) const {
  std::vector<std::string> officers;
  for (const Participant& who : *war.participants)
    if (book_.RoleOf(who.id) >= ClanRole::General) officers.push_back(who.id);
  return officers;
}

// Brings the war up to now_ and answers whether it still goes on. Once the end has come it also
// closes the war, so the caller must not go on using it as a running one.
bool ClanWars::Live(War& war) {
  const auto& teams = war.details.extraData->teams;
  int64_t clans = 0;
  data_.Each("SELECT count(*) FROM clans WHERE id IN (?, ?)", {teams[0].teamId, teams[1].teamId},
             [&](const Database::Row& row) { clans = row.Integer(0); });
  if (clans < 2 && now_ < ClanWarRules::EndOf(war.details))  // nobody fights on against a clan that is gone
    war.details.extraData->endDateInTicks = war.details.timeLeftInTicks = now_.ticks;
  // Nothing is fought after the end, however late somebody looks.
  DateTime until = std::min(now_, ClanWarRules::EndOf(war.details));
  bool fights = until > ClanWarRules::FightsBegin(war.details) && until > war.lived;
  std::vector<std::string> persons = fights ? PersonsIn(war.details) : std::vector<std::string>();
  // The span is written back only if something came of it. Otherwise "lived" stays where it was,
  // and the next look covers the same span and what has been added to it.
  if (fights && WarLife(war.details, war.lead, persons, OfficersIn(war.details)).LiveThrough(war.lived, until) > 0) {
    for (int team : {0, 1})
      for (const auto& order : war.details.extraData->teams[size_t(team)].orders)
        if (order.orderType && order.timeInTicks > war.lived.ticks &&
            std::count(persons.begin(), persons.end(), order.playerId) == 0)
          TellOrder(war.details, team, order);
    war.lived = until;
    Keep(war);
  }
  if (now_ < ClanWarRules::EndOf(war.details)) return true;
  End(war);
  return false;
}

void ClanWars::TellOrder(const ClanWarDetails& war, int team, const ClanWarDetails::WarOrder& order) {
  const std::string& clan = war.extraData->teams[size_t(team)].teamId;
  if (!book_.IsPlayed(clan)) return;
  // Orders are stored in team 0's count, so team 1 is told the mirrored place. The text counts
  // from 1: place 0 is called "1".
  int place = team == 1 ? ClanWarPoint::All()[size_t(order.targetIndex)].mirror : order.targetIndex;
  // The message carries the time of the order, not the time at which somebody looked.
  ClanBook(data_, DateTime(order.timeInTicks, DateKind::Utc))
      .Tell(clan, ClanMessageSubType::Order, "CLAN_WARS_ORDER",
            {book_.NameOf(order.playerId), std::to_string(place + 1)});
}

void ClanWars::End(War& war) {
  // Has to come first: winner, gains and prizes below all read the points that Finish books. Keep
  // then stores the finished record.
  ClanWarRules::Finish(war.details);
  data_.Run("UPDATE clanWars SET isOver = 1 WHERE id = ?", {war.id});
  Keep(war);
  const auto& teams = war.details.extraData->teams;
  DateTime end = ClanWarRules::EndOf(war.details);
  int winner = ClanWarRules::WinnerOf(war.details);
  for (int team : {0, 1}) {
    const auto &own = teams[size_t(team)], &other = teams[size_t(1 - team)];
    auto gains = ClanWarRules::GainsOf(war.details, team);
    // battlesWon grows by the XP of the fights, which is 1 for each fight with points until a
    // member reaches his limit. The wait for the next war is counted from the end of this one,
    // even if it is closed later, and the mark of a cancelled search is cleared.
    data_.Run(
        "UPDATE clans SET xp = xp + ?, battlesWon = battlesWon + ?, warFame = warFame + ?, nextWar = ?, "
        "hasCancelledSearch = 0 WHERE id = ?",
        {int64_t(gains.xp), int64_t(gains.battles), int64_t(gains.fame),
         (end + TimeSpan::Hours(ClanWarsRemoteProperties::Get().warCooldownHours)).ticks, own.teamId});
    ClanBook(data_, end)
        .Tell(own.teamId, ClanMessageSubType::ClanWarFinished, "CLAN_WAR_FINISHED",
              {winner < 0       ? "DRAW"
               : winner == team ? "WIN"
                                : "LOSE",
               own.teamName, other.teamName});
  }
  // Prizes go to persons who have attacked at least once, even if they won no points.
  // FindParticipant can't miss here, since PersonsIn took the names from the same list.
  for (const std::string& person : PersonsIn(war.details)) {
    const Participant& who = *ClanWarRules::FindParticipant(war.details, person);
    if (who.AttackCount > 0)
      InventoryItem::Grant(data_, now_, person, InventoryItem::Find(PRIZE_CATALOG, PRIZE),
                           ToJson(ClanWarRules::PrizeOf(war.details, who)));
  }
  // Keeps the newest wars of each of the two clans: with 12 there, the 2 oldest go. SQLite wants a
  // LIMIT before an OFFSET, and -1 means no limit. A war has one row for both sides, so one that
  // is dropped for this clan also disappears from its enemy's past.
  for (auto& team : teams)
    data_.Run(
        "DELETE FROM clanWars WHERE isOver = 1 AND id IN (SELECT id FROM clanWars WHERE first = ?1 OR second = ?1 "
        "ORDER BY id DESC LIMIT -1 OFFSET ?2)",
        {team.teamId, int64_t(WARS_KEPT)});
}

// Newest first. Records that can't be read are skipped after the limit has been applied, so fewer
// than "count" may come back.
std::vector<ClanWarDetails> ClanWars::Past(const std::string& clan, int count) const {
  std::vector<ClanWarDetails> past;
  data_.Each("SELECT record FROM clanWars WHERE isOver = 1 AND (first = ?1 OR second = ?1) ORDER BY id DESC LIMIT ?2",
             {clan, int64_t(count)}, [&](const Database::Row& row) {
               auto war = PlayFabDataModule::LoadData<ClanWarDetails>(row.Text(0));
               if (war.extraData) past.push_back(std::move(war));
             });
  return past;
}

DateTime ClanWars::NextWar(const std::string& clan) const {
  DateTime next;
  data_.Each("SELECT nextWar FROM clans WHERE id = ?", {clan},
             [&](const Database::Row& row) { next = DateTime(row.Integer(0), DateKind::Utc); });
  return next;
}

void ClanWars::DoWhatIsDue() {
  // The names are collected before any is handled, because Running changes the very tables that
  // the query reads. For a war that has run out the first clan is enough, as closing it settles
  // both sides.
  std::vector<std::string> clans;
  data_.Each(
      "SELECT clan FROM clanWarSearches WHERE found <= ?1 UNION SELECT first FROM clanWars WHERE isOver = 0 AND ends "
      "<= "
      "?1",
      {now_.ticks}, [&](const Database::Row& row) { clans.push_back(row.Text(0)); });
  for (const std::string& clan : clans) Running(clan);
}

// Finds clans that have persons among their members, but none of them with the rank of a General,
// so that the server's members lead. Only persons are left when max(m.role) is taken. Clans that
// must still wait, search already or are at war are left out, so Search can be called for each of
// these.
std::vector<std::string> ClanWars::LedByMates() const {
  std::vector<std::string> clans;
  data_.Each(
      "SELECT m.clan FROM accounts CROSS JOIN clanMembers AS m USING (player) JOIN clans ON clans.id = m.clan WHERE "
      "kind != 'rival' AND nextWar <= ?1 GROUP BY m.clan HAVING max(m.role) < ?2 AND NOT EXISTS (SELECT 1 FROM "
      "clanWarSearches WHERE clan = m.clan) AND NOT EXISTS (SELECT 1 FROM clanWars WHERE isOver = 0 AND (first = "
      "m.clan OR second = m.clan)) ORDER BY m.clan",
      {now_.ticks, int64_t(ClanRole::General)}, [&](const Database::Row& row) { clans.push_back(row.Text(0)); });
  return clans;
}
