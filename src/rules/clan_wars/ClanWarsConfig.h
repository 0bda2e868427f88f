#pragma once
#include "data/clan_wars/ClanWarsData.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

// By the number of members.
ENUM(ClanTier, int32_t, TIER1, TIER2, TIER3, TIER4, CANT_PLAY = 999)
ClanTier GetClanTier(int members);

// The numbers of wars, which server and game share.
struct ClanWarsRemoteProperties {
  float clanWarDurationInHours = 48;  // with the preview
  float clanWarPreviewDurationInHours = 24;
  int warCooldownHours = 24;       // between two wars of a clan
  int attackCooldownMins = 3;      // of a clan on one point
  int participantNextAttack = 45;  // minutes between two attacks of a member whom the server plays
  int clanWarsOrderCooldown = 25;  // minutes between two orders of one officer
  int maxNumberOfOrders = 5;
  float clanWarsPowerDiff = 0.3f;  // up to that part of its own strength another clan is a like one
  float maxNormalDifficulty = 0.2f, maxHardDifficulty = 0.8f;
  std::vector<int> maxRewards;  // bronze, silver and gold tokens of one member in one war
  int maxXpPerPlayer = 10, maxFamePerPlayer = 1300;
  int xpForWin = 50, xpForDraw = 25, xpForLoss = 0;
  float fameForWin = 1.5f;                              // times what was won
  float rewardWhenDraw = 0.5f, rewardWhenLoss = 0.3f;   // parts of what was won
  float mostAttacksAt = 0.8f, leaderLeavesOut = 0.12f;  // of members whom the server plays
  float coolingRate = 0.01f;                            // of the heat that each fight adds to its place, a minute
  static const ClanWarsRemoteProperties& Get();
  // What the staff has written; the rest stays as the game has it. Nothing when it can't be read.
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
