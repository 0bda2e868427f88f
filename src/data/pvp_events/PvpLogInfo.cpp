/*
 * Registers the Arena counters, together with the season they belong to, with the type
 * description.
 */
#include "data/pvp_events/PvpLogInfo.h"

DESCRIBE(PvpLogInfo) {
  FIELDS(season, TotalBattlesThisSeason, TotalBattlesFirstAccepted, TotalLeagueScoreThisSeason, TotalNextSearch,
         TotalSearches, TotalCancelled, TotalVictories, TotalDefeats, TotalAbandons, NextMatchClicked, isSearched);
}
