#pragma once
#include "data/player/RosterRecords.h"

class BaseMatch;
class CombatManager;
struct MatchSnapshot;

// Who may fight for the player: his own gladiators, and the hero that is lent to him.
class PlayersReserve {
 public:
  using Fighters = RosterRecords::Fighters;
  // None while none is lent, where the player has him for good, and in a defence.
  static std::shared_ptr<FighterData> LentHero(const MatchSnapshot& match, const Fighters& own);
  // Whether anybody could still be placed, or stands there yet.
  static bool IsAnybodyLeft(const CombatManager& combat);

  // The strongest team that the match admits, of those who could go now without being carried back.
  struct FitTeam {
    int power = 0;       // as its wounds leave it
    int wounded = 0;     // too badly to be of help
    bool isFull = true;  // wounds keep no place empty
  };
  static FitTeam FindFitTeam(const BaseMatch& match);
  static bool IsFit(float health);
  // With which a gladiator would come in now: as his last round has left him.
  static float HealthOf(const CombatManager& combat, const FighterData& fighter);
};
