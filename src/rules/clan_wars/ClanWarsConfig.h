#pragma once
#include "data/clan_wars/ClanWarsData.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

// By the number of members.
ENUM(ClanTier, int32_t, TIER1, TIER2, TIER3, TIER4, CANT_PLAY = 999)
ClanTier GetClanTier(int members);

// The numbers of wars, which server and game share.
struct ClanWarsRemoteProperties {
  // As the staff knows them. Those that have no meaning here are only carried.
  int EndClanWarCooldownHours = 0, NextAttackArena = 0, minAttackCount = 0, maxPointsPerArena = 0;
  int attackCooldownMins = 3;  // of a clan on one point
  int attackCooldownLoss = 0, arenaDeadzoneDefault = 0;
  int maxReward1 = 0, maxReward2 = 0, maxReward3 = 0;  // bronze, silver and gold tokens of one member in one war
  int maxXpPerPlayer = 10, maxFamePerPlayer = 1300;
  int warCooldownHours = 24;  // between two wars of a clan
  int warDurationDays = 0;
  int xpForWin = 50, fameForWin = 0, xpForDraw = 25, fameForDraw = 0, xpForLoss = 0, fameForLoss = 0, xpCap = 0;
  int clanWarsOrderCooldown = 25;  // minutes between two orders of one officer
  int participantNextAttack = 45;  // minutes between two attacks of a member whom the server plays
  int clanWarsHeartBeatTime = 0;
  int ClanWarsPowerDiff = 150;  // less than that lies between the strengths of like clans
  int clanWarsCalculateWarResultCooldown = 0;

  // The game's own.
  float clanWarDurationInHours = 48;  // with the preview
  float clanWarPreviewDurationInHours = 24;
  int maxNumberOfOrders = 5;
  float maxNormalDifficulty = 0.2f, maxHardDifficulty = 0.8f;
  float victoryBonus = 1.5f;                            // times the fame that was won
  float rewardWhenDraw = 0.5f, rewardWhenLoss = 0.3f;   // parts of what was won
  float mostAttacksAt = 0.8f, leaderLeavesOut = 0.12f;  // of members whom the server plays
  float coolingRate = 0.01f;                            // of the heat that each fight adds to its place, a minute

  int MaxReward(int kind) const { return kind == 0 ? maxReward1 : kind == 1 ? maxReward2 : maxReward3; }
  static const ClanWarsRemoteProperties& Get();
  // What the staff has written; the rest is as the game has it. Without it, or when it can't be read, all stays as it
  // was.
  static constexpr const char* KEY = "ClanWarsConfig";
  static void Take(const std::map<std::string, std::string>& titleData);
  DESCRIBED(ClanWarsRemoteProperties)
};

// A capture point as the first clan sees it. The second sees in its place what the mirrored one has. Numbers in a list
// are by tier.
struct ClanWarPoint {
  int index = 0;
  std::string arenaName = "Battle_Arena_1";
  std::string trapPreset;
  float multiplier = 1;  // war points a minute
  float difficulty = 0;
  std::vector<int> deadzone;  // from that score on it is held
  bool isBase = false;
  std::vector<int> scoreClamp;
  std::vector<int> neighbours;
  int mirror = 0;
  QevResourcesCollection reward;
  std::vector<FighterClassRestrictionsSV> fighterClassRestrictions;
  int clanFameReward = 0;
  static const std::vector<ClanWarPoint>& All();
  DESCRIBED(ClanWarPoint)
};
