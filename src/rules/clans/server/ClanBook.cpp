/*
 * Keeps the clans, their members and their chat in tables, and turns rows into ClanMember and
 * ClanInfoData. People are read by one query, PEOPLE, and by ToMember, which puts computed
 * strength in place of statistics for those with a row in clanMates. Add and Remove write the rows
 * of members and then have UpdateClanParameters store the totals again, on which ranks and short
 * reads of a clan rest. Remove may also pass the mastership on or end the clan.
 */
#include "rules/clans/server/ClanBook.h"

#include "engine/base/letters.h"
#include "engine/base/plain_text.h"
#include "rules/clans/ClanMessage.h"
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanChests.h"
#include "rules/clans/server/ClanLetters.h"
#include "rules/clans/server/ClanMates.h"
#include "rules/clans/server/ClanOrbs.h"
#include "services/backend/BackendServer.h"
#include "services/backend/RivalGrowth.h"

namespace {
// "sought" is the name in small letters; the totals are those of the members when they were last counted. By
// "totalPower" clans are advised, and "teamPower" is what players see.
const BackendTable clans(
    "CREATE TABLE IF NOT EXISTS clans (id TEXT PRIMARY KEY, name TEXT NOT NULL, sought TEXT NOT NULL UNIQUE, "
    "banner TEXT NOT NULL, description TEXT NOT NULL, language TEXT NOT NULL, isOpen INTEGER NOT NULL, "
    "minFame INTEGER NOT NULL, xp INTEGER NOT NULL DEFAULT 0, battlesWon INTEGER NOT NULL DEFAULT 0, "
    "warFame INTEGER NOT NULL DEFAULT 0, founded INTEGER NOT NULL, members INTEGER NOT NULL DEFAULT 0, "
    "totalPower INTEGER NOT NULL DEFAULT 0, totalFame INTEGER NOT NULL DEFAULT 0)");
// Null until UpdateClanParameters has run for the clan; Read then takes totalPower in its place.
const BackendColumn teamPower("clans", "teamPower", "INTEGER");  // none until somebody counts
// "rival" is the number of the rival whose place that is, or -1.
const BackendTable members(
    "CREATE TABLE IF NOT EXISTS clanMembers (player TEXT PRIMARY KEY, clan TEXT NOT NULL, role INTEGER NOT NULL, "
    "since INTEGER NOT NULL, rival INTEGER NOT NULL DEFAULT -1) WITHOUT ROWID");
// The primary key leads from a player to his clan, this index from a clan to its players.
const BackendIndex byClan("CREATE INDEX IF NOT EXISTS clanMembersByClan ON clanMembers (clan)");
// "decided" is when a clan without officers among the players answers.
const BackendTable applications(
    "CREATE TABLE IF NOT EXISTS clanApplications (clan TEXT NOT NULL, player TEXT NOT NULL, time INTEGER NOT NULL, "
    "decided INTEGER NOT NULL, PRIMARY KEY (clan, player)) WITHOUT ROWID");
// AUTOINCREMENT keeps SQLite from using the number of a deleted line again, so later lines have
// higher numbers even after a clan's chat is gone.
const BackendTable chat(
    "CREATE TABLE IF NOT EXISTS clanChat (number INTEGER PRIMARY KEY AUTOINCREMENT, clan TEXT NOT NULL, "
    "time INTEGER NOT NULL, player TEXT NOT NULL, name TEXT NOT NULL, type INTEGER NOT NULL, subType INTEGER NOT NULL, "
    "text TEXT NOT NULL)");
const BackendIndex chatByTime("CREATE INDEX IF NOT EXISTS clanChatByTime ON clanChat (clan, time)");

// Of people who stand in a source with their player and role, and since when they do.
const std::string PEOPLE = [] {
  // ToMember reads these columns by position, so a new one belongs at the end or its numbers must
  // follow. Here stand 0 to 8; name and country from clanMates go before those of the account.
  std::string columns =
      "SELECT m.player, m.role, ifnull(mate.name, a.name), ifnull(mate.country, a.country), "
      "coalesce(mate.seed, rivals.seed, 0), mate.power, mate.diligence, mate.since, a.lastLogin";
  // Columns 9 to 13, in this order; a statistic that the player lacks counts as 0. Quarantine and
  // the day of joining follow as 14 and 15.
  for (const char* name : {"Power", "Fame", "CityLevel", "HqLevel", "Division"})
    columns += ", ifnull((SELECT value FROM statistics AS s WHERE s.name = '" + std::string(name) +
               "' AND s.season = 0 AND s.player = m.player), 0)";
  return columns + ", EXISTS (SELECT 1 FROM standings WHERE player = m.player AND quarantine = 1), m.since";
}();

// All five figures are derived from the one power that the mate has at this moment, so they fit
// together and grow without anything being written.
void Strengthen(ClanMember& member, const ClanMate& mate, DateTime now) {
  RivalGrowth grown = RivalGrowth::OfPower(mate.PowerAt(now));
  member.power = int(grown.Power);
  member.fame = int(grown.Fame);
  member.level = int(grown.CityLevel);
  member.hqLevel = int(grown.HqLevel);
  member.division = int(grown.Division);
}

ClanMember ToMember(const Database::Row& row, DateTime now) {
  constexpr double ONLINE_MINUTES = 10;
  ClanMember member;
  member.id = member.playFabPlayerId = member.playFabEntityId = row.Text(0);
  member.role = ClanRole(row.Integer(1));
  member.name = row.Text(2);
  member.country = row.Text(3);
  member.seed = row.Integer(4);
  member.power = int(row.Integer(9));
  member.fame = int(row.Integer(10));
  member.level = int(row.Integer(11));
  member.hqLevel = int(row.Integer(12));
  member.division = int(row.Integer(13));
  member.quarantine = row.Integer(14) != 0;
  // Power is null where the left join found no row in clanMates. Otherwise the computed figures
  // replace the statistics read above.
  if (!row.IsEmpty(5)) {
    ClanMate mate;
    mate.power = row.Number(5), mate.diligence = row.Number(6), mate.since = DateTime(row.Integer(7));
    Strengthen(member, mate, now);
  }
  // A seed other than 0 marks somebody whose absence is computed; for others the last login
  // counts.
  TimeSpan away = member.seed ? ClanMate::AwayFor(member.seed, now) : now - DateTime(row.Integer(8));
  member.since = DateTime(row.Integer(15), DateKind::Utc);
  // With a last login 5 days ago and joining 2 days ago, he counts as away for 2 days. For
  // applicants the moment of asking takes the place of joining.
  if (member.since.IsSet()) away = std::min(away, now - member.since);  // he was there when he came
  member.inactivity = float(std::max(0.0, away.TotalDays()));
  member.online = away.TotalMinutes() < ONLINE_MINUTES;
  return member;
}

// A rival's power as whoever visits him finds it.
std::vector<ClanMember> WithTeamPower(std::vector<ClanMember> people) {
  // This starts from the power on the ladder, so it must be done just once, and after whatever
  // needs that power itself. The list is a copy; the caller's stays as it was unless he moves it
  // in.
  for (ClanMember& one : people)
    if (one.seed) one.power = RivalGrowth::TeamOfPower(one.power);
  return people;
}

int PowerOf(const std::vector<ClanMember>& members) {
  int sum = 0;
  for (const ClanMember& member : members) sum += member.power;
  return sum;
}

// The positions are those of the query in Read. Column 11, the power on the ladder, is passed
// over; players get column 16, the team power.
ClanInfoData ToClan(const Database::Row& row) {
  ClanInfoData clan;
  clan.teamId = row.Text(0);
  clan.teamName = row.Text(1);
  clan.bannerBase64 = row.Text(2);
  clan.description = row.Text(3);
  clan.language = ClanInfoData::LanguageOf(row.Text(4));
  clan.isOpen = row.Integer(5) != 0;
  clan.minFame = int(row.Integer(6));
  clan.xp = int(row.Integer(7));
  clan.clanBattlesWins = int(row.Integer(8));
  clan.clanWarFame = int(row.Integer(9));
  clan.memberCount = int(row.Integer(10));
  clan.totalPower = int(row.Integer(16));
  // The stored total holds the members' fame alone: 900 of theirs and 100 from wars make 1000
  // here.
  clan.totalFame = int(row.Integer(12)) + clan.clanWarFame;
  clan.weightedPower = clan.totalPower / std::max(1, clan.memberCount);
  clan.joinRequestPending = row.Integer(13) != 0 && !clan.isOpen;  // it has opened since: he need not wait
  clan.ownerId = row.Text(14);
  clan.totalPrestige = int(row.Integer(15));
  return clan;
}

// Whoever is in no clan matches no row, and his profile stays as it is.
const BackendPortrait withClan([](BackendCall& call, PlayerProfile& player) {
  call.data.Each("SELECT name, banner FROM clanMembers JOIN clans ON clans.id = clan WHERE player = ?",
                 {player.playerId}, [&](const Database::Row& row) {
                   player.clanName = row.Text(0);
                   player.clanBanner = row.Text(1);
                 });
});
}  // namespace

ClanBook::ClanBook(BackendCall& call) : ClanBook(call.data, call.server.Now()) {}

std::string ClanBook::ClanOf(const std::string& player) const {
  std::string clan;
  data_.Each("SELECT clan FROM clanMembers WHERE player = ?", {player},
             [&](const Database::Row& row) { clan = row.Text(0); });
  return clan;
}

// A plain member, whom Add gives None, and somebody without a clan get the same answer. Membership
// has to be asked of ClanOf.
ClanRole ClanBook::RoleOf(const std::string& player) const {
  ClanRole role = ClanRole::None;
  data_.Each("SELECT role FROM clanMembers WHERE player = ?", {player},
             [&](const Database::Row& row) { role = ClanRole(row.Integer(0)); });
  return role;
}

// Those without an account may still have a name in clanMates. Empty means that neither table
// knows the player.
std::string ClanBook::NameOf(const std::string& player) const {
  std::string name;
  data_.Each("SELECT name FROM accounts WHERE player = ?1 UNION ALL SELECT name FROM clanMates WHERE player = ?1",
             {player}, [&](const Database::Row& row) { name = row.Text(0); });
  return name;
}

bool ClanBook::Exists(const std::string& clan) const {
  bool is = false;
  data_.Each("SELECT 1 FROM clans WHERE id = ?", {clan}, [&](const Database::Row&) { is = true; });
  return is;
}

int ClanBook::CountMembers(const std::string& clan) const {
  int64_t count = 0;
  data_.Each("SELECT count(*) FROM clanMembers WHERE clan = ?", {clan},
             [&](const Database::Row& row) { count = row.Integer(0); });
  return int(count);
}

// Whoever has no account at all, such as somebody known to clanMates alone, is no person either.
bool ClanBook::IsPerson(const std::string& player) const {
  bool is = false;
  data_.Each("SELECT 1 FROM accounts WHERE player = ? AND kind != 'rival'", {player},
             [&](const Database::Row&) { is = true; });
  return is;
}

bool ClanBook::IsPlayed(const std::string& clan) const {
  bool is = false;
  data_.Each("SELECT 1 FROM clanMembers JOIN accounts USING (player) WHERE clan = ? AND kind != 'rival' LIMIT 1",
             {clan}, [&](const Database::Row&) { is = true; });
  return is;
}

std::vector<ClanMember> ClanBook::ReadPeople(const std::string& source, const std::string& clan,
                                             const std::string& order) const {
  // The source must yield player, role and since, and hold one question mark for the clan. Source
  // and order become part of the statement's text, so nothing that a player has written may go
  // into them. The left joins keep people who are missing from the other tables.
  std::vector<ClanMember> all;
  data_.Each(PEOPLE + " FROM (" + source +
                 ") AS m LEFT JOIN clanMates AS mate ON mate.player = m.player LEFT JOIN accounts AS a ON "
                 "a.player = m.player LEFT JOIN rivals ON rivals.player = m.player ORDER BY " +
                 order,
             {clan}, [&](const Database::Row& row) { all.push_back(ToMember(row, now_)); });
  return all;
}
std::vector<ClanMember> ClanBook::MembersOf(const std::string& clan) const {
  // The 3 is the third column of PEOPLE, the name. The player's id settles equal names, so that
  // the order stays the same between calls.
  return ReadPeople("SELECT player, role, since FROM clanMembers WHERE clan = ?", clan, "m.role DESC, 3, m.player");
}
std::vector<ClanMember> ClanBook::ApplicantsOf(const std::string& clan) const {
  // Applications have no role and no day of joining, so -1 and the time of asking fill the columns
  // that PEOPLE expects.
  return WithTeamPower(ReadPeople("SELECT player, -1 AS role, time AS since FROM clanApplications WHERE clan = ?", clan,
                                  "m.since, m.player"));
}

// Without members the totals are those last stored. With them, power, fame and the number of
// members are worked out again from the people as they are now, and nothing is written back. An
// unknown id gives an empty result.
std::optional<ClanInfoData> ClanBook::Read(const std::string& id, const std::string& reader, bool withMembers) const {
  std::optional<ClanInfoData> clan;
  data_.Each(
      "SELECT id, name, banner, description, language, isOpen, minFame, xp, battlesWon, warFame, members, "
      "totalPower, totalFame, EXISTS (SELECT 1 FROM clanApplications WHERE clan = id AND player = ?1), "
      "ifnull((SELECT player FROM clanMembers WHERE clan = id AND role = ?3), ''), ifnull((SELECT sum(value) FROM "
      "clanMembers JOIN statistics AS s USING (player) WHERE clan = id AND s.name = 'Prestige' AND s.season = 0), "
      "0), ifnull(teamPower, totalPower) FROM clans WHERE id = ?2",
      {reader, id, int64_t(ClanRole::ClanMaster)}, [&](const Database::Row& row) { clan = ToClan(row); });
  if (!clan) return clan;
  clan->ownerName = NameOf(clan->ownerId);
  clan->isInvited = ClanApplications(data_, now_).IsInvited(id, reader);
  if (!withMembers) return clan;
  clan->leaderboardRank = RankOf(id);
  clan->members = MembersOf(id);
  clan->memberCount = int(clan->members.size());
  // Starts again from the war fame, since the total from the row already holds the members' stored
  // fame and would count it twice.
  clan->totalFame = clan->clanWarFame;
  for (const ClanMember& member : clan->members) clan->totalFame += member.fame;
  // Before the sum, so that the total is in team power, as in a read without members.
  clan->members = WithTeamPower(std::move(clan->members));
  clan->totalPower = PowerOf(clan->members);
  clan->weightedPower = clan->totalPower / std::max(1, clan->memberCount);
  return clan;
}

// Uses the power on the ladder, unlike weightedPower, which is in team power. Members with 300,
// 500 and 100 give 300; a clan without members gives 0.
int ClanBook::WeightOf(const std::string& clan) const {
  const std::vector<ClanMember> members = MembersOf(clan);
  return PowerOf(members) / std::max(1, int(members.size()));
}

// Counts the clans that stand before this one, by stored totals. Of equals, the smaller id is
// ahead: if a, b and c all have 1000, b finds only a before it and gets 1. The clan never counts
// itself, and empty clans are left out.
int ClanBook::RankOf(const std::string& clan) const {
  int64_t better = 0;
  data_.Each(
      "SELECT count(*) FROM clans AS other JOIN clans AS own ON own.id = ? WHERE other.members > 0 AND "
      "(other.totalFame "
      "+ other.warFame, own.id) > (own.totalFame + own.warFame, other.id)",
      {clan}, [&](const Database::Row& row) { better = row.Integer(0); });
  return int(better);
}

// The player must be in no clan, as he is the table's primary key and the insert does not replace.
// His requests to other clans go too, so nobody else can take him in on an old one.
void ClanBook::Add(const std::string& clan, const std::string& player, ClanRole role) {
  data_.Run("DELETE FROM clanApplications WHERE player = ?", {player});
  data_.Run("INSERT INTO clanMembers (player, clan, role, since) VALUES (?, ?, ?, ?)",
            {player, clan, int64_t(role), now_.ticks});
  UpdateClanParameters(clan);
}

void ClanBook::Remove(const std::string& player) {
  std::string clan = ClanOf(player);
  if (clan.empty()) return;
  if (RoleOf(player) == ClanRole::ClanMaster) {
    // The heir is sought while the master is still among the members; if there is none, the clan
    // ends and nothing below is done.
    std::string heir = ClanInfoData::GetNextClanMasterID(MembersOf(clan));
    if (heir.empty()) return Dissolve(clan);
    SetRole(heir, ClanRole::ClanMaster);
    Tell(clan, ClanMessageSubType::Migrated, "MIGRATE", {NameOf(heir)});
    ClanLetters(data_, now_).Write(heir, ClanActionType::PROMOTE, clan, "");
  }
  // Must come before his row is deleted, because points of those whom the server plays are
  // computed only while they belong to the clan.
  ClanChests::KeepPointsOf(data_, player, now_);
  data_.Run("DELETE FROM clanMembers WHERE player = ?", {player});
  data_.Run("DELETE FROM clanInvitations WHERE clan = ? AND player = ?", {clan, player});  // it has served
  ClanOrbs(data_, now_).Leave(player);
  ClanMate::Forget(data_, player);
  // Last, since it counts the rows that are left.
  UpdateClanParameters(clan);
}

// Takes the role from nobody else. When Remove names an heir, the clan has two masters until the
// old one's row is deleted.
void ClanBook::SetRole(const std::string& player, ClanRole role) {
  data_.Run("UPDATE clanMembers SET role = ? WHERE player = ?", {int64_t(role), player});
}

// The totals are a snapshot: members' later growth shows in them only after the next call. Both
// powers are stored, the plain one and the one that players see. War fame is not in the fame here;
// readers add it.
void ClanBook::UpdateClanParameters(const std::string& clan) {
  const std::vector<ClanMember> members = MembersOf(clan);
  int64_t fame = 0;
  for (const ClanMember& member : members) fame += member.fame;
  data_.Run("UPDATE clans SET members = ?, totalPower = ?, totalFame = ?, teamPower = ? WHERE id = ?",
            {int64_t(members.size()), int64_t(PowerOf(members)), fame, int64_t(PowerOf(WithTeamPower(members))), clan});
}

// The line is the system mark, the keyword and then each value after a #. Marks within values are
// taken out, so a player named A#b cannot add a value: ENTER is followed by #Ab. Player and name
// stay empty, as nobody said it.
void ClanBook::Tell(const std::string& clan, ClanMessageSubType what, const std::string& keyword,
                    const std::vector<std::string>& values) {
  std::string text = ClanMessage::SYSTEM + keyword;
  for (const std::string& value : values) text += "#" + WithoutMarks(value);
  data_.Run("INSERT INTO clanChat (clan, time, player, name, type, subType, text) VALUES (?, ?, '', '', ?, ?, ?)",
            {clan, now_.ticks, int64_t(ClanMessageType::System), int64_t(what), text});
}

std::string ClanBook::WithoutMarks(const std::string& text) {
  std::string plain = text;
  std::erase(plain, '#');
  return plain;
}

void ClanBook::Dissolve(const std::string& clan) {
  // Applicants get their letters while the table still tells who they are.
  for (const ClanMember& applicant : ApplicantsOf(clan))
    ClanLetters(data_, now_).Refuse(applicant.playFabPlayerId, clan);
  // Before the loop, which empties the very table that this selection reads.
  data_.Run("DELETE FROM clanMates WHERE player IN (SELECT player FROM clanApplications WHERE clan = ?)", {clan});
  // A table's name cannot be bound as a parameter, so it is pasted in from this fixed list; the
  // clan is bound.
  for (const char* table : {"clanMembers", "clanApplications", "clanInvitations", "clanChat"})
    data_.Run("DELETE FROM " + std::string(table) + " WHERE clan = ?", {clan});
  data_.Run("DELETE FROM clans WHERE id = ?", {clan});
}

// Unfit letters turn into blanks instead of vanishing, so that words on two lines stay apart. The
// limit counts letters, not bytes. The result may be empty, and blanks within it are not merged.
std::string CleanLine(const std::string& text, int mostLetters) {
  // Marks that turn the direction of what follows would reach beyond the text.
  auto isUnfit = [](char32_t letter) {
    // Control characters, the separators of lines and paragraphs, the marks of direction, and the
    // sign that stands for unreadable input.
    return letter < U' ' || (letter >= 0x7F && letter < 0xA0) || letter == 0x2028 || letter == 0x2029 ||
           (letter >= 0x202A && letter <= 0x202E) || (letter >= 0x2066 && letter <= 0x2069) || letter == 0xFFFD;
  };
  std::u32string letters;
  for (char32_t letter : ToLetters(text)) letters += isUnfit(letter) ? U' ' : letter;
  std::string line(Trim(ToUtf8(letters)));
  letters = ToLetters(line);
  // Trimmed again, since the cut can fall behind a blank: "ab cd" cut to 3 letters would end in
  // one.
  if (int(letters.size()) > mostLetters) line = Trim(ToUtf8(letters.substr(0, size_t(mostLetters))));
  return line;
}
