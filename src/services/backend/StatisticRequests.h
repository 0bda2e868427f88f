#pragma once
#include "engine/base/date.h"
#include "engine/base/guid.h"

// Rankings of players by their statistics (Statistics.h).
inline constexpr const char* LEAGUE_SCORES = "UpdateLeagueScores";  // points in the league's season
inline constexpr const char* DUEL_SCORES = "DuelScores";            // of the Days of Duels that run, or ran last

// The caller's own numbers. Those that the server counts itself are refused.
struct UpdateStatistics {
  std::map<std::string, int64_t> values;
  std::string country;  // two letters; none leaves what is known
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(UpdateStatistics)
};

// What everybody may know of a player.
struct PlayerProfile {
  std::string playerId;
  std::string name;
  std::string country;
  bool isRival = false;  // played by the server: its city and gladiators grow from the seed
  int64_t seed = 0;
  int power = 0;
  int fame = 0;
  int cityLevel = 0;  // from 0
  int hqLevel = 0;
  int division = 0;
  int leagueScore = 0;               // in the season that runs
  std::string clanName, clanBanner;  // not in rankings
  DESCRIBED(PlayerProfile)
};

struct GetLeaderboard {
  std::string statistic;
  int count = 100;
  std::string country;             // only players from there
  bool aroundPlayer = false;       // those about the caller in place of the best
  std::vector<std::string> among;  // only these players; none: everybody
  struct Entry {
    PlayerProfile player;
    int place = 0;  // from 0
    int64_t value = 0;
    DESCRIBED(Entry)
  };
  struct Answer {
    std::vector<Entry> entries;
    std::optional<Entry> own;  // none while the caller has no such number, or lives elsewhere
    int players = 0;           // in the whole ranking
    int season = 0;
    DateTime nextSeason;  // unset where there is none
    DESCRIBED(Answer)
  };
  DESCRIBED(GetLeaderboard)
};

struct GetPlayerProfile {
  std::string playerId;
  struct Answer {
    PlayerProfile player;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetPlayerProfile)
};

struct BackendCall;
// People without an account whom a feature plays: they are found by their id like everybody.
struct BackendPeople {
  using Find = std::optional<PlayerProfile> (*)(BackendCall&, const std::string& id);
  explicit BackendPeople(Find find) { All().push_back(find); }
  static std::vector<Find>& All();
};
// What a feature adds to a profile, except in rankings.
struct BackendPortrait {
  using Add = void (*)(BackendCall&, PlayerProfile&);
  explicit BackendPortrait(Add add) { All().push_back(add); }
  static std::vector<Add>& All();
};
// For other requests of the server; without an id when there is nobody.
PlayerProfile ReadPlayerProfile(BackendCall& call, const std::string& id);
