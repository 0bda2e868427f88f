/*
 * Turns one line of the clan's chat into what the player reads. A text with the system mark loses
 * it, is split at "#" into a keyword and values, and goes to the branch for that keyword, which
 * sets the type, the shown message and the extra data. Orb requests and simple notices have
 * readers of their own, the latter led by a table. These readers use the name, id and time of the
 * line, so the constructors fill them in before they parse. An unknown keyword leaves the type as
 * it was.
 */
#include "rules/clans/ClanMessage.h"

#include <cstring>

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "rules/clans/server/ChatRequests.h"

namespace {
using SubType = ClanMessageSubType;

// What is no number counts as 0, so a badly formed value does not stop the rest of the line from
// being read.
int ToNumber(const std::string& text) {
  int number = 0;
  return ReadNumber(text, number) ? number : 0;
}

// Lines that say one thing with the values that came.
struct NoticeKind {
  const char* keyword;
  SubType subType;
  const char* textKey;
};
// Searched when no branch of TryParseMessage knows the keyword. For promotions and wars the entry
// is a start: ReadNotice may change the key or the values.
constexpr NoticeKind NOTICES[] = {{"ENTER", SubType::Joined, "CLAN_CHAT_ENTER_TEXT"},
                                  {"JOINED", SubType::Joined, "CLAN_CHAT_JOINED_TEXT"},
                                  {"DECLINED", SubType::Left, "CLAN_CHAT_DECLINED_TEXT"},
                                  {"LEFT", SubType::Left, "CLAN_CHAT_LEFT_TEXT"},
                                  {"MIGRATE", SubType::Migrated, "CLAN_CHAT_MIGRATE_TEXT"},
                                  {"KICKED", SubType::Kicked, "CLAN_CHAT_KICKED_TEXT"},
                                  {"DEMOTED", SubType::Demoted, "CLAN_CHAT_DEMOTED_TEXT"},
                                  {"PROMOTED", SubType::Promoted, "CLAN_CHAT_PROMOTED_TEXT"},
                                  {"CLAN_WAR_SEARCHING", SubType::ClanWarSearching, "CLAN_CHAT_WAR_SEARCHING"},
                                  {"CLAN_WAR_CANCELLED", SubType::ClanWarCancelled, "CLAN_CHAT_WAR_CANCELLED"},
                                  {"CLAN_WAR_STARTED", SubType::ClanWarStarted, "CLAN_CHAT_WAR_STARTED"},
                                  {"CLAN_WARS_ORDER", SubType::Order, "CLAN_WARS_ORDER"},
                                  {"CLAN_WAR_FINISHED", SubType::ClanWarFinished, "CLAN_CHAT_WAR_WIN"}};
}  // namespace

// Only what the server marks as its own is read as such.
ClanMessage::ClanMessage(const MessageBody& body)
    : messageSubType(body.MessageSubType),
      playerName(body.SenderName),
      playerId(body.SenderID),
      messageId(body.ID),
      time(body.TimeStamp) {
  // Lines of these two types stay as they came, even with the mark in them, and get no extra data.
  // For the others the type from the body is provisional, since parsing may replace it.
  messageType = body.MessageType;
  message = messageRaw = body.Body;
  if (messageType != MessageType::Default && messageType != MessageType::OrbRequest) TryParseMessage(body.Body);
}

ClanMessage::ClanMessage(std::string name, const std::string& text, std::string player, std::string id, DateTime when)
    : playerName(std::move(name)), playerId(std::move(player)), messageId(std::move(id)), time(when) {
  TryParseMessage(text);
}

// "#SYS#SYSTEM#TEM#" loses its middle, which leaves "#SYSTEM#", and is empty after the second
// round.
std::string ClanMessage::StripReservedWords(std::string text) {
  // What is left may form the mark anew.
  for (size_t at; (at = text.find(SYSTEM)) != std::string::npos;) text.erase(at, std::strlen(SYSTEM));
  return text;
}

// Goes through the text form, so that the wording comes from the same branch as for a received
// line: 5 orbs become "#SYSTEM#DONATED_SIMPLE#5".
ClanMessage ClanMessage::DonationAsSimpleText(const std::string& playerName, int amount) {
  return {playerName, SYSTEM + std::string("DONATED_SIMPLE#") + std::to_string(amount), "", ""};
}

void ClanMessage::TryParseMessage(const std::string& text) {
  message = messageRaw = text;
  if (text.find(SYSTEM) == std::string::npos) {
    messageType = MessageType::Default;
    return;
  }
  // "#SYSTEM#LEFT#Ann" becomes "LEFT#Ann", which gives the keyword LEFT and the value Ann. The
  // branches below read the first value unchecked, so a keyword without one ends here and the
  // stripped text is what is shown.
  message = StripReservedWords(text);
  auto parts = SplitAt(message, "#");
  std::vector<std::string> values(parts.begin(), parts.end());
  if (values.size() < 2) return;
  std::string keyword = values.front();
  values.erase(values.begin());
  if (keyword == "ORB_REQUEST") {
    ReadOrbRequest(values);
  } else if (keyword == "DONATED_SIMPLE") {
    messageType = MessageType::System;
    message = VeltrinLocalization::Get("CLAN_CHAT_GIVENYOU_TEXT", {playerName, values[0]});
  } else if (keyword == "ORBS_DONATED") {
    messageType = MessageType::OrbsDonated;
    if (values.size() > 1) extraData = std::pair(values[0], values[1]);
  } else if (keyword == "CHAT_DELETED") {
    messageType = MessageType::ChatDeleted;
    extraData = values[0];
  } else if (keyword == "JOIN_REQUEST") {
    // The type is set before the values are counted: a short line is still a join request but has
    // no member in extraData, so whoever reads it must check.
    messageType = MessageType::JoinRequest;
    if (values.size() < 4) return;
    ClanMember member;
    member.id = member.playFabPlayerId = values[0];
    member.name = values[1];
    member.fame = ToNumber(values[2]);
    member.power = ToNumber(values[3]);
    member.online = true;
    extraData = member;
  } else {
    ReadNotice(keyword, values);
  }
}

void ClanMessage::ReadOrbRequest(const std::vector<std::string>& values) {
  if (values.size() < 5) return;
  int donated = ToNumber(values[3]), requested = ToNumber(values[4]);
  // Age is measured by the server's clock. A request past its days becomes a plain system line
  // without extraData, so nothing is left to give to.
  if ((CurrentGame::ServerTime() - time).TotalDays() > OrbRequest::ORB_REQUEST_DAYS) {
    messageType = MessageType::System;
    message = VeltrinLocalization::Get("CLAN_CHAT_REQUESTED_TEXT", {values[1], std::to_string(requested)});
    return;
  }
  OrbRequest request;
  request.playerId = values[0];
  request.playerName = values[1];
  bool hasWords = !values[2].empty() && values[2] != "null";
  request.customMessage = hasWords ? values[2] : VeltrinLocalization::Get("CLAN_REQUEST_ORBS_DEFAULT_MESSAGE");
  request.totalDonated = donated;
  request.totalRequested = requested;
  request.time = time;
  request.messageId = messageId;
  messageType = MessageType::OrbRequest;
  extraData = request;
}

void ClanMessage::ReadNotice(const std::string& keyword, const std::vector<std::string>& values) {
  auto kind = std::find_if(std::begin(NOTICES), std::end(NOTICES), [&](auto& n) { return keyword == n.keyword; });
  if (kind == std::end(NOTICES)) return Log::Error("System message type {0} not understood!", keyword);
  std::vector<std::string> shown = values;
  std::string key = kind->textKey;
  // The second value is a role and not yet a text. It is replaced by the player's word for it,
  // where everything but CLANMASTER counts as general.
  if (kind->subType == SubType::Promoted && values.size() > 1) {
    shown[1] = VeltrinLocalization::Get(ToUpperCase(values[1]) == "CLANMASTER" ? "_CLAN_MASTER_PLAYER"
                                                                               : "_CLAN_GENERAL_PLAYER");
  } else if (kind->subType == SubType::ClanWarStarted && values.size() > 1) {
    key = "CLAN_CHAT_WAR_STARTED_VS";
    extraData = std::pair(values[0], values[1]);
  } else if (kind->subType == SubType::ClanWarFinished) {
    // Without an outcome and two more values there is nothing to fill the text with, so the line
    // gets its type but keeps the stripped text.
    if (values.size() < 3) {
      messageType = MessageType::System;
      messageSubType = kind->subType;
      return;
    }
    // The outcome picks the text and is then dropped, so that the text's first value is the next
    // one. DRAW, A, B shows CLAN_CHAT_WAR_DRAW with A and B; an outcome other than LOSE or DRAW
    // keeps the text for a win.
    if (values[0] == "LOSE") key = "CLAN_CHAT_WAR_LOSE";
    if (values[0] == "DRAW") key = "CLAN_CHAT_WAR_DRAW";
    shown.erase(shown.begin());
  }
  messageType = MessageType::System;
  messageSubType = kind->subType;
  message = VeltrinLocalization::Get(key, shown);
}
