/*
 * Lets officers invite a player and lets rivals answer. The request checks both sides, stores a
 * row with a due moment and sends a letter. A step of the world later takes the due rows of
 * rivals, who join through ClanApplications::Accept or decline in the chat. Rows of people are not
 * decided there; they count through IsInvited until their time is over.
 */
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanLetters.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// Officers ask players who are in no clan to come. Whom the server plays thinks about it for some minutes.

DESCRIBE(InviteUser) { FIELDS(playerId, requestId); }
DESCRIBE(InviteUser::Answer) {}

namespace {
constexpr int SOONEST_MINUTES = 3, LATEST_MINUTES = 25;
constexpr float COMES = 0.75f;

// For a rival, decided is when he answers; for everybody it is also the moment from which
// IsInvited counts the days.
const BackendTable invitations(
    "CREATE TABLE IF NOT EXISTS clanInvitations (clan TEXT NOT NULL, player TEXT NOT NULL, decided INTEGER NOT NULL, "
    "PRIMARY KEY (clan, player)) WITHOUT ROWID");

const BackendRow<InviteUser> invite([](BackendCall& call, const InviteUser& request) {
  // Throws, so each line after a check can rely on it.
  auto refuse = [](const char* reason) { throw BackendFailure{BackendErrorCode::FunctionFailed, reason}; };
  ClanBook book(call);
  std::string clan = book.ClanOf(call.playerId);
  if (clan.empty()) refuse(ClanRefusals::NO_CLAN);
  if (book.RoleOf(call.playerId) < ClanRole::General) refuse(ClanRefusals::NOT_ALLOWED);
  if (!book.ClanOf(request.playerId).empty()) refuse(ClanRefusals::PLAYER_HAS_CLAN);
  if (book.CountMembers(clan) >= ClanInfoData::MAX_MEMBERS) refuse(ClanRefusals::OWN_FULL);
  DateTime now = call.server.Now();
  ClanApplications asked(call.data, now);
  // Accept needs a player without a clan and a free place, both checked just above. The fame asked
  // for below does not matter to somebody who has already applied.
  if (asked.Has(clan, request.playerId)) {  // both want it
    asked.Accept(clan, request.playerId);
    return InviteUser::Answer{};
  }
  // An unknown player or a repeated invitation is answered like a success, but changes nothing: no
  // second letter, and the due moment stays.
  if (book.NameOf(request.playerId).empty() || asked.IsInvited(clan, request.playerId)) return InviteUser::Answer{};
  if (Statistics(call.data, now).Get(request.playerId, "Fame") < book.Read(clan, "", false)->minFame)
    refuse(ClanRefusals::PLAYERS_FAME_TOO_LOW);
  Random chance{uint32_t(now.ticks / TimeSpan::PER_SECOND)};
  DateTime decided = now + TimeSpan::Minutes(chance.Range(SOONEST_MINUTES, LATEST_MINUTES));
  // Replaces a row whose time is over but which still stands in the table.
  call.data.Run("INSERT OR REPLACE INTO clanInvitations VALUES (?, ?, ?)", {clan, request.playerId, decided.ticks});
  ClanLetters(call.data, now).Invite(request.playerId, clan);
  return InviteUser::Answer{};
});

// Who takes the place of a rival that leaves the rankings takes it here too.
void Decide(WorldStep& step, const std::string& clan, const std::string& player) {
  // Deleted first, so that he answers once, however it ends. If the clan is gone or he has found
  // another, nothing is said.
  step.data.Run("DELETE FROM clanInvitations WHERE clan = ? AND player = ?", {clan, player});
  ClanBook book(step.data, step.time);
  if (!book.Exists(clan) || !book.ClanOf(player).empty()) return;
  // A full clan is declined without drawing a chance; otherwise three in four come.
  bool comes = book.CountMembers(clan) < ClanInfoData::MAX_MEMBERS && step.chance.Chance(COMES);
  if (!comes) return book.Tell(clan, ClanMessageSubType::Left, "DECLINED", {book.NameOf(player)});
  ClanApplications(step.data, step.time).Accept(clan, player);
  // Only after Accept, which creates the row with rival at -1. It stays -1 if he has no number
  // among the rivals.
  step.data.Run(
      "UPDATE clanMembers SET rival = ifnull((SELECT number FROM rivals WHERE rivals.player = ?1), -1) WHERE player = "
      "?1",
      {player});
}

const BackendStep invitedDecide("clan invitations", [](WorldStep& step) {
  // Gathered before anything is decided, as Decide deletes from this table. A rival due in two
  // clans may join the first; the second then finds him taken.
  std::vector<std::pair<std::string, std::string>> due;
  step.data.Each(
      "SELECT clan, player FROM clanInvitations JOIN accounts USING (player) WHERE decided <= ? AND kind = 'rival'",
      {step.time.ticks}, [&](const Database::Row& row) { due.emplace_back(row.Text(0), row.Text(1)); });
  for (auto& [clan, player] : due) Decide(step, clan, player);
});
}  // namespace

// As long as its letter can be read.
bool ClanApplications::IsInvited(const std::string& clan, const std::string& player) const {
  bool is = false;
  // The days run from the due moment, not from the sending, so an invitation not yet due counts as
  // well.
  data_.Each("SELECT 1 FROM clanInvitations WHERE clan = ? AND player = ? AND decided > ?",
             {clan, player, now_.AddDays(-ClanLetters::DAYS_KEPT).ticks}, [&](const Database::Row&) { is = true; });
  return is;
}
