#pragma once
#include "data/clan_wars/ClanWarsData.h"
#include "data/clans/ClanMember.h"

// One clan as the server tells of it. Lists of clans come without their members.
struct ClanInfoData {
  static constexpr int MAX_MEMBERS = 20;
  static constexpr int ENDGAME_FAME = 100000;

  std::string teamId;
  std::string teamName;
  std::string ownerId;  // the master's
  std::string ownerName;
  std::vector<ClanMember> members;  // by role, then by name
  int memberCount = 0;
  std::string bannerBase64;  // a ClanBanner's code
  std::string description;
  std::string language = "EN";
  int minFame = 0;
  bool isOpen = true;  // anybody with that fame joins without being asked in
  int totalFame = 0;
  int totalPrestige = 0;
  int totalPower = 0;
  int weightedPower = 0;            // of one member
  int leaderboardRank = -1;         // from 0; -1: unknown
  bool joinRequestPending = false;  // of the player who asks
  bool isInvited = false;           // likewise; a closed clan is open to him
  ClanWarState clanWarState = ClanWarState::None;
  int xp = 0;
  int clanBattlesWins = 0;
  int clanWarFame = 0;  // part of the total
  DateTime nextWar;
  std::string m_clanChestChallengeId;

  bool IsEndgameClan() const { return totalFame >= ENDGAME_FAME; }
  bool LetsIn() const { return isOpen || isInvited; }  // the player who asks, at once
  bool IsFull() const { return memberCount >= MAX_MEMBERS; }
  const ClanMember* FindMember(const std::string& playerId) const;
  // Clans have codes of their own for Chinese and Turkish; some were founded with those of the texts.
  static std::string LanguageOf(const std::string& code) { return code == "ZH" ? "CH" : code == "TR" ? "TK" : code; }
  // Who becomes master when the present one leaves. Fame and power go before rank; empty when nobody is left.
  static std::string GetNextClanMasterID(const std::vector<ClanMember>& members);
  std::string ToString() const;
  DESCRIBED(ClanInfoData)
};
