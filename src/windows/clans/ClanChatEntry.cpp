/*
 * Turns the clan's messages and open requests into rows to show. OfTalk passes each message
 * through EntryOf, which drops what doesn't belong in the talk and translates ready phrases.
 * OfRequests gathers applicants, orb requests and donations to the player into one list and sorts
 * it by time. The entries are built anew on each call, while the table of phrases is loaded once.
 */
#include "windows/clans/ClanChatEntry.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/files/assets.h"
#include "rules/clan_wars/ClanWarsManager.h"

DESCRIBE(ClanMessageData) { FIELDS(messageKey, messageIcon); }

const std::vector<ClanMessageData>& ClanMessageData::All() {
  // Loaded at the first call and kept, so references into it stay valid.
  static const auto all = Assets::LoadTable<ClanMessageData>("Balance/ClanReadyLines");
  return all;
}
std::string ClanMessageData::IconOf(const std::string& key) {
  auto found = std::ranges::find(All(), key, &ClanMessageData::messageKey);
  // Text that is no key of the table, such as a line he typed himself, gets the common icon.
  return found == All().end() ? "chat" : found->messageIcon;
}

namespace {
// Mates speak in keys, so that everybody reads them in his own language.
std::string InOwnLanguage(const std::string& text) {
  return text.starts_with(ClanMessageData::PHRASES) ? VeltrinLocalization::Get(text) : text;
}

// The war that a line has announced, as long as it lasts.
bool IsOfThisWar(const ClanMessage& message) {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (message.messageSubType != ClanMessageSubType::ClanWarStarted || !wars || !wars->IsAtWar() || !wars->EnemyTeam())
    return false;
  return (CurrentGame::ServerTime() - message.time).TotalHours() <=
         double(ClanWarsRemoteProperties::Get().clanWarDurationInHours);
}

// Of what the system tells, only the way to the war stands in the talk.
std::optional<ClanChatEntry> EntryOf(const ClanMessage& message) {
  ClanChatEntry entry{.text = message.message, .time = message.time};
  if (IsOfThisWar(message)) {
    entry.kind = ClanChatEntry::WAR;
    const auto& enemy = *ClanWarsManager::Instance->EnemyTeam();
    entry.text = VeltrinLocalization::Get("CLAN_CHAT_VERSUS", {enemy.teamName});
    entry.enemyBanner = enemy.bannerBase64;
    return entry;
  }
  // The announcement of the war has to be handled above, or this check could drop it. One whose
  // war is over gets no special treatment and comes here like the rest.
  if (message.messageType != ClanMessageType::Default) return std::nullopt;
  bool isOwn = message.playerId == CurrentGame::UserId();
  entry.kind = isOwn ? ClanChatEntry::OWN : ClanChatEntry::OTHERS;
  entry.name = message.playerName;
  entry.text = InOwnLanguage(message.message);
  entry.icon = ClanMessageData::IconOf(message.message);
  // The writer may have left the clan since; his role then stays None.
  const ClanMember* member = Clan::HasClan() ? Clan::Current()->FindMember(message.playerId) : nullptr;
  if (member) entry.role = member->role;
  return entry;
}

// How many orbs the line says that the player was given; 0: it is about something else.
int OrbsForHim(const ClanMessage& message) {
  // The pair holds the request's id and the number of orbs as text. Text that isn't a number gives
  // 0 and so no row.
  auto* gift = std::get_if<std::pair<std::string, std::string>>(&message.extraData);
  if (message.messageType != ClanMessageType::OrbsDonated || !gift) return 0;
  const OrbRequest* request = ClanChat::FindOrbRequest(gift->first);
  return request && request->playerId == CurrentGame::UserId() ? std::atoi(gift->second.c_str()) : 0;
}
}  // namespace

std::vector<ClanChatEntry> ClanChatEntry::OfTalk() {
  std::vector<ClanChatEntry> entries;
  std::string speaker;
  for (const ClanMessage& message : ClanChat::GetMessages())
    if (auto entry = EntryOf(message)) {
      // Lines by A, A, B, A show the names A, none, B, A. The kind is tested first, so a war row
      // leaves speaker as it is, and A's next line after it still goes without a name.
      if (entry->kind != WAR && std::exchange(speaker, message.playerId) == message.playerId) entry->name.clear();
      entries.push_back(std::move(*entry));
    }
  return entries;
}

std::vector<ClanChatEntry> ClanChatEntry::OfRequests() {
  std::vector<ClanChatEntry> entries;
  for (const ClanMember& member : ClanChat::GetJoinRequests())
    entries.push_back({.kind = APPLICANT, .applicant = member});
  for (const OrbRequest& request : ClanChat::GetOrbRequests()) entries.push_back({.kind = ORBS, .request = request});
  for (const ClanMessage& message : ClanChat::GetMessages())
    if (int orbs = OrbsForHim(message); orbs > 0)
      entries.push_back(
          {.text = ClanMessage::DonationAsSimpleText(message.playerName, orbs).message, .time = message.time});
  // Applicants have no time of their own and share the default one. As the sort is stable, they
  // stay together in the order in which they came.
  std::ranges::stable_sort(entries, {}, [](const ClanChatEntry& entry) {
    return entry.kind == APPLICANT ? DateTime() : entry.kind == ORBS ? entry.request.time : entry.time;
  });
  return entries;
}
