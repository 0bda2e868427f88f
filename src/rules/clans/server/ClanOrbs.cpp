/*
 * Keeps requests for orbs and the gifts made to them. A promise of a mate is a gift row whose time
 * lies ahead; it becomes a gift when that time passes, without any further step. Ask stores a
 * request and plans such promises, Give books gifts of both kinds, and a gift for now pushes out
 * promises that no longer fit. Queries that tell what was received therefore stop at now_.
 */
#include "rules/clans/server/ClanOrbs.h"

#include "engine/base/guid.h"
#include "rules/clans/server/ChatRequests.h"
#include "rules/clans/server/ClanTalk.h"
#include "services/backend/BackendServer.h"

namespace {
// Of a request that the mates fill, and more of it for every orb that the player gave since his last one.
constexpr double FILLED_BY_MATES = 0.4, FILLED_FOR_ORB_GIVEN = 0.05;
// How long a request can be filled, counted from when it was made. Queries, planning and Give
// share it.
const TimeSpan OPEN = TimeSpan::Days(OrbRequest::ORB_REQUEST_DAYS);

const BackendTable requests(
    "CREATE TABLE IF NOT EXISTS clanOrbRequests (id TEXT PRIMARY KEY, clan TEXT NOT NULL, player TEXT NOT NULL, "
    "color INTEGER NOT NULL, amount INTEGER NOT NULL, message TEXT NOT NULL, time INTEGER NOT NULL)");
const BackendIndex requestsOfClan("CREATE INDEX IF NOT EXISTS clanOrbRequestsByClan ON clanOrbRequests (clan, time)");
const BackendIndex requestsOfPlayer(
    "CREATE INDEX IF NOT EXISTS clanOrbRequestsByPlayer ON clanOrbRequests (player, time)");
const BackendTable gifts(
    "CREATE TABLE IF NOT EXISTS clanOrbGifts (number INTEGER PRIMARY KEY, request TEXT NOT NULL, receiver TEXT NOT "
    "NULL, giver TEXT NOT NULL, color INTEGER NOT NULL, amount INTEGER NOT NULL, time INTEGER NOT NULL)");
const BackendIndex giftsOfRequest("CREATE INDEX IF NOT EXISTS clanOrbGiftsByRequest ON clanOrbGifts (request)");
// No two gifts of one player have the same time, so that he can tell which ones he has taken.
const BackendIndex giftsOfReceiver(
    "CREATE UNIQUE INDEX IF NOT EXISTS clanOrbGiftsByReceiver ON clanOrbGifts (receiver, time)");
const BackendIndex giftsOfGiver("CREATE INDEX IF NOT EXISTS clanOrbGiftsByGiver ON clanOrbGifts (giver, time)");
}  // namespace

// The draws depend on the time alone: two objects made for the same moment draw the same numbers.
ClanOrbs::ClanOrbs(Database& data, DateTime now)
    : data_(data), now_(now), chance_(uint32_t(now.ticks / 1000 ^ now.ticks >> 32)) {}

std::optional<DateTime> ClanOrbs::LastRequest(const std::string& player) const {
  std::optional<DateTime> last;
  data_.Each("SELECT max(time) FROM clanOrbRequests WHERE player = ?", {player}, [&](const Database::Row& row) {
    // Without any request max still yields one row, with a null in it.
    if (!row.IsEmpty(0)) last = DateTime(row.Integer(0), DateKind::Utc);
  });
  return last;
}

// There is no upper limit of time, so for a mate his promises count as given too.
int ClanOrbs::GivenSince(const std::string& player, DateTime time) const {
  int64_t sum = 0;
  data_.Each("SELECT ifnull(sum(amount), 0) FROM clanOrbGifts WHERE giver = ? AND time > ?", {player, time.ticks},
             [&](const Database::Row& row) { sum = row.Integer(0); });
  return int(sum);
}

void ClanOrbs::Ask(const std::string& clan, const std::string& player, int amount, const std::string& message) {
  double filled = FILLED_BY_MATES;
  // Whoever gave 6 orbs since his last request has 0.4 + 0.3 = 0.7 of the new one filled, 7 of 10;
  // from 12 orbs on it is all. This must run before the insert below, or the new request would
  // itself be the last one and no gift would count.
  if (auto last = LastRequest(player)) filled += FILLED_FOR_ORB_GIVEN * GivenSince(player, *last);
  std::string id = NewGuid();
  data_.Run("INSERT INTO clanOrbRequests VALUES (?, ?, ?, ?, ?, ?, ?)",
            {id, clan, player, int64_t(OrbColor::PINK), int64_t(amount), message, now_.ticks});
  ClanTalk(data_, now_).Write(clan, player, id + "#" + std::to_string(amount), now_, ClanMessageType::OrbRequest);
  // Find reads the row just inserted, so the order matters.
  PlanGifts(*Find(id), clan, int(std::lround(std::min(1.0, filled) * amount)));
}

// Finds open requests without any gift or promise, and plans the base share for them. One for
// which no mate could promise anything stays without rows and is found again next time.
void ClanOrbs::PromiseWhatNobodyGives(const std::string& clan) {
  std::vector<std::string> forgotten;
  data_.Each(
      "SELECT id FROM clanOrbRequests WHERE clan = ? AND time > ? AND NOT EXISTS "
      "(SELECT 1 FROM clanOrbGifts WHERE request = id)",
      {clan, (now_ - OPEN).ticks}, [&](const Database::Row& row) { forgotten.push_back(row.Text(0)); });
  for (const std::string& id : forgotten)
    if (auto request = Find(id)) PlanGifts(*request, clan, int(std::lround(FILLED_BY_MATES * request->totalRequested)));
}

// In pieces, by several mates, each of a colour that he has, over the hours in which it is open.
void ClanOrbs::PlanGifts(const OrbRequest& request, const std::string& clan, int total) {
  constexpr float FIRST_MINUTES = 3, LAST_SHARE = 0.85f;
  for (const std::string& mate : ClanTalk(data_, now_).Mates(clan)) {
    if (total <= 0) return;
    if (mate == request.playerId) continue;
    // The limit is raised by one because Range leaves it out. The last piece may be a single orb,
    // when no more remains to be planned.
    int amount = std::min(total, chance_.Range(2, OrbRequest::MAX_DONATIONS + 1));
    double minutes = chance_.Range(FIRST_MINUTES, float(OPEN.TotalMinutes()) * LAST_SHARE);
    // Subtracts what Give took, not what was offered: a gift that would fall after the request
    // closes takes 0 and leaves its orbs to the next mate.
    total -= Give(request.messageId, mate, OrbColor(chance_.Range(0, 4)), amount, now_ + TimeSpan::Minutes(minutes));
  }
}

// Counts gifts that have arrived and not promises, as Find leaves those out. So a player can give
// what a mate has merely promised.
int ClanOrbs::WantedOf(const OrbRequest& request, const std::string& giver) const {
  int own = 0, left = request.totalRequested - request.totalDonated;
  for (auto& donation : request.donations)
    for (auto& [donor, amount] : donation) own += donor == giver ? amount : 0;
  if (now_ - request.time > OPEN || left <= 0) return 0;
  // With 2 orbs left, a first giver may still give MOST, whereas one who has given before gets at
  // most 2.
  return own > 0 ? std::min(left, DonateOrbs::MOST - own) : DonateOrbs::MOST;  // the first gift is taken whole
}

// Cuts down promises only; a gift for now is booked with the amount passed in. It returns what was
// booked, 0 if the request is unknown or was closed by then.
int ClanOrbs::Give(const std::string& id, const std::string& giver, OrbColor color, int amount, DateTime when) {
  auto request = Find(id);
  if (!request || when - request->time > OPEN) return 0;
  int taken = amount;
  if (when > now_) {  // a mate intends to
    int promised = 0, own = 0;
    data_.Each("SELECT giver = ?, amount FROM clanOrbGifts WHERE request = ?", {giver, id},
               [&](const Database::Row& row) {
                 promised += int(row.Integer(1));
                 if (row.Integer(0)) own += int(row.Integer(1));
               });
    // Of 10 orbs with 7 promised, an offer of 5 shrinks to 3, if his own limit allows that. The
    // lower bound keeps an overfilled request from giving a negative amount.
    taken = std::clamp(std::min(request->totalRequested - promised, DonateOrbs::MOST - own), 0, amount);
  }
  if (taken == 0) return 0;
  int64_t time = when.ticks;
  // Moves the gift just behind the receiver's latest one in the next 1000 ticks, as the unique
  // index would refuse an equal time: with gifts at t and t + 1 it gets t + 2.
  data_.Each("SELECT max(time) FROM clanOrbGifts WHERE receiver = ? AND time BETWEEN ? AND ?",
             {request->playerId, time, time + 1000}, [&](const Database::Row& row) {
               if (!row.IsEmpty(0)) time = row.Integer(0) + 1;
             });
  data_.Run("INSERT INTO clanOrbGifts (request, receiver, giver, color, amount, time) VALUES (?, ?, ?, ?, ?, ?)",
            {id, request->playerId, giver, int64_t(color), int64_t(taken), time});
  if (when <= now_) DropPromises(*request);
  return taken;
}

// Mates keep what is no longer wanted of them.
void ClanOrbs::DropPromises(const OrbRequest& request) {
  int left = request.totalRequested;
  std::vector<int64_t> dropped;
  data_.Each("SELECT number, amount, time > ? FROM clanOrbGifts WHERE request = ? ORDER BY time",
             {now_.ticks, request.messageId}, [&](const Database::Row& row) {
               left -= int(row.Integer(1));
               // A promise that doesn't fit goes as a whole and its orbs are put back, so that a
               // smaller one behind it may fit. Of 10 with 6 given and promises of 3, 2 and 1, the
               // 2 is dropped and the 1 stays.
               if (left < 0 && row.Integer(2)) dropped.push_back(row.Integer(0)), left += int(row.Integer(1));
             });
  for (int64_t number : dropped) data_.Run("DELETE FROM clanOrbGifts WHERE number = ?", {number});
}

std::optional<OrbRequest> ClanOrbs::Find(const std::string& id) const {
  std::optional<OrbRequest> request;
  data_.Each("SELECT player, amount, message, time FROM clanOrbRequests WHERE id = ?", {id},
             [&](const Database::Row& row) {
               request.emplace();
               request->playerId = row.Text(0);
               request->totalRequested = int(row.Integer(1));
               request->customMessage = row.Text(2);
               request->time = DateTime(row.Integer(3), DateKind::Utc);
               request->messageId = id;
             });
  if (!request) return request;
  request->playerName = ClanBook(data_, now_).NameOf(request->playerId);
  // Promises are left out, so nobody sees a gift before its time.
  data_.Each("SELECT giver, amount FROM clanOrbGifts WHERE request = ? AND time <= ? ORDER BY time", {id, now_.ticks},
             [&](const Database::Row& row) {
               OrderedMap<std::string, int> donation;
               donation[row.Text(0)] = int(row.Integer(1));
               request->donations.push_back(donation);
               request->totalDonated += int(row.Integer(1));
             });
  // A first gift taken whole can exceed the request; the total shown stops at what was asked,
  // though the donations keep their real amounts.
  request->totalDonated = std::min(request->totalDonated, request->totalRequested);
  return request;
}

std::vector<OrbRequest> ClanOrbs::OpenRequests(const std::string& clan) const {
  std::vector<std::string> ids;
  data_.Each("SELECT id FROM clanOrbRequests WHERE clan = ? AND time > ? ORDER BY time", {clan, (now_ - OPEN).ticks},
             [&](const Database::Row& row) { ids.push_back(row.Text(0)); });
  std::vector<OrbRequest> open;
  for (const std::string& id : ids)
    if (auto request = Find(id); request && request->totalDonated < request->totalRequested) open.push_back(*request);
  return open;
}

// Takes in gifts later than the given time, up to now. As no two of his gifts share a time,
// passing the time of the last one taken neither repeats nor skips any.
std::vector<OrbDonation> ClanOrbs::DonationsTo(const std::string& player, DateTime after) const {
  std::vector<OrbDonation> donations;
  data_.Each(
      "SELECT color, amount, time, giver FROM clanOrbGifts WHERE receiver = ? AND time > ? AND time <= ? ORDER BY time",
      {player, after.ticks, now_.ticks}, [&](const Database::Row& row) {
        donations.push_back({OrbColor(row.Integer(0)), int(row.Integer(1)), row.Integer(2), row.Text(3)});
      });
  // Until here id held the giver's id; now it becomes his name.
  for (OrbDonation& donation : donations) donation.id = ClanBook(data_, now_).NameOf(donation.id);
  return donations;
}

// Gifts that have arrived stay his; promises to him go. His requests lose their clan, or
// PromiseWhatNobodyGives could promise him orbs anew, but the rows stay, so LastRequest still
// finds them.
void ClanOrbs::Leave(const std::string& player) {
  data_.Run("DELETE FROM clanOrbGifts WHERE receiver = ? AND time > ?", {player, now_.ticks});
  data_.Run("UPDATE clanOrbRequests SET clan = '' WHERE player = ?", {player});
}
