#pragma once
#include "data/clan_wars/ClanWarsData.h"
#include "data/clans/ClanGift.h"

// The part of a saved game that keeps the player's clan as he last knew it, its gifts and its wars.
struct ClanRecords {
  std::string bannerBase64;
  std::string clanName;
  int clanXP = 0;
  int clanLevel = 0;
  bool isOrbsRequestActive = false;
  DateTime orbsRequestDate;
  DateTime clanOrbsTakenUntil;      // later gifts of clan mates still wait
  std::vector<ClanGift> clanGifts;  // that nobody has confirmed
  std::shared_ptr<ClanWarsData> clanWarsData;
  std::shared_ptr<ClanWarsData> previousClanWarsData;
};
