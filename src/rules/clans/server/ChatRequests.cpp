/*
 * Answers what a game asks about its clan's chat: reading and writing lines, asking for orbs,
 * giving them and hearing of gifts. The handlers find the caller's clan through ClanBook, leave
 * requests and gifts to ClanOrbs and the written lines to ClanTalk, and are tied to their request
 * types by the constants at the end. A caller without a clan is refused by an exception where a
 * clan is required, while an unfit gift gets the ordinary answer that it was not taken.
 */
#include "rules/clans/server/ChatRequests.h"

#include "rules/clans/ClanMessage.h"
#include "rules/clans/server/ClanOrbs.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/clans/server/ClanTalk.h"
#include "services/backend/BackendServer.h"

DESCRIBE(MessageBody) { FIELDS(ID, Body, SenderID, SenderName, TimeStamp, MessageType, MessageSubType); }
DESCRIBE(GetClanChat) { FIELDS(since, writtenAfter); }
DESCRIBE(GetClanChat::Answer) { FIELDS(messages, requests, applicants, until, lastWritten); }
DESCRIBE(SendClanChat) { FIELDS(text, requestId); }
DESCRIBE(SendClanChat::Answer) {}
DESCRIBE(RequestOrbs) { FIELDS(amount, hours, message, requestId); }
DESCRIBE(RequestOrbs::Answer) {}
DESCRIBE(DonateOrbs) { FIELDS(request, orbs, requestId); }
DESCRIBE(DonateOrbs::Answer) { FIELDS(taken); }
DESCRIBE(GetMyOrbDonations) { FIELDS(after); }
DESCRIBE(GetMyOrbDonations::Answer) { FIELDS(donations); }

namespace {
constexpr int LEAST_HOURS = 7;  // between two requests, whatever a game says; the best perk leaves 8

// Throws instead of returning an empty id, so callers can use the result unchecked.
std::string MyClanOf(BackendCall& call) {
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  if (clan.empty()) throw BackendFailure{BackendErrorCode::FunctionFailed, ClanRefusals::NO_CLAN};
  return clan;
}

// Gifts are lines of the chat too.
const std::string LINES =
    "SELECT 'c' || number, text, player, name, time, type, subType FROM clanChat WHERE clan = ?1 AND time <= ?3 AND "
    "(time >= ?2 OR ?5 BETWEEN 1 AND number - 1) UNION ALL SELECT 'g' || gift.number, '" +
    std::string(ClanMessage::SYSTEM) +
    "ORBS_DONATED#' || request || '#' || gift.amount, giver, "
    "coalesce((SELECT name FROM clanMates WHERE player = giver), (SELECT name FROM accounts WHERE player = giver), "
    "''), gift.time, 4, 0 FROM clanOrbGifts AS gift JOIN clanOrbRequests AS r ON r.id = gift.request WHERE r.clan = ?1 "
    "AND gift.time BETWEEN ?2 AND ?3 ORDER BY 5 DESC, 1 DESC LIMIT ?4";

GetClanChat::Answer Read(BackendCall& call, const GetClanChat& request) {
  ClanBook book(call);
  std::string clan = MyClanOf(call);
  // One moment serves as the upper limit of the lines and as the answer's until, so a game that
  // asks again from there misses nothing in between.
  DateTime now = call.server.Now();
  GetClanChat::Answer answer{.until = now};
  call.data.Each("SELECT ifnull(max(number), 0) FROM clanChat", {},
                 [&](const Database::Row& row) { answer.lastWritten = row.Integer(0); });
  call.data.Each(
      LINES, {clan, request.since.ticks, now.ticks, int64_t(GetClanChat::MOST), request.writtenAfter},
      [&](const Database::Row& row) {
        auto type = ClanMessageType(row.Integer(5));
        if (type == ClanMessageType::OrbsDonated && row.Text(3).empty()) return;  // the giver has gone
        answer.messages.push_back({row.Text(0), row.Text(1), row.Text(2), row.Text(3),
                                   DateTime(row.Integer(4), DateKind::Utc), type, ClanMessageSubType(row.Integer(6))});
      });
  std::reverse(answer.messages.begin(), answer.messages.end());
  answer.requests = ClanOrbs(call.data, now).OpenRequests(clan);
  if (book.RoleOf(call.playerId) >= ClanRole::General) answer.applicants = book.ApplicantsOf(clan);
  return answer;
}

SendClanChat::Answer Send(BackendCall& call, const SendClanChat& request) {
  // The mark is taken out of what players write, so that their words are not read as a line of the
  // system. If nothing remains, nothing is written and the answer is the usual one.
  std::string clan = MyClanOf(call),
              text = ClanMessage::StripReservedWords(CleanLine(request.text, SendClanChat::LONGEST));
  if (text.empty()) return {};
  ClanTalk talk(call.data, call.server.Now());
  talk.Write(clan, call.playerId, text, call.server.Now());
  talk.Answer(clan, text);
  return {};
}

RequestOrbs::Answer Ask(BackendCall& call, const RequestOrbs& request) {
  std::string clan = MyClanOf(call);
  ClanOrbs orbs(call.data, call.server.Now());
  if (request.amount < 1 || request.amount > RequestOrbs::MOST)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Nobody can ask for that"};
  // The game names its own waiting time, but not below the least. For 7 hours and a last request
  // 5.9 hours ago, 2 is left and sent as the refusal's text. After 7.5 hours 0 is left, which
  // still refuses; after 8 it is -1 and he may ask.
  int hours = std::max(request.hours, LEAST_HOURS);
  if (auto last = orbs.LastRequest(call.playerId)) {
    int left = RequestOrbs::HoursLeft(*last, call.server.Now(), hours);
    if (left >= 0) throw BackendFailure{BackendErrorCode::FunctionFailed, std::to_string(left)};
  }
  orbs.Ask(clan, call.playerId, request.amount, CleanLine(request.message, SendClanChat::LONGEST));
  return {};
}

DonateOrbs::Answer Give(BackendCall& call, const DonateOrbs& request) {
  ClanOrbs orbs(call.data, call.server.Now());
  auto wanted = orbs.Find(request.request);
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  // Both must be in the same clan at this moment, so a request whose owner has moved on takes no
  // more, and nobody gives to himself.
  if (!wanted || clan.empty() || wanted->playerId == call.playerId || ClanBook(call).ClanOf(wanted->playerId) != clan)
    return {};
  std::map<OrbColor, int> amounts;
  int sum = 0;
  // One unfit stack refuses the whole gift before anything is stored. Stacks of one colour are
  // added up by weight: red 2, red 1 and blue 3 become red 3 and blue 3, with a sum of 6.
  for (const OrbCollection& orb : request.orbs) {
    if (orb.quantity < 1 || orb.quantity > DonateOrbs::MOST || orb.orbColor == OrbColor::NONE) return {};
    amounts[orb.orbColor] += orb.Weight();
    sum += orb.Weight();
  }
  // The sum is compared as a whole: 6 where 5 are wanted stores nothing.
  bool taken = sum > 0 && sum <= orbs.WantedOf(*wanted, call.playerId);
  if (taken)
    for (auto& [color, amount] : amounts) orbs.Give(request.request, call.playerId, color, amount, call.server.Now());
  ClanTalk talk(call.data, call.server.Now());
  std::vector<std::string> mates = talk.Mates(clan);
  // Thanks are said in the name of the one who asked, and only if he is among the clan's mates
  // that ClanTalk lists.
  if (taken && std::find(mates.begin(), mates.end(), wanted->playerId) != mates.end())
    talk.Say(clan, "thanks", 5, wanted->playerId);
  return {taken};
}

const BackendRow<GetClanChat> read(Read);
const BackendRow<SendClanChat> send(Send);
const BackendRow<RequestOrbs> ask(Ask);
const BackendRow<DonateOrbs> give(Give);
const BackendRow<GetMyOrbDonations> myDonations([](BackendCall& call, const GetMyOrbDonations& request) {
  return GetMyOrbDonations::Answer{ClanOrbs(call.data, call.server.Now()).DonationsTo(call.playerId, request.after)};
});
}  // namespace
