#pragma once
#include "engine/standard.h"

struct MatchResult;
struct OpponentWish;

// Counts what the player does in the Arena while a season runs, and tells it once the season is over.
namespace SeasonLog {
void OnSearch(const OpponentWish& wish);
void OnFightStarts();
void OnLeftBeforeFight();
void OnMatchEnded(const MatchResult& result, int seasonScore);
void OnSeason(int number);  // that runs now, as the server says
}  // namespace SeasonLog
