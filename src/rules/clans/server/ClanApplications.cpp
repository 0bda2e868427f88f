/*
 * Keeps the requests to join a clan, one row for each clan and player, from Ask until Accept or
 * Reject. Decide answers what is due, through the same two methods that an officer's answer can
 * use. Accept leaves the deleting of rows to ClanBook::Add, which drops the player's requests to
 * every clan, while Reject deletes just the one. Neither looks whether there is room or whether he
 * has a clan by now, so the caller must.
 */
#include "rules/clans/server/ClanApplications.h"

#include "rules/clans/server/ClanLetters.h"
#include "rules/clans/server/ClanMates.h"
#include "rules/clans/server/ClanTalk.h"

namespace {
constexpr double DAYS_KEPT = 7;
constexpr int LEAST_MINUTES = 2, MOST_MINUTES = 12;
}  // namespace

void ClanApplications::Ask(const std::string& clan, const std::string& player) {
  Random chance{uint32_t(now_.ticks / TimeSpan::PER_SECOND)};
  DateTime decided = now_ + TimeSpan::Minutes(chance.Range(LEAST_MINUTES, MOST_MINUTES));
  // Asking again changes nothing: the first row stays, with its time and its due moment.
  data_.Run("INSERT OR IGNORE INTO clanApplications VALUES (?, ?, ?, ?)", {clan, player, now_.ticks, decided.ticks});
}

bool ClanApplications::Has(const std::string& clan, const std::string& player) const {
  bool has = false;
  data_.Each("SELECT 1 FROM clanApplications WHERE clan = ? AND player = ?", {clan, player},
             [&](const Database::Row&) { has = true; });
  return has;
}

int ClanApplications::Count(const std::string& clan) const {
  int64_t count = 0;
  data_.Each("SELECT count(*) FROM clanApplications WHERE clan = ?", {clan},
             [&](const Database::Row& row) { count = row.Integer(0); });
  return int(count);
}

void ClanApplications::Accept(const std::string& clan, const std::string& player) {
  ClanTalk(data_, now_).Say(clan, "welcome", 8);  // one of those who were there before
  book_.Add(clan, player);
  std::string name = book_.NameOf(player);
  book_.Tell(clan, ClanMessageSubType::Joined, "ENTER", {name});
  ClanLetters(data_, now_).Write(player, ClanActionType::JOIN, clan, name);
}

void ClanApplications::Reject(const std::string& clan, const std::string& player) {
  data_.Run("DELETE FROM clanApplications WHERE clan = ? AND player = ?", {clan, player});
  ClanLetters(data_, now_).Refuse(player, clan);
  ClanMate::Forget(data_, player);
}

// With a person as officer a due request waits, and once it is older than 7 days it is refused,
// never accepted. Without one, it is answered at the first call after its 2 to 12 minutes.
void ClanApplications::Decide() {
  struct Due {
    std::string clan, player;
    bool isOld;
  };
  // Gathered first, because the answers delete rows from the table that is being read.
  std::vector<Due> due;
  data_.Each("SELECT clan, player, time < ? FROM clanApplications WHERE decided <= ?",
             {now_.AddDays(-DAYS_KEPT).ticks, now_.ticks}, [&](const Database::Row& row) {
               due.push_back({row.Text(0), row.Text(1), row.Integer(2) != 0});
             });
  for (const Due& one : due) {
    if (!Has(one.clan, one.player)) continue;  // another clan has just taken him in
    bool hasOfficer = false;                   // who is a player
    data_.Each(
        "SELECT 1 FROM clanMembers JOIN accounts USING (player) WHERE clan = ? AND role >= 0 AND kind != 'rival'",
        {one.clan}, [&](const Database::Row&) { hasOfficer = true; });
    if (hasOfficer && !one.isOld) continue;
    // Members are counted anew for each request. With one place left and two requests due, the
    // first gets it and the second is refused.
    if (!hasOfficer && book_.ClanOf(one.player).empty() && book_.CountMembers(one.clan) < ClanInfoData::MAX_MEMBERS)
      Accept(one.clan, one.player);
    else
      Reject(one.clan, one.player);
  }
}
