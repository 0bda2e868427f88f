#pragma once
#include "engine/base/type.h"

// What the player has done in the Arena while a season runs.
struct PvpLogInfo {
  int season = 0;  // 0 until the server has told one
  int TotalBattlesThisSeason = 0;
  int TotalBattlesFirstAccepted = 0;  // against the first opponent who was offered
  int TotalLeagueScoreThisSeason = 0;
  int TotalNextSearch = 0;
  int TotalSearches = 0;
  int TotalCancelled = 0;  // left before the fight
  int TotalVictories = 0;
  int TotalDefeats = 0;
  int TotalAbandons = 0;     // left during the fight
  int NextMatchClicked = 0;  // since the last search
  bool isSearched = false;   // the fight that comes, or runs, is against somebody who was searched for
  DESCRIBED(PvpLogInfo)
};
