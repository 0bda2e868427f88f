#pragma once
#include "services/backend/StatisticRequests.h"

// What the server does for fights between players. Summaries of matches travel as JSON (MatchResultSummary).

struct BackendCall;

// Searches lead the caller to others than those whom he has met last, as long as there are any.
void LeaveOutLastMet(BackendCall& call, std::vector<PlayerProfile>& players);

// Players whose gladiators are about as strong, the nearest first: rivals, and whoever has placed a defence.
struct FindOpponents {
  int power = 0;
  int count = 18;
  std::vector<std::string> except;  // by their ids
  int least = 0;                    // nobody has less power
  bool shielded = false;            // also whoever is being fought
  struct Answer {
    std::vector<PlayerProfile> players;
    DESCRIBED(Answer)
  };
  DESCRIBED(FindOpponents)
};

// From now on others may attack the caller. Told again when his defence has become stronger: it changes nothing else.
struct PlaceDefence {
  static constexpr size_t MOST_GLADIATORS = 10;
  std::string eventId;
  std::vector<int> powers;  // of the gladiators who stand there
  DateTime ends;            // the event; unset for one that always goes on
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(PlaceDefence)
};

// Somebody prepares to attack a player: nobody else is led to him for some minutes.
struct ShieldPlayer {
  std::string playerId;
  bool shielded = true;  // false: he was passed over
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(ShieldPlayer)
};

// The caller stands before an opponent. Only such a match can be reported, and not before it can be over.
struct BeginMatch {
  static constexpr double SHORTEST = 30;  // seconds
  std::string opponent;
  std::string requestId = NewGuid();
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(BeginMatch)
};

// A fight against somebody's defence has ended: the league counts it, and the defender will hear of it.
struct ReportMatch {
  std::string defender;
  std::string summary;
  int score = 0;
  std::string requestId = NewGuid();
  struct Answer {
    int score = 0;  // of the whole season
    DESCRIBED(Answer)
  };
  DESCRIBED(ReportMatch)
};

// Attacks on the caller's defence that he has not taken note of, the oldest first.
struct GetAttacks {
  struct Attack {
    int64_t number = 0;
    std::string summary;
    DESCRIBED(Attack)
  };
  struct Answer {
    std::vector<Attack> attacks;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetAttacks)
};
struct ForgetAttacks {
  int64_t upTo = 0;  // that number
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(ForgetAttacks)
};

// Where the caller stands, and what a season that has ended brought him.
struct GetLeague {
  struct EndedSeason {
    int season = 0;
    int place = 0;  // from 1
    int score = 0;
    DESCRIBED(EndedSeason)
  };
  struct Answer {
    int season = 0;
    DateTime end;
    int elo = 0;
    int score = 0;
    std::optional<EndedSeason> ended;  // the oldest that he has not taken note of
    DESCRIBED(Answer)
  };
  DESCRIBED(GetLeague)
};
// Harmless when it comes twice.
struct ForgetSeason {
  int season = 0;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(ForgetSeason)
};
struct SetElo {
  int elo = 0;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(SetElo)
};
