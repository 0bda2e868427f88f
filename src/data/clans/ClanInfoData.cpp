/*
 * Registers a clan's fields, looks up members, chooses the next master and renders the clan as
 * text for the log. The search for an heir runs the members through one Heir several times, since
 * its outcome depends on their order. Finding and printing members work on the list the clan
 * holds, which may be empty while memberCount is not.
 */
#include "data/clans/ClanInfoData.h"

#include "engine/base/log.h"

DESCRIBE(ClanInfoData) {
  FIELDS(teamId, teamName, ownerId, ownerName, members, memberCount, bannerBase64, description, language, minFame);
  FIELDS(isOpen, totalFame, totalPower, weightedPower, leaderboardRank, joinRequestPending, clanWarState, xp);
  FIELDS(clanBattlesWins, clanWarFame, nextWar, m_clanChestChallengeId, totalPrestige, isInvited);
}

// The pointer leads into members, so it holds only until that list changes. Null comes back for an
// unknown id.
const ClanMember* ClanInfoData::FindMember(const std::string& playerId) const {
  for (const ClanMember& member : members)
    if (member.playFabPlayerId == playerId) return &member;
  return nullptr;
}

namespace {
// The best so far; a later member needs to beat one of the values that the best ones left behind.
struct Heir {
  int role = int(ClanRole::None), fame = -1, power = -1;
  std::string id;

  // Role counts only when it rises above the one held. Fame or power can then hand the place to a
  // member of lower role, while the held role stays, so the General who lost it can't return by
  // role alone.
  void Compare(const ClanMember& member) {
    if (int(member.role) > role)
      *this = {int(member.role), member.fame, member.power, member.playFabPlayerId};
    else if (member.fame > fame)
      fame = member.fame, power = member.power, id = member.playFabPlayerId;
    else if (member.power > power)
      power = member.power, id = member.playFabPlayerId;
  }
};
}  // namespace

// Candidates who share the master's quarantine state go first; the others are tried only if that
// gave nobody. Without a master the state counts as false.
std::string ClanInfoData::GetNextClanMasterID(const std::vector<ClanMember>& members) {
  if (members.size() < 2) return "";
  constexpr int PASSES = 3;  // in which earlier members may beat what later ones left
  bool quarantine = false;
  for (const ClanMember& member : members)
    if (member.role == ClanRole::ClanMaster) quarantine = member.quarantine;
  Heir heir;
  // Later passes matter because a winner by role or fame also resets power. With equal roles, A
  // (fame 5, power 9) then B (fame 10, power 3) leaves B after the first pass; in the second, A's
  // 9 beats 3 and A stays heir.
  for (bool anybody : {false, true})
    for (int pass = 0; pass < PASSES && (pass > 0 || heir.id.empty()); ++pass)
      for (const ClanMember& member : members)
        if (member.role != ClanRole::ClanMaster && (anybody || member.quarantine == quarantine)) heir.Compare(member);
  return heir.id;
}

std::string ClanInfoData::ToString() const {
  std::string text = Log::Fill("[Clan] {0} -- {1}\nMembers ({2} / {3})\n",
                               {teamName, teamId, std::to_string(memberCount), std::to_string(MAX_MEMBERS)});
  // Both dashed lines vanish when there are no members to stand between them.
  const std::string line = members.empty() ? "" : std::string(16, '-') + "\n";
  text += line;
  for (const ClanMember& member : members) text += member.ToString() + "\n";
  text += line;
  return text +
         Log::Fill(
             "Total Rank: {0}\nTotal Power: {1}\nTotal Prestige: {2}\nMin. Rank: {3}\nIs Open: {4}\nLanguage: {5}\n"
             "Banner: {6}\nDesciption: {7}\nOwner: {8}\nClan War State: {9}\nXP: {10}\nWeighted Power: {11}\n"
             "Clan War Fame: {12}\nNext War: {13}\n",
             {std::to_string(totalFame), std::to_string(totalPower), std::to_string(totalPrestige),
              std::to_string(minFame), Log::ToText(isOpen), language, bannerBase64, description, ownerId,
              EnumName(clanWarState), std::to_string(xp), std::to_string(weightedPower), std::to_string(clanWarFame),
              nextWar.Format("dd/MM/yyyy HH:mm:ss")});
}
