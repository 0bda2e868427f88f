#pragma once
#include "data/clan_wars/ClanWarDetails.h"

// What one member has won in a war: bronze, silver and gold tokens.
struct ClanRankEntryPoints {
  int points = 0;
  int reward1 = 0;
  int reward2 = 0;
  int reward3 = 0;
  DESCRIBED(ClanRankEntryPoints)
};

// A war that is over.
struct ClanWarHistory {
  std::vector<ClanWarDetails::WarTeamData> teams;
  int xp = 0;  // of the clan that reads it, as is fame
  int fame = 0;
  int xpOfBattles = 0;  // without what its end has added, as is the next
  int fameOfBattles = 0;
  int yourXP = 0;  // of the player who reads it, as are the next two
  int yourFame = 0;
  ClanRankEntryPoints yourPrize;
  int maxXP = 0;
  int maxFame = 0;
  int64_t timeInTicks = 0;  // its end
  int64_t startDateInTicks = 0;
  std::vector<ClanWarDetails::WarAttackerEntry> attackers;  // of the whole war, the best first
  DateTime time() const { return DateTime(timeInTicks, DateKind::Utc); }
  DateTime startDate() const { return DateTime(startDateInTicks, DateKind::Utc); }
  std::string ToString() const;
  DESCRIBED(ClanWarHistory)
};
