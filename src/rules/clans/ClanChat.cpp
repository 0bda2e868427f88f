/*
 * Holds in memory what this device has heard of the clan's talk and asks the server just for what
 * came since. GetClanChat sends the point that the last answer reached, Hear merges the new answer
 * into the record, and the getters read that same record, which is dropped when the player's clan
 * changes. How far he has looked is kept in the preferences under his own id, and the unseen count
 * is measured against it.
 */
#include "rules/clans/ClanChat.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "engine/files/preferences.h"
#include "engine/ui/words.h"
#include "services/Backend.h"
#include "services/Services.h"

Event<> ClanChat::OnHistory;
Event<const ClanMessage&> ClanChat::OnNewMessage;

namespace {
constexpr const char* SEEN = "ClanChatSeen";
constexpr size_t MOST_LINES = 1000;

struct Heard {
  std::string clan;
  std::vector<ClanMessage> messages;
  std::vector<OrbRequest> requests;
  std::vector<ClanMember> applicants;
  // Is not cut when old lines are, so a line that was deleted or fell off the old end is not taken
  // for a new one if it comes again.
  std::set<std::string> ids;
  DateTime until;
  int64_t lastWritten = 0;
  uint32_t language = 0;  // in which notices were put into words
};

std::string SeenKey() { return std::string(SEEN) + "_" + CurrentGame::UserId(); }

// Of another clan nothing stays.
Heard& HeardInClan() {
  static Heard heard;
  std::string clan = Clan::HasClan() ? Clan::Current()->teamId : "";
  // Emptied in place, so a reference taken earlier shows the new clan's record from now on.
  if (heard.clan != clan) heard = {.clan = clan};
  return heard;
}
}  // namespace

const std::vector<ClanMessage>& ClanChat::GetMessages() {
  Heard& heard = HeardInClan();
  if (std::exchange(heard.language, Language::Version()) != Language::Version())
    for (ClanMessage& message : heard.messages)
      if (message.messageType == ClanMessageType::System) message.TryParseMessage(std::string(message.messageRaw));
  return heard.messages;
}
const std::vector<OrbRequest>& ClanChat::GetOrbRequests() { return HeardInClan().requests; }
const std::vector<ClanMember>& ClanChat::GetJoinRequests() { return HeardInClan().applicants; }
const OrbRequest* ClanChat::FindOrbRequest(const std::string& id) {
  for (const OrbRequest& request : GetOrbRequests())
    if (request.messageId == id) return &request;
  return nullptr;
}

void ClanChat::GetClanChat(Clan::Done answer) {
  const Heard& heard = HeardInClan();
  if (heard.clan.empty()) return OnHistory.Raise();
  Services::Get().backend.Ask(::GetClanChat{heard.until, heard.lastWritten},
                              [answer, clan = heard.clan](const BackendResult<::GetClanChat::Answer>& result) {
                                // What was asked for clan A must not be merged once he is in clan
                                // B; the caller still hears that the request worked.
                                if (result.IsSuccess() && clan == HeardInClan().clan) Hear(result.answer);
                                answer(result.IsSuccess(), Clan::HearRefusal(result.error));
                              });
}

// Lines come again where two requests meet, and some are written down later than they happened.
void ClanChat::Hear(const ::GetClanChat::Answer& answer) {
  Heard& heard = HeardInClan();
  std::vector<ClanMessage> fresh;
  for (const MessageBody& body : answer.messages)
    if (heard.ids.insert(body.ID).second) fresh.emplace_back(body);
  auto& all = heard.messages;
  all.insert(all.end(), fresh.begin(), fresh.end());
  // A notice of deletion carries the id of the line it removes and goes together with it. The new
  // lines are all in the list by now, so this also works when both come in one answer.
  for (const ClanMessage& message : fresh)
    if (auto* deleted = std::get_if<std::string>(&message.extraData))
      std::erase_if(all, [&](const ClanMessage& line) {
        return line.messageId == *deleted || line.messageId == message.messageId;
      });
  std::ranges::stable_sort(all, {}, &ClanMessage::time);
  if (all.size() > MOST_LINES) all.erase(all.begin(), all.end() - MOST_LINES);
  // Replaced whole, not merged like the lines, so whatever the answer no longer has drops out.
  heard.requests = answer.requests;
  heard.applicants = answer.applicants;
  heard.until = answer.until;
  heard.lastWritten = answer.lastWritten;
  for (const ClanMessage& message : fresh) OnNewMessage.Raise(message);
  OnHistory.Raise();
}

void ClanChat::SendClanChat(const std::string& text, Clan::Done answer) {
  ::SendClanChat line{ClanMessage::StripReservedWords(text)};
  Services::Get().backend.Ask(line, [answer](const BackendResult<::SendClanChat::Answer>& result) {
    if (result.IsSuccess()) GetClanChat();
    answer(result.IsSuccess(), Clan::HearRefusal(result.error));
  });
}

void ClanChat::AnswerJoinRequest(const ClanMember& applicant, bool accept, Clan::Done answer) {
  Clan::AnswerJoinRequest(applicant, accept, [answer](bool works, const std::string& why) {
    if (works) GetClanChat();
    answer(works, why);
  });
}

// With 100 as the last look, another's line at 110 and an applicant since 120 make 2; his own line
// at 115 and system notices do not count.
int ClanChat::GetUnseenCount() {
  // Without the player's name it was kept for the only one of the device.
  int64_t seen = std::atoll(Preferences::GetText(SeenKey(), Preferences::GetText(SEEN)).c_str());
  std::string me = CurrentGame::UserId();
  auto isNew = [&](const ClanMessage& message) {
    bool isSaid = message.messageType == ClanMessageType::Default || message.messageType == ClanMessageType::OrbRequest;
    return isSaid && message.time.ticks > seen && message.playerId != me;
  };
  const Heard& heard = HeardInClan();
  return int(std::ranges::count_if(heard.messages, isNew) +
             std::ranges::count_if(heard.applicants, [&](auto& applicant) { return applicant.since.ticks > seen; }));
}

void ClanChat::UpdateChatLastSeenDate() {
  const Heard& heard = HeardInClan();
  // The time is the one the server's answer reached, not the device's clock, so lines after that
  // point still count as unseen.
  if (heard.until.IsSet()) Preferences::SetText(SeenKey(), std::to_string(heard.until.ticks));
  OnHistory.Raise();
}
