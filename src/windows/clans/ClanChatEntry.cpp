#include "windows/clans/ClanChatEntry.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/files/assets.h"
#include "rules/clan_wars/ClanWarsManager.h"

DESCRIBE(ClanMessageData) { FIELDS(messageKey, messageIcon); }

const std::vector<ClanMessageData>& ClanMessageData::All() {
  static const auto all = Assets::LoadTable<ClanMessageData>("Balance/ClanReadyLines");
  return all;
}
std::string ClanMessageData::IconOf(const std::string& key) {
  auto found = std::ranges::find(All(), key, &ClanMessageData::messageKey);
  return found == All().end() ? "" : found->messageIcon;
}

namespace {
// Mates speak in keys, so that everybody reads them in his own language.
std::string InOwnLanguage(const std::string& text) {
  return text.starts_with(ClanMessageData::PHRASES) ? VeltrinLocalization::Get(text) : text;
}

// The request's id, and how many were asked for; older lines have only the id.
std::pair<std::string, std::string> ReadRequestLine(const std::string& line) {
  size_t end = std::min(line.find('#'), line.size());
  return {line.substr(0, end), line.substr(std::min(end + 1, line.size()))};
}

struct Asker {
  std::string id, name;
};
// None when his request is over and its line is no longer among those that were heard.
std::optional<Asker> AskerOf(const std::string& request) {
  if (const OrbRequest* open = ClanChat::FindOrbRequest(request)) return Asker{open->playerId, open->playerName};
  for (const ClanMessage& line : ClanChat::GetMessages())
    if (line.messageType == ClanMessageType::OrbRequest && line.messageRaw.starts_with(request))
      return Asker{line.playerId, line.playerName};
  return std::nullopt;
}

std::string DonationText(const ClanMessage& message) {
  auto* gift = std::get_if<std::pair<std::string, std::string>>(&message.extraData);
  if (!gift) return "";
  auto asker = AskerOf(gift->first);
  if (!asker) return VeltrinLocalization::Get("CLAN_CHAT_GAVE_TEXT", {message.playerName, gift->second});
  if (asker->id == CurrentGame::UserId())
    return ClanMessage::DonationAsSimpleText(message.playerName, std::atoi(gift->second.c_str())).message;
  return VeltrinLocalization::Get("CLAN_CHAT_GIVEN_TEXT", {message.playerName, gift->second, asker->name});
}

// The war that a line has announced, as long as it lasts.
bool IsOfThisWar(const ClanMessage& message) {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (message.messageSubType != ClanMessageSubType::ClanWarStarted || !wars || !wars->IsAtWar() || !wars->EnemyTeam())
    return false;
  return (CurrentGame::ServerTime() - message.time).TotalHours() <=
         double(ClanWarsRemoteProperties::Get().clanWarDurationInHours);
}

std::optional<ClanChatEntry> EntryOf(const ClanMessage& message) {
  using enum ClanMessageType;
  ClanChatEntry entry{.text = message.message, .time = message.time};
  switch (message.messageType) {
    case Default: {
      bool isOwn = message.playerId == CurrentGame::UserId();
      entry.kind = isOwn ? ClanChatEntry::OWN : ClanChatEntry::OTHERS;
      entry.name = message.playerName;
      entry.text = InOwnLanguage(message.message);
      entry.icon = ClanMessageData::IconOf(message.message);
      const ClanMember* member = Clan::HasClan() ? Clan::Current()->FindMember(message.playerId) : nullptr;
      if (member) entry.role = member->role;
      return entry;
    }
    case OrbRequest: {
      auto [id, amount] = ReadRequestLine(message.messageRaw);
      if (const ::OrbRequest* request = ClanChat::FindOrbRequest(id)) {
        entry.kind = ClanChatEntry::ORBS;
        entry.request = *request;
      } else {
        entry.text = amount.empty()
                         ? VeltrinLocalization::Get("CLAN_CHAT_ASKED_TEXT", {message.playerName})
                         : VeltrinLocalization::Get("CLAN_CHAT_REQUESTED_TEXT", {message.playerName, amount});
      }
      return entry;
    }
    case OrbsDonated:
      entry.text = DonationText(message);
      return entry;
    case System:
      if (IsOfThisWar(message)) {
        entry.kind = ClanChatEntry::WAR;
        entry.enemyBanner = ClanWarsManager::Instance->EnemyTeam()->bannerBase64;
      }
      return entry;
    default:
      return std::nullopt;
  }
}
}  // namespace

std::vector<ClanChatEntry> ClanChatEntry::OfTalk() {
  std::vector<ClanChatEntry> entries;
  std::string speaker;
  DateTime day;
  for (const ClanMessage& message : ClanChat::GetMessages())
    if (auto entry = EntryOf(message)) {
      DateTime before = std::exchange(day, entry->time.ToLocal().Date());
      bool goesOn = entry->kind == OTHERS && message.playerId == speaker && before == day;
      speaker = entry->kind == OTHERS ? message.playerId : "";
      if (goesOn) entry->name.clear();
      entries.push_back(std::move(*entry));
    }
  return entries;
}

std::vector<ClanChatEntry> ClanChatEntry::OfRequests() {
  std::vector<ClanChatEntry> entries;
  for (const ClanMember& member : ClanChat::GetJoinRequests())
    entries.push_back({.kind = APPLICANT, .applicant = member});
  for (const OrbRequest& request : ClanChat::GetOrbRequests()) entries.push_back({.kind = ORBS, .request = request});
  return entries;
}
